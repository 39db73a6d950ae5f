// Whom an effect finds, and when it may be used.
#include "game/battle/effects/SkillEffCache.h"
#include "game/battle/effects/SkillTargetInfo.h"
#include "game/config/rows/SkillRows.h"
#include "tests/game/battle/effects/EffectBattle.h"

#include "engine/script/Interpreter.h"

struct Targets : EffectBattle {
    static std::string CellsOf(const BaseSkillEff& effect) {
        std::string cells;
        for (auto& target : effect.m_targetList) {
            const Vector2 at = target.role ? target.role->m_place : target.place;
            cells += Format("{0}{1} ", at.x, at.y);
        }
        return cells;
    }
};

//   y 2  .  .  .  .  .  b      U the user, f its friend, a to c foes, # crates
//   y 1  f  U  .  a  .  c
//   y 0  .  .  #  d  .  .
TEST_F(Targets, RangeLineOfFireAndFiltersChoose) {
    auto& user = Put(Mine, {1, 1});
    Put(Mine, {0, 1});
    auto &a = Put(Theirs, {3, 1}, R"("race": 2)"), &b = Put(Theirs, {5, 2}, R"("group": 7)");
    Put(Theirs, {5, 1}).HPChange(300, false);
    Put(Theirs, {3, 0}).HPChange(300, false);
    b.HPChange(600, false);
    Cell(2, 0).FirstTerrain(23000003);
    const int mark = Buff(3015, R"("parameterH": 5)");
    Give(a, mark, 2);

    const std::string all = R"("frontRange": "2*0|4*0|2*-1|4*1", "speciality1": 2, )";
    const std::pair<std::string, const char*> cases[] = {
        {all + R"("speciality1": 2)", "31 51 30 52 "},
        {all + R"("speciality1": 0)", "31 52 "},
        {all + R"("speciality1": 1)", "31 51 52 "},
        {all + R"("speciality1": 3)", "31 30 52 "},
        {all + R"("target": "0|0|2")", "51 "},
        {all + R"("target": "0|0|3")", "31 "},
        {all + R"("targetType": "0|1|2")", "31 "},
        {all + R"("targetGroup": "7|8")", "52 "},
        {all + With("targetIds", Id(b.FirstActorID())), "52 "},
        {all + R"("hpPer": "1*2*0.6|1*3*0.3")", "52 "},
        {all + With("targetBuffLevel", "1*" + Id(mark) + "*2"), "31 "},
        {all + With("targetBuffLevel", "0*" + Id(mark) + "*1"), ""},
        {all + With("targetBuffLevel", "2*" + Id(mark)), "51 30 52 "},
        {R"("frontRange": "5*2", "target": "0|1|0")", "52 "},
        {R"("frontRange": "0*0|-1*0|2*0", "targetType": "0|2|0")", "11 01 "},
        {R"("frontRange": "1*0|1*-1|2*0|-2*0", "targetType": "1|0|0")", "21 20 31 "},
        {R"("frontRange": "1*0|1*-1|2*0|-2*0", "targetType": "2|0|0")", "21 "},
        {R"("frontRange": "2*0|1*-1", "targetType": "1|0|0", "type": 1015, "target": "0|0|1")", ""},
    };
    for (auto& [columns, expected] : cases) {
        auto& effect = Make(Effect(columns), &user);
        effect.CheckRangeCurrentHalf(true, true);
        EXPECT_EQ(CellsOf(effect), expected) << columns;
    }

    auto& any = Make(Effect(all + R"("target": "0|0|1")"), &user);
    std::set<std::string> drawn;
    for (int i = 0; i < 60; ++i) {
        any.CheckRangeCurrentAll();
        drawn.insert(CellsOf(any));
    }
    EXPECT_EQ(drawn, (std::set<std::string>{"30 ", "31 ", "51 ", "52 "}));
}

TEST_F(Targets, ScriptsReadAndWriteTheConditionsOnBuffsAsTheRowHasThem) {
    auto &user = Put(Mine, {1, 1}), &foe = Put(Theirs, {3, 1});
    const int mark = Buff(3015, R"("parameterH": 5)");
    Give(foe, mark, 2);
    auto& effect = Make(Effect(R"("frontRange": "2*0", )" + With("targetBuffLevel", "1*" + Id(mark) + "*3")), &user);
    effect.CheckRangeCurrentAll();
    EXPECT_EQ(CellsOf(effect), "");

    engine::Interpreter scripts;
    scripts.Globals().Set("effect", &effect);
    scripts.Run("local stacks = effect.targetBuffLevelList[1][3]; effect.targetBuffLevelList[1][3] = stacks - 1",
                "fix");
    effect.CheckRangeCurrentAll();
    EXPECT_EQ(CellsOf(effect), "31 ");
}

