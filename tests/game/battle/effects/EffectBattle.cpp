#include "tests/game/battle/effects/EffectBattle.h"

#include "engine/base/Strings.h"
#include "game/battle/effects/SkillTools.h"
#include "game/config/TableForm.h"

static std::string And(const std::string& columns) { return columns.empty() ? "" : ", " + columns; }

EffectBattle::EffectBattle() {
    plainShow = Show("1*1*1|2*2");
    bareHands_ = Row(DataEnum::Weapon, With("skillId", 0));
    SetDice(0.5f);
}

void EffectBattle::SetUp() {
    TollgateData wave = Wave(Id(Actor()) + "*7*3");
    wave.playerPosition = "0*3";
    MissionData& mission = Lay({wave});
    mission.playerAttrPro = mission.monsterAttrPro = "1|1|1|1|1";
    BeginByHand({{Odo}});
}

void EffectBattle::TearDown() {
    for (auto& fault : skirmish.SoFar().faults)
        if (std::ranges::none_of(forgiven_, [&](auto& part) { return fault.find(part) != fault.npos; }))
            ADD_FAILURE() << fault;
    skirmish.Leave();
}

bool EffectBattle::Complains(std::string_view error) {
    game.Step(0); // the log reaches its listeners with the next frame
    forgiven_.emplace_back(error);
    return std::ranges::any_of(skirmish.SoFar().faults, [&](auto& fault) { return fault.find(error) != fault.npos; });
}

int EffectBattle::Row(DataEnum table, const std::string& columns) {
    DataManager& store = Tol::inst().dataManager;
    TableRows rows;
    for (auto& [_, row] : store.DataCache)
        if (row->baseDataType == table) rows.push_back(row);
    TableRows added;
    ReadTable(TableForm::Of(table), "[{" + With("id", nextId_) + And(columns) + "}]", added,
              [](const std::string& what) { ADD_FAILURE() << what; });
    rows.push_back(added.at(0));
    store.AddList(rows, table);
    return nextId_++;
}

int EffectBattle::Show(const std::string& events) { return Row(DataEnum::Skillshow, With("eventGroup", events)); }

int EffectBattle::Effect(const std::string& columns) {
    return Row(DataEnum::Skilleff, R"("type": 4004, "probability": 1, "effectLevel": 1, "source": "1|1", "isTarget": 1,
        "targetType": "0|1|0", "triggerRound": "2|0|0", "frontRange": "1*0", )" +
                                       With("skillShowId", plainShow) + And(columns));
}

int EffectBattle::Damage(int points, const std::string& columns) {
    const int attack = Row(DataEnum::Skillattack, With("type", 1005) + ", " + With("parameterB", points));
    return Effect(With("parameterA", Id(attack)) + And(columns));
}

int EffectBattle::OnSelf(const std::string& columns) {
    return Effect(R"("targetType": "0|2|0", "frontRange": "0*0")" + And(columns));
}

int EffectBattle::Buff(int type, const std::string& columns) {
    return Row(DataEnum::Skillbuff, With("type", type) + R"(, "parameterH": 1)" + And(columns));
}

int EffectBattle::Skill(int type, const std::vector<int>& effects) {
    std::vector<std::string> ids;
    for (int id : effects) ids.push_back(Id(id));
    return Row(DataEnum::Skill, With("type", type) + ", " + With("mainSkillEff", effects.at(0)) + ", " +
                                    With("skillEff", engine::Join(ids, "|")));
}

int EffectBattle::Actor(const std::string& columns) {
    return Row(DataEnum::Actor,
               R"("location": 1, "race": 3, "actionTimes": 1, "actorShowId": 13100001, "hp": "1000", "atk": "100",
        "hurtmin": "1", "moveRange": "0*0|1*0|2*0|-1*0", )" +
                   With("weaponId", Id(bareHands_)) + And(columns));
}

void EffectBattle::SetDice(float value) {
    for (auto& [_, row] : *Tol::inst().GetExcelDic<RandomnumData>()) row->randomNum = value;
}

RoleNews& EffectBattle::Put(int side, Vector2 place, const std::string& columns) {
    RoleNews& unit = *engine::Checked(RoleNews::Create(Actor(columns), side, nullptr, 30));
    unit.PlaceTo(place);
    unit.ChangeReset();
    unit.SetModel(unit.FirstActorID(), nullptr);
    Director().AddNewRole(&unit);
    Play(nullptr, {});
    return unit;
}

void EffectBattle::Remove(RoleNews& unit) {
    unit.GotoDead(false);
    Play(nullptr, {});
}

void EffectBattle::Give(RoleNews& unit, int buff, int stacks, RoleNews* giver) {
    unit.AcceptBuff(buff, stacks, &Make(Effect(""), giver));
}

BaseSkillEff& EffectBattle::Make(int effect, engine::Object* raider) {
    return *engine::Checked(BattleCache::Inst().NewBaseSkillEff(effect, raider));
}

void EffectBattle::Play(engine::Object* raider, const std::vector<int>& effects) {
    auto over = std::make_shared<bool>(false);
    Director().m_skillStack.push_back(SkillTools::inst().GetSkillEffPlay(raider, effects));
    Director().PlayStackThen([over] { *over = true; }, "the test");
    EXPECT_TRUE(skirmish.Until([&] { return *over; }));
    skirmish.UntilTurn();
}

void EffectBattle::Cast(RoleNews& unit, int skill) {
    unit.UseSkillAndPlayAni(skill);
    EXPECT_TRUE(skirmish.UntilTurn());
}

void EffectBattle::EndTurns(int halfRounds) {
    for (; halfRounds > 0; --halfRounds) ASSERT_TRUE(NextTurn());
}
