// The computer player on small boards that have one right answer, through the real trees.
#include "engine/io/Preferences.h"
#include "engine/text/Text.h"
#include "game/battle/BattleConfigExtra.h"
#include "game/battle/ai/AICommander.h"
#include "game/battle/ai/AIManager.h"
#include "game/battle/ai/AIPTWDebug.h"
#include "game/battle/ai/AIUnit.h"
#include "game/battle/ai/MapRangeDebug.h"
#include "game/battle/effects/BaseSkillEff.h"
#include "game/battle/effects/EFFECT.h"
#include "game/battle/view/RoleMono.h"
#include "game/data/GamePlayerInfomation.h"
#include "tests/game/battle/Battles.h"

#include <set>

namespace {
struct ComputerPlayer : Battles {
    ComputerPlayer() {
        auto& factors = Tol::inst().m_battleConfigExtra();
        factors.Initiative_config = {{0, 1.5f}, {1, 1}, {2, 0.5f}};
        factors.Safe_configs = {{0, 0.1f}, {1, 1}, {2, 2}};
    }
    bool Hurt(char letter) { return Unit(letter).Hp() < Unit(letter).HpMax(); }
    AIUnit& Agent(char letter) { return *Unit(letter).m_roleMono->Owner().GetInChildren<AIUnit>(); }
    int Tendency(AITendency_Unit target, AITendency_Property property, std::string value, AITendency_Range range = {}) {
        auto& row = Add<AitendencyData>();
        row.target = target, row.property = property, row.value = value, row.range = range;
        return row.id;
    }
};
using Aim = AITendency_Unit;
using By = AITendency_Property;
} // namespace

TEST_F(ComputerPlayer, TurnsToAFoeBehindItsBackAlsoWhenItCannotMove) {
    Actor('b').moveRange = "";
    Lay({"....aH#.", "........", "....bI#.", "....cJ#."});
    Unit('c').AcceptBuff(Buff(int(EFFECT::IMPRISON)), 1, nullptr);
    EndTurns();
    for (char foe : {'a', 'b', 'c'}) EXPECT_TRUE(Unit(foe).currentToRight()) << foe;
    EXPECT_TRUE(Hurt('I') && Hurt('J'));
}

TEST_F(ComputerPlayer, FindsTheWayAroundCratesAndWater) {
    Lay({"........", "...#~...", "H..#~..a", "...#~..."});
    for (int round = 0; round < 4; ++round) EndTurns();
    EXPECT_FALSE(Hurt('H'));
    EndTurns();
    EXPECT_EQ(Unit('a').m_place, Vector2(1, 1));
    EXPECT_TRUE(Hurt('H'));
}

TEST_F(ComputerPlayer, PrefersAFreeCellToEmbers) {
    EffectOf(NormalAttack('a')).frontRange = "1*1|1*-1";
    Lay({".*..a...", "H.......", "........", "........"});
    Unit('a').PlaceTo({2, 2});
    EndTurns();
    EXPECT_EQ(Unit('a').m_place, Vector2(1, 1));
    Cell(1, 1).FirstTerrain(terrains['*']);
    Cell(1, 3).FirstTerrain(terrains['.']);
    EndTurns();
    EXPECT_EQ(Unit('a').m_place, Vector2(1, 3));
}

// From (2, 2) the hero hits two foes, one of whom hits back. From (2, 0) it hits only one, who can't.
TEST_F(ComputerPlayer, ABoldAndACarefulPlanChooseDifferentCells) {
    EffectOf(NormalAttack('H')).frontRange = "1*0|1*1";
    for (char foe : {'a', 'b', 'c'})
        Actor(foe).moveRange = "", EffectOf(NormalAttack(foe)).frontRange = foe == 'a' ? "1*0" : "0*-3";
    Lay({"...b....", "...a#...", ".H#.....", "...c#..."}, Skirmish::Hand);
    for (auto [attack, defence, cell] : {std::tuple(1, 1, Vector2(2, 2)), {3, 3, Vector2(2, 0)}}) {
        Unit('H').MoveTo({1, 1});
        Unit('H').CheckRoundMoveRange();
        Unit('H').AI_Initiative_Factor_index = attack, Unit('H').AI_Safe_Factor_index = defence;
        PlayTurnByComputer();
        EXPECT_EQ(Unit('H').m_place, cell);
        EndTurns();
    }
}

