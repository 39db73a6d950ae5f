#include "tests/game/battle/Battles.h"

#include "engine/base/Strings.h"
#include "game/battle/ai/AIManager.h"
#include "game/battle/effects/SkillTools.h"
#include "game/config/TableForm.h"

namespace {
enum { LooksOfHeroes = 10000001, LooksOfFoes = 11000001, PlainMission = 21301010, PlainWave = 22301010 };

bool IsHero(char letter) { return letter >= 'H' && letter <= 'K'; }
std::string And(const std::string& columns) { return columns.empty() ? "" : ", " + columns; }
} // namespace

Battles::Battles() {
    plainShow_ = Show("1*1*1|2*2");
    blow_ = Row(DataEnum::Skillattack, With("type", int(EFFECT::TRUEDAMAGE)) + R"(, "parameterA": 1)");
    bareHands_ = Row(DataEnum::Weapon, With("skillId", 0));

    auto terrain = [this](char letter, int stay, int isStop, int shoot) -> TerrainData& {
        auto& row = Add<TerrainData>();
        row.type = 1, row.stay = stay, row.isStop = isStop, row.shoot = shoot, row.change = !stay;
        terrains[letter] = row.id;
        return row;
    };
    terrain('.', 0, 0, 0), terrain('#', 1, 1, 1), terrain('~', 1, 1, 0), terrain('_', 0, 1, 0);
    SkilleffData& burn = EffectOf(Strike("0*0", 2));
    burn.source = "7|0", burn.targetType = "0|0|0", burn.triggerRound = "2|0|0", burn.actionType = 2, burn.power = 50;
    terrain('*', 0, 0, 0).skillEff = Id(burn.id);
}

void Battles::TearDown() {
    for (const std::string& fault : skirmish.SoFar().faults)
        if (std::ranges::none_of(expectedErrors, [&](auto& part) { return fault.find(part) != std::string::npos; }))
            ADD_FAILURE() << fault;
    skirmish.Leave();
}

// ---- rows

void Battles::AddRow(const Ptr<BaseData>& row, DataEnum table) {
    if (!row->id) row->id = nextId_++;
    DataManager& store = Tol::inst().dataManager;
    TableRows rows;
    for (auto& [id, other] : store.DataCache)
        if (other->baseDataType == table && id != row->id) rows.push_back(other);
    rows.push_back(row);
    store.AddList(rows, table);
}

int Battles::Row(DataEnum table, const std::string& columns) {
    TableRows added;
    ReadTable(TableForm::Of(table), "[{" + With("id", nextId_++) + And(columns) + "}]", added,
              [](const std::string& what) { ADD_FAILURE() << what; });
    AddRow(added.at(0), table);
    return added[0]->id;
}

// ---- units by their letters

SkillData& Battles::Strike(const std::string& range, int type) {
    const int effect = Effect(With("source", type == 0 ? "0|0" : "2|2") + ", " + With("frontRange", range) + ", " +
                              With("power", 100) + ", " + With("parameterA", Id(blow_)));
    auto& skill = RowOf<SkillData>(Skill(type, {effect}));
    skill.icon = "skill_strike";
    return skill;
}

ActorData& Battles::Actor(char letter) {
    if (actors_.contains(letter)) return *actors_.at(letter);
    const auto& looks = RowOf<ActorData>(IsHero(letter) ? LooksOfHeroes : LooksOfFoes);
    auto& actor = *(actors_[letter] = &Add<ActorData>());
    auto& weapon = Add<WeaponData>();
    weapon.code = RowOf<WeaponData>(engine::ToInt(engine::Split(looks.weaponId, "*")[0])).code;
    weapon.user = actor.id;
    weapon.skillId = Strike("1*0", 2).id - 1;
    actor.icon = looks.icon, actor.nameId = looks.nameId, actor.actorShowId = looks.actorShowId;
    actor.location = looks.location, actor.race = 1, actor.threat = 10, actor.actionTimes = 1;
    actor.initial = "1*1", actor.initiative = "1|1|1", actor.weaponId = Format("{0}*1*1", weapon.id);
    actor.hp = "1000", actor.atk = "10", actor.hurtmin = "1";
    actor.moveRange = "0*0|1*0|2*0|-1*0|-2*0|0*1|0*-1|1*1|1*-1|-1*1|-1*-1|0*2|0*-2";
    return actor;
}

