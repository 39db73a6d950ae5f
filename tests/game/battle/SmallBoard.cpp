#include "tests/game/battle/SmallBoard.h"

#include "engine/base/Strings.h"
#include "game/battle/ai/AIManager.h"
#include "game/battle/effects/EFFECT.h"

namespace {
enum { LooksOfHeroes = 10000001, LooksOfFoes = 11000001, PlainMission = 21301010, PlainShow = 35000001 };

template <class T> const T& RowOf(int id) { return *Tol::inst().GetExcelData<T>(id); }
bool IsHero(char letter) { return letter >= 'H' && letter <= 'K'; }
} // namespace

SmallBoard::SmallBoard() {
    engine::SetFolders({.builtIn = SOURCE_DIR "/content"});
    skirmish = std::make_unique<Skirmish>([this](float dt) { game.Step(dt); });
    auto& blow = Add<SkillattackData>();
    blow.type = int(EFFECT::TRUEDAMAGE), blow.parameterA = 1;
    blow_ = blow.id;

    auto terrain = [this](char letter, int stay, int isStop, int shoot) -> TerrainData& {
        auto& row = Add<TerrainData>();
        row.type = 1, row.stay = stay, row.isStop = isStop, row.shoot = shoot, row.change = !stay;
        terrains[letter] = row.id;
        return row;
    };
    terrain('.', 0, 0, 0), terrain('#', 1, 1, 1), terrain('~', 1, 1, 0), terrain('_', 0, 1, 0);
    SkilleffData& burn = Effect(Strike("0*0", 2));
    burn.source = "7|0", burn.targetType = "0|0|0", burn.triggerRound = "2|0|0", burn.actionType = 2, burn.power = 50;
    terrain('*', 0, 0, 0).skillEff = std::to_string(burn.id);
}

void SmallBoard::TearDown() {
    for (const std::string& fault : skirmish->SoFar().faults)
        if (std::ranges::none_of(expectedErrors, [&](auto& part) { return fault.find(part) != std::string::npos; }))
            ADD_FAILURE() << fault;
    skirmish->Leave();
}

// ---- rows

SkillData& SmallBoard::Strike(const std::string& range, int type) {
    auto& effect = Add<SkilleffData>();
    effect.type = 4004, effect.probability = 1, effect.power = 100, effect.isTarget = 1;
    effect.source = type == 0 ? "0|0" : "2|2";
    effect.targetType = "0|1|0";
    effect.frontRange = range;
    effect.skillShowId = PlainShow;
    effect.parameterA = std::to_string(blow_);
    auto& skill = Add<SkillData>();
    skill.icon = "skill_strike";
    skill.type = type, skill.mainSkillEff = effect.id, skill.skillEff = std::to_string(effect.id);
    return skill;
}

ActorData& SmallBoard::Actor(char letter) {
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

SkillData& SmallBoard::NormalAttack(char letter) {
    const int weapon = engine::ToInt(engine::Split(Actor(letter).weaponId, "*")[0]);
    return *Tol::inst().GetExcelData<SkillData>(RowOf<WeaponData>(weapon).skillId + 1);
}

SkillData& SmallBoard::GiveSkill(char letter, const std::string& range, int charge) {
    SkillData& skill = Strike(range, 0);
    skill.CD = charge;
    Actor(letter).skillId1 = std::to_string(skill.id);
    return skill;
}

SkilleffData& SmallBoard::Effect(const SkillData& skill) {
    return *Tol::inst().GetExcelData<SkilleffData>(skill.mainSkillEff);
}

BosspartData& SmallBoard::GivePart(char letter, const std::string& cells, const std::string& hitAt) {
    auto& part = Add<BosspartData>();
    part.part = cells, part.pos = hitAt, part.breakpart = 1, part.breakVaule = 0.25f;
    ActorData& boss = Actor(letter);
    boss.Isplug = 2;
    boss.plug += (boss.plug.empty() ? "" : "|") + std::to_string(part.id);
    return part;
}

SkillbuffData& SmallBoard::Buff(int type, const std::string& value, float rounds) {
    auto& buff = Add<SkillbuffData>();
    buff.type = type, buff.parameterA = value, buff.parameterD = rounds, buff.parameterH = 3;
    return buff;
}

// ---- the battle

void SmallBoard::Lay(std::array<std::string, 4> rows, Skirmish::Player foes) {
    Skirmish::Plan plan{.players = {Skirmish::Hand, foes}};
    std::vector<std::string> heroes, enemies, neutrals, ground;
    for (int y = 0; y < 4; ++y)
        for (int x = 0; x < 8; ++x) {
            const char letter = rows[size_t(3 - y)].at(size_t(x));
            ground.push_back(std::to_string(terrains.at(terrains.contains(letter) ? letter : '.')));
            if (terrains.contains(letter)) continue;
            if (IsHero(letter)) {
                heroes.push_back(Format("{0}*{1}", x, y));
                plan.team.push_back({.id = Actor(letter).id});
            } else {
                (letter == 'N' ? neutrals : enemies).push_back(Format("{0}*{1}*{2}", Actor(letter).id, x, y));
            }
        }
    heroes.resize(4, "0*0");
    auto& wave = Add<TollgateData>();
    wave.playerPosition = engine::Join(heroes, "|");
    wave.monsterPosition = engine::Join(enemies, "|");
    wave.neutralPosition = engine::Join(neutrals, "|");
    wave.terrianIDs = engine::Join(ground, "|");
    wave.victoryCondition = wave.fail = "1";
    wave.round = 50;
    auto& mission = Add(RowOf<MissionData>(PlainMission));
    mission.tollgateId = std::to_string(wave.id);
    mission.monsterLevel = 1;
    mission.playerAttrPro = mission.monsterAttrPro = "1|1|1|1|1";
    plan.mission = mission.id;
    skirmish->Begin(plan);
    if (!skirmish->UntilTurn()) throw std::runtime_error("the battle doesn't begin");
}

void SmallBoard::PlayRound() {
    skirmish->EndTurn();
    ASSERT_TRUE(skirmish->UntilTurn());
}

void SmallBoard::PlayTurnByComputer() {
    Director().AIManager().SetAIEnable(0, true);
    ASSERT_TRUE(skirmish->Until([this] { return Director().actGroup() == 1; }));
    Director().AIManager().SetAIEnable(0, false);
    ASSERT_TRUE(skirmish->UntilTurn());
}

RoleNews& SmallBoard::Unit(char letter) {
    for (int id = 1; RoleNews* unit = Director().GetRoleNews(id); ++id)
        if (unit->FirstActorID() == Actor(letter).id) return *unit;
    throw std::runtime_error(std::string("there is no unit ") + letter);
}

std::vector<Vector2> SmallBoard::CellsOf(char letter) {
    std::vector<Vector2> cells;
    for (TerrainNews* cell : Director().AllCells())
        if (cell->m_roleNews == &Unit(letter)) cells.push_back(cell->m_place());
    return cells;
}