// The foe weighs danger so high that any cell out of reach would be better.
TEST_F(ComputerPlayer, AFoeStrikesAlsoWhereItIsInDangerAndNotAlwaysFromTheSameCell) {
    EffectOf(NormalAttack('H')).frontRange = "1*0|-1*0|0*1|0*-1|1*1|1*-1", EffectOf(NormalAttack('H')).power = 50;
    EffectOf(NormalAttack('a')).frontRange = "1*0|1*1|1*-1";
    Actor('a').initiative = "3|3|1";
    Lay({"........", "...a....", ".H......", "........"});
    std::set<std::pair<float, float>> cells;
    for (int round = 0; round < 8; ++round) {
        Unit('a').PlaceTo({3, 2});
        const float before = Unit('H').Hp();
        EndTurns();
        EXPECT_LT(Unit('H').Hp(), before);
        cells.emplace(Unit('a').m_place.x, Unit('a').m_place.y);
    }
    EXPECT_GT(cells.size(), 1u);
}

// An option counts as nearly the best within a given share of the way down to the worst: here from 50.5 up.
TEST_F(ComputerPlayer, WhatIsNearlyTheBestIsDrawnToo) {
    Lay({"........", ".H......", "........", "....a..."}, Skirmish::Hand);
    PositionTargetManager scorer;
    for (auto [x, weight] : {std::pair(1, -20.f), {2, 50.f}, {3, 80.f}, {4, 51.f}})
        scorer.AddPts({std::make_shared<PositionTargetIndex>(&Unit('a'), Vector2(x, 0), FaceDirection::Left, weight)});
    scorer.GetBestPTIndex();
    std::set<float> drawn;
    for (int i = 0; i < 50; ++i) drawn.insert(scorer.GetGoodPTIndex(0.295f)->Pos.x);
    EXPECT_EQ(drawn, (std::set<float>{3, 4}));
}

TEST_F(ComputerPlayer, ThePlanToKeepTheSkillHoldsItBackButNotThePlayer) {
    GiveSkill('H', "1*0"), GiveSkill('I', "1*0");
    Actor('I').initiative = "1|1|2";
    Lay({".H.a....", "........", "........", ".I.b...."}, Skirmish::Hand);
    for (char hero : {'H', 'I'}) Unit(hero).SetcdTime(5);
    PlayTurnByComputer();
    EXPECT_EQ(std::pair(Unit('H').cdTime(), Unit('I').cdTime()), std::pair(1, 6));
    EXPECT_TRUE(Unit('I').IsCanUseSkill(-1));
}

TEST_F(ComputerPlayer, ABossStrikesTheMarkedCellsAlsoWhenTheyAreLeft) {
    Actor('a').location = 2;
    EffectOf(GiveSkill('a', "1*0|2*0|3*0", 1)).isTarget = 0;
    EffectOf(NormalAttack('a')).frontRange = "0*3";
    Lay({"........", "..H.....", ".I....a.", "........"});
    EndTurns();
    RoleNews& boss = Unit('a');
    const Vector2 taken = boss.m_place;
    const auto marked = boss.list_foreshow;
    auto isMarked = [&](char hero) { return std::ranges::count(marked, Unit(hero).m_place) > 0; };
    ASSERT_NE(isMarked('H'), isMarked('I'));
    EXPECT_FALSE(Hurt('H') || Hurt('I'));

    const char leaves = isMarked('H') ? 'H' : 'I', enters = isMarked('H') ? 'I' : 'H';
    Unit(leaves).MoveTo({3, 0});
    Unit(enters).MoveTo(marked[0]);
    EndTurns();
    EXPECT_EQ(boss.m_place, taken);
    EXPECT_FALSE(Hurt(leaves));
    EXPECT_TRUE(Hurt(enters));
}