SkillData& Battles::NormalAttack(char letter) {
    const int weapon = engine::ToInt(engine::Split(Actor(letter).weaponId, "*")[0]);
    return RowOf<SkillData>(RowOf<WeaponData>(weapon).skillId + 1);
}

SkillData& Battles::GiveSkill(char letter, const std::string& range, int charge) {
    SkillData& skill = Strike(range, 0);
    skill.CD = charge;
    Actor(letter).skillId1 = Id(skill.id);
    return skill;
}

BosspartData& Battles::GivePart(char letter, const std::string& cells, const std::string& hitAt) {
    auto& part = Add<BosspartData>();
    part.part = cells, part.pos = hitAt, part.breakpart = 1, part.breakVaule = 0.25f;
    ActorData& boss = Actor(letter);
    boss.Isplug = 2;
    boss.plug += (boss.plug.empty() ? "" : "|") + Id(part.id);
    return part;
}

SkilleffData& Battles::EffectOf(const SkillData& skill) { return RowOf<SkilleffData>(skill.mainSkillEff); }

// ---- effects, buffs and skills

int Battles::Show(const std::string& events) { return Row(DataEnum::Skillshow, With("eventGroup", events)); }

int Battles::Effect(const std::string& columns) {
    return Row(DataEnum::Skilleff, R"("type": 4004, "probability": 1, "effectLevel": 1, "source": "1|1", "isTarget": 1,
        "targetType": "0|1|0", "triggerRound": "2|0|0", "frontRange": "1*0", )" +
                                       With("skillShowId", plainShow_) + And(columns));
}

int Battles::Damage(int points, const std::string& columns) {
    const int attack = Row(DataEnum::Skillattack, With("type", 1005) + ", " + With("parameterB", points));
    return Effect(With("parameterA", Id(attack)) + And(columns));
}

int Battles::OnSelf(const std::string& columns) {
    return Effect(R"("targetType": "0|2|0", "frontRange": "0*0")" + And(columns));
}

int Battles::Buff(int type, const std::string& columns) {
    return Row(DataEnum::Skillbuff, With("type", type) + R"(, "parameterH": 1)" + And(columns));
}

int Battles::Skill(int type, const std::vector<int>& effects) {
    std::vector<std::string> ids;
    for (int id : effects) ids.push_back(Id(id));
    return Row(DataEnum::Skill, With("type", type) + ", " + With("mainSkillEff", effects.at(0)) + ", " +
                                    With("skillEff", engine::Join(ids, "|")));
}

// ---- laying out

void Battles::Lay(std::array<std::string, 4> rows, Skirmish::Player foes) {
    Skirmish::Plan plan{.players = {Skirmish::Hand, foes}};
    std::vector<std::string> heroes, ground;
    std::vector<Place> enemies, neutrals;
    for (int y = 0; y < 4; ++y)
        for (int x = 0; x < 8; ++x) {
            const char letter = rows[size_t(3 - y)].at(size_t(x));
            ground.push_back(Id(terrains.at(terrains.contains(letter) ? letter : '.')));
            if (terrains.contains(letter)) continue;
            if (IsHero(letter)) {
                heroes.push_back(Format("{0}*{1}", x, y));
                plan.team.push_back({.id = Actor(letter).id});
            } else {
                (letter == 'N' ? neutrals : enemies).push_back({Actor(letter).id, x, y});
            }
        }
    heroes.resize(4, "0*0");
    auto& wave = Add<TollgateData>();
    wave.playerPosition = engine::Join(heroes, "|");
    wave.monsterPosition = Places(enemies);
    wave.neutralPosition = Places(neutrals);
    wave.terrianIDs = engine::Join(ground, "|");
    wave.victoryCondition = wave.fail = "1";
    wave.round = 50;
    auto mission = RowOf<MissionData>(PlainMission);
    mission.id = 0;
    mission.tollgateId = Id(wave.id);
    mission.monsterLevel = 1;
    mission.playerAttrPro = mission.monsterAttrPro = "1|1|1|1|1";
    plan.mission = Add(mission).id;
    skirmish.Begin(plan);
    if (!skirmish.UntilTurn()) throw std::runtime_error("the battle doesn't begin: " + Faults());
}

std::string Battles::Places(const std::vector<Place>& units) {
    std::vector<std::string> places;
    for (auto [actor, x, y] : units) places.push_back(Format("{0}*{1}*{2}", actor, x, y));
    return engine::Join(places, "|");
}

TollgateData Battles::Wave(const std::vector<Place>& foes) {
    TollgateData wave = RowOf<TollgateData>(PlainWave);
    wave.monsterPosition = Places(foes);
    return wave;
}