TEST_F(Targets, TheBackRangeKeepsTheCoordinatesOfTheFirstFacing) {
    const int id = Effect(R"("frontRange": "1*0", "backRange": "-2*0", "targetType": "1|0|0")");
    auto& effect = Make(id, &Put(Mine, {3, 1}));
    const auto half = [&](bool now, bool first) { return effect.CheckRangeCurrentHalf(now, first), CellsOf(effect); };
    EXPECT_EQ(half(true, true) + half(false, true) + half(false, false) + half(true, false), "41 11 21 51 ");
    EXPECT_EQ(BattleCache::Inst().GetSkillEffCache(id)->toLeftRange, (OrderedSet<Vector2>{{-1, 0}, {2, 0}}));
    EXPECT_TRUE(effect.IsTurnTo);
    EXPECT_FALSE(Make(Effect(R"("backRange": "-1*0")"), nullptr).IsTurnTo);
    EXPECT_EQ(Make(Effect(R"("frontRange": "0")"), nullptr).toLeftRange.size(), 135u);
}

TEST_F(Targets, ConditionsOnTheUserDecide) {
    auto& user = Put(Mine, {1, 0}, R"("group": 4)");
    user.HPChange(500, false);
    user.m_usedSkillEff.insert(77);
    user.criticalLevel = 1;
    const std::pair<std::string, bool> cases[] = {
        {R"("probability": 0.5)", true},       {R"("probability": 0.49)", false},
        {R"("hpPer": "0*1*0.5")", true},       {R"("hpPer": "0*4*0.5")", false},
        {R"("hpPer": "1*4*0.1")", true},       {R"("userGroup": "3|5")", false},
        {R"("userIds": "1")", true},           {R"("userIds": "1|2")", false},
        {R"("skilleffPre": "76|77")", true},   {R"("skilleffPre": "76")", false},
        {R"("skilleffNeg": "76|77")", false},  {R"("criticalLevel": 1)", true},
        {R"("dodgeLevel": 1)", false},         {R"("buffLevel": "0*32000001*3")", false},
        {R"("partExist": "16000001")", false}, {R"("partLost": "16000001")", true},
    };
    for (auto& [columns, usable] : cases)
        EXPECT_EQ(Make(Effect(R"("isTarget": 0, )" + columns), &user).IsCanUse(), usable) << columns;
}

TEST_F(Targets, ABlowBreaksThePartThatItCoversIfItIsOfItsKind) {
    const int bell = 16000001, face = 16000002;
    auto& boss = Put(Theirs, {4, 0}, R"("Isplug": 1, "plug": "16000001|16000002", "actorShowId": 13190001)");
    auto& raider = Put(Mine, {2, 1});
    const auto stands = [&](int part) { return Make(Effect(With("partExist", Id(part))), &boss).IsPartValid(); };
    Play(&raider, {Damage(310, R"("breakType": 2)")});
    EXPECT_TRUE(stands(bell) && stands(face));
    Play(&raider, {Damage(310, R"("breakType": 1, "frontRange": "1*0|1*-1")")});
    EXPECT_EQ(boss.Hp(), 380); // once, although two of its cells were covered
    EXPECT_TRUE(!stands(bell) && stands(face));
}

TEST_F(Targets, TheSearchFindsWhereToStandAndWhichWayToFace) {
    auto& unit = Put(Mine, {1, 1});
    auto& foe = Put(Theirs, {0, 1});
    SkillTargetInfo info(&unit, Skill(2, {Effect("")}));
    const auto look = [&] { unit.CheckRoundMoveRange(), unit.CalMovableIndexs(), info.Cal(); };
    look();
    EXPECT_TRUE(info.HasTargetInRange());
    EXPECT_EQ(info.GetTurnBestDirection({1, 1}), FaceDirection::Left);
    EXPECT_EQ(info.GetTurnBestDirection({2, 1}), FaceDirection::Right); // of equals the later

    foe.PlaceTo({6, 1});
    EXPECT_TRUE(info.HasTargetInRange()); // until it looks again
    look();
    EXPECT_FALSE(info.HasTargetInRange());
    const PositionTarget goal = info.GetWantToMoveOutofRangePosition();
    EXPECT_EQ(std::pair(goal.pos, goal.Dir), std::pair(Vector2(5, 1), FaceDirection::Right));

    Give(unit, Buff(2000));
    look();
    EXPECT_EQ(info.GetWantToMoveOutofRangePosition().Dir, FaceDirection::Undecided);
    EXPECT_TRUE(info.CalTargetByRange(AITendency_Range::SkillRange_Out).empty());
}