TEST_F(ComputerPlayer, ASkillGoesForTheWeakestEvenWithItsBackToTheOthers) {
    GiveSkill('a', "1*0|2*0").tendency = Tendency(Aim::SkillTarget, By::HP_Percent, "MIN");
    EffectOf(NormalAttack('a')).frontRange = "0*3";
    Lay({"........", "..HI....", ".....a..", "......J#"});
    Unit('J').HPChange(-100, true);
    const int before = Unit('J').Hp();
    EndTurns();
    EXPECT_LT(Unit('J').Hp(), before);
    EXPECT_FALSE(Hurt('H') || Hurt('I'));
}

TEST_F(ComputerPlayer, ATendencyThatFindsNothingLeavesTheUsualThing) {
    NormalAttack('a').tendency =
        Tendency(Aim::TerrainEff, By::ID, std::to_string(terrains['_']), AITendency_Range::ALLRange);
    Lay({"........", "........", ".H.a..._", "........"});
    EndTurns();
    EXPECT_EQ(Unit('a').m_place, Vector2(5, 1));
    Cell(7, 1).FirstTerrain(terrains['.']);
    EndTurns(2);
    EXPECT_TRUE(Hurt('H'));
}

TEST_F(ComputerPlayer, EachKindOfTendencyChoosesItsCell) {
    EffectOf(NormalAttack('a')).frontRange = "0*1|0*2|0*3";
    Actor('a').moveRange = "1*0|-1*0|-2*0";
    Actor('J').atk = "99";
    Lay({"...H...K", "...I....", ".....J..", "..N.a..."}, Skirmish::Hand);
    Unit('I').AcceptBuff(Buff(int(EFFECT::SEAL)), 1, nullptr);
    Unit('K').HPChange(-1, true);
    AIUnit& agent = Agent('a');
    agent.ReadyForNormalATK();
    expectedErrors = {"只支持 MAX MIN", "解析错误", "不支持"};
    const auto all = AITendency_Range::ALLRange;
    const std::pair<int, float> columns[] = {
        // -1: it fails
        {Tendency(Aim::SkillTarget, By::TargetCount, "MAX"), 3},
        {Tendency(Aim::SkillTarget, By::ATK, "MAX"), 5},
        {Tendency(Aim::SkillTarget, By::Distance, "MIN"), 5},
        {Tendency(Aim::SkillTarget, By::ID, std::to_string(Actor('J').id)), 5},
        {Tendency(Aim::SkillTarget, By::ID, std::to_string(Actor('K').id)), 4}, // out of reach: it stays
        {Tendency(Aim::SkillTarget, By::HP_Percent, "MIN", all), 7},
        {Tendency(Aim::SkillTarget, By::SkillEff_TYPE, "2002"), 3},
        {Tendency(Aim::SkillTarget, By::SkillEff_TYPE, "2001"), -1},
        {Tendency(Aim::SkillTarget, By::TargetCount, "MOST"), -1},
        {Tendency(Aim::SkillTarget, By::ID, "x"), -1},
        {Tendency(Aim::Prop, By::ID, "1", all), -1},
        {Tendency(Aim::Enemy, By::ID, "1"), -1}};
    for (auto [row, column] : columns) {
        AITendencySelector::Choice choice;
        EXPECT_EQ(agent.PTSelector.SelectTarget(choice, nullptr, Tol::inst().GetExcelData<AitendencyData>(row)),
                  column >= 0);
        EXPECT_EQ(choice ? choice->pos.x : -1, column) << "tendency " << row - columns[0].first;
    }

    // A neutral unit is a target only where there is no other.
    EXPECT_EQ(PositionTarget({}, {{2, 0}, {5, 1}, {5, 1}}, FaceDirection::All).RoleTargetList(),
              std::vector{&Unit('J')});
    EXPECT_EQ(PositionTarget({}, {{2, 0}, {0, 0}}, FaceDirection::All).RoleTargetList(), std::vector{&Unit('N')});
}