MissionData& Battles::LayWaves(std::vector<TollgateData> waves) {
    MissionData mission = RowOf<MissionData>(PlainMission);
    mission.id = OwnMission;
    mission.tollgateId.clear();
    for (int id = OwnWave; auto& wave : waves) {
        mission.tollgateId += Format(id == OwnWave ? "{0}" : "|{0}", wave.id = id);
        Add(wave), ++id;
    }
    return Add(mission);
}

void Battles::BeginByHand(std::vector<Skirmish::Hero> team, int mission) {
    skirmish.Begin({.mission = mission, .team = std::move(team), .players = {Skirmish::Hand, Skirmish::Hand}});
    if (!skirmish.UntilTurn()) throw std::runtime_error("the battle doesn't begin: " + Faults());
}

// ---- the battle

void Battles::EndTurns(int count) {
    for (; count > 0; --count) {
        skirmish.EndTurn();
        if (!skirmish.UntilTurn()) throw std::runtime_error("there is no next turn: " + Faults());
    }
}

void Battles::PlayTurnByComputer() {
    Director().AIManager().SetAIEnable(Mine, true);
    ASSERT_TRUE(skirmish.Until([this] { return Director().actGroup() == Theirs; }));
    Director().AIManager().SetAIEnable(Mine, false);
    ASSERT_TRUE(skirmish.UntilTurn());
}

int Battles::BareActor(const std::string& columns) {
    return Row(DataEnum::Actor,
               R"("location": 1, "race": 3, "actionTimes": 1, "actorShowId": 13100001, "hp": "1000", "atk": "100",
        "hurtmin": "1", "moveRange": "0*0|1*0|2*0|-1*0", )" +
                   With("weaponId", Id(bareHands_)) + And(columns));
}

RoleNews& Battles::Put(int side, Vector2 place, const std::string& columns) {
    RoleNews& unit = *engine::Checked(RoleNews::Create(BareActor(columns), side, nullptr, 30));
    unit.PlaceTo(place);
    unit.ChangeReset();
    unit.SetModel(unit.FirstActorID(), nullptr);
    Director().AddNewRole(&unit);
    Play(nullptr, {});
    return unit;
}

void Battles::Remove(RoleNews& unit) {
    unit.GotoDead(false);
    Play(nullptr, {});
}

void Battles::Give(RoleNews& unit, int buff, int stacks, RoleNews* giver) {
    unit.AcceptBuff(buff, stacks, &Make(Effect(""), giver));
}

BaseSkillEff& Battles::Make(int effect, engine::Object* raider) {
    return *engine::Checked(BattleCache::Inst().NewBaseSkillEff(effect, raider));
}

void Battles::Play(engine::Object* raider, const std::vector<int>& effects) {
    auto over = std::make_shared<bool>(false);
    Director().m_skillStack.push_back(SkillTools::inst().GetSkillEffPlay(raider, effects));
    Director().PlayStackThen([over] { *over = true; }, "the test");
    EXPECT_TRUE(skirmish.Until([&] { return *over; }));
    skirmish.UntilTurn();
}

void Battles::Cast(RoleNews& unit, int skill) {
    EXPECT_EQ(unit.UseSkillAndPlayAni(skill), 1) << "it isn't charged, or reaches nobody";
    EXPECT_TRUE(skirmish.UntilTurn());
}

RoleNews& Battles::Unit(char letter) {
    for (int id = 1; RoleNews* unit = Director().GetRoleNews(id); ++id)
        if (unit->FirstActorID() == Actor(letter).id) return *unit;
    throw std::runtime_error(std::string("there is no unit ") + letter);
}

std::vector<Vector2> Battles::CellsOf(char letter) {
    std::vector<Vector2> cells;
    for (TerrainNews* cell : Director().AllCells())
        if (cell->m_roleNews == &Unit(letter)) cells.push_back(cell->m_place());
    return cells;
}

bool Battles::Complains(const std::string& error) {
    game.Step(0); // the log reaches its listeners with the next frame
    expectedErrors.push_back(error);
    return std::ranges::any_of(skirmish.SoFar().faults, [&](auto& fault) { return fault.find(error) != fault.npos; });
}

std::vector<std::string> Battles::Logged(std::string_view part) {
    auto lines = skirmish.SoFar().log;
    std::erase_if(lines, [&](auto& line) { return line.find(part) == line.npos; });
    return lines;
}