// The foes on the left weigh (30 + 50) x 1.5 = 120, the one on the right 75. An enemy that can reach the cell after a
// move takes 40 and the embers take 20, both only from the first facing: that leaves 60 and 75.
TEST_F(ComputerPlayer, TheWeightsOfACellAddUpByFacing) {
    Actor('H').threat = 4, Actor('H').moveRange = "", Actor('H').initiative = "1|2|1";
    EffectOf(NormalAttack('H')).frontRange = "1*0|2*0", EffectOf(NormalAttack('H')).power = 10;
    for (auto [foe, threat] : {std::pair('a', 3), {'b', 5}, {'c', 5}, {'d', 1}})
        Actor(foe).threat = threat, EffectOf(NormalAttack(foe)).power = foe == 'd' ? 20 : 0,
        EffectOf(NormalAttack(foe)).frontRange = "0*-2";
    EffectOf(NormalAttack('H')).speciality1 = 2;
    engine::Preferences::SetInt("Editor_ShowAIWeight", 1);
    engine::Preferences::SetInt("Editor_ShowMapIndex", 1);
    Lay({"....d...", "........", ".abHc...", "........"}, Skirmish::Hand);
    Cell(3, 1).FirstTerrain(terrains['*']);
    Cell(3, 1).SkillEffDic.begin()->second->m_skillEff()->power = 5;
    AIUnit& agent = Agent('H');
    agent.CalNewAIATKInfo();
    using enum FaceDirection;
    EXPECT_EQ(agent.m_Final_ptm.ptlw_dic.at({3, 1}).totalWeights, (std::vector{std::pair(Left, 60.f), {Right, 75.f}}));
    EXPECT_EQ(agent.FinalAIFaceDir, Right);

    EXPECT_EQ(AIPTWDebug::Instance()->m_MapDic.at({3, 1})->text, "75");
    EXPECT_EQ(MapRangeDebug::Instance()->m_MapDic.at({3, 1})->text, "3,1");
    AIPTWDebug::SetshowAIWeight(false), MapRangeDebug::SetshowMapIndex(false);
    agent.CalNewAIATKInfo();
    EXPECT_FALSE(AIPTWDebug::Instance()->MapRoot);
}

TEST_F(ComputerPlayer, TheSideGoesOnWhenAUnitDiesOrVanishesInItsOwnTurn) {
    EffectOf(GiveSkill('a', "0*0")).targetType = "0|2|0";
    Actor('a').atk = "5000";
    Lay({"...H..c.", "......b.", "......a.", "........"});
    skirmish.EndTurn();
    ASSERT_TRUE(skirmish.Until([&] { return Agent('b').BTState == BehaviourState::Start; }));
    EXPECT_FALSE(Unit('a').isLive());
    engine::DestroyNow(&Agent('b').Owner());
    ASSERT_TRUE(skirmish.UntilTurn());
    EXPECT_EQ(Unit('b').m_place, Vector2(6, 2));
    EXPECT_TRUE(Hurt('H'));
}

TEST_F(ComputerPlayer, AutoPlayTakesOverAfterAWalkAndStopsWithoutEndingTheTurn) {
    Lay({"........", "I.......", "H......a", "........"}, Skirmish::Hand);
    AIManager& computer = Director().AIManager();
    Unit('H').MoveRun({1, 0});
    computer.SetAIEnable(0, true);
    EXPECT_FALSE(computer.GetAICommander(0)->isInAIBehavior());
    EXPECT_TRUE(AIManager::GetAISaved(0));
    ASSERT_TRUE(skirmish.Until([&] { return Agent('H').BTState == BehaviourState::Start; }));

    computer.SetAIEnable(0, false);
    for (int frame = 0; frame < 200; ++frame) game.Step(0.02f);
    EXPECT_EQ(Director().actGroup(), 0);
    EXPECT_EQ(Unit('I').m_place, Vector2(0, 2));
    PlayTurnByComputer();
    EXPECT_GT(Unit('I').m_place.x, 0);
}

TEST_F(ComputerPlayer, PathFindingAloneOnlyWalks) {
    Lay({"........", "........", "H..a....", "........"}, Skirmish::Hand);
    EndTurns();
    GamePlayerInfomation::SetAIAutoPathFinding(true);
    EndTurns();
    GamePlayerInfomation::SetAIAutoPathFinding(false);
    EXPECT_EQ(Director().actGroup(), 0);
    EXPECT_EQ(Unit('H').m_place, Vector2(2, 1));
    EXPECT_FALSE(Hurt('a'));
}
