// Waves, half-rounds, the board's commands and the end of a battle.
#include "tests/game/battle/Battles.h"

#include "engine/base/Random.h"
#include "engine/io/Preferences.h"
#include "engine/object/Time.h"
#include "game/battle/BattleConfigExtra.h"
#include "game/battle/board/NodeManager.h"
#include "game/battle/board/PropNews.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/director/BattleValueTools.h"
#include "game/battle/view/CurrentDownMono.h"
#include "game/battle/view/RoleMono.h"
#include "game/battle/view/TerrainMono.h"
#include "game/config/Settings.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/config/rows/TextRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/net/Request.h"
#include "game/net/wire/BattleRecords.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/ui/kit/TipsTextPanelMono.h"
#include "game/ui/stack/GUIScreenManager.h"

using Lines = std::vector<std::string>;

struct Directing : Battles {
    enum { Tea = 24000002, Canal = 23000002, Intrusion = 22700001, WrensRune = 31001001, Trial = 21900010 };
    void Fell(std::initializer_list<int> units) {
        for (int id : units) Unit(id).HPChange(-1'000'000, true);
    }
    void WinWave() {
        for (RoleNews* foe : Director().GetGroupRoleNews(1)) Fell({foe->newsID()});
        Director().CheckLive();
    }
    void Answer(OrderedMap<int, int> told = {}) { // the server's answer to the result
        using namespace Tolvan::W5::Common;
        ASSERT_TRUE(skirmish.Until([&] { return bool(Director().m_result); }));
        const auto answer = engine::New<OpInfo>({.BattleReslut = Director().m_result});
        answer->DictI32 = told;
        const auto request = std::make_shared<BattleManager::Request>(Commands::CmdNOP, answer);
        request->SetResponse(Commands::CmdNOP, answer);
        Director().NetCloseBatlle(request);
    }
    void Tap(float x, float y) { Tol::inst().Notify("click_terrain", {Vector2{x, y}}); }
};

TEST_F(Directing, AnIntrusionComesAtItsHalfStepAndOneResultCountsAllRounds) {
    const struct {
        float chaos;
        int chaosId;
        std::vector<std::pair<float, int>> waves;
    } cases[] = {
        {1.5f, 0, {{1, OwnWave}, {2, OwnWave + 1}}},
        {2, Intrusion, {{1, OwnWave}, {2, OwnWave + 1}}},
        {0.5f, Intrusion, {{0.5f, Intrusion}, {1, OwnWave}, {2, OwnWave + 1}}},
        {1.5f, Intrusion, {{1, OwnWave}, {1.5f, Intrusion}, {2, OwnWave + 1}}},
        {2.5f, Intrusion, {{1, OwnWave}, {2, OwnWave + 1}, {2.5f, Intrusion}}},
    };
    for (auto& [chaos, chaosId, waves] : cases) {
        LayWaves({Wave({{Ink, 7, 0}}), Wave({{Ink, 7, 3}})}).chaos = chaos;
        skirmish.Begin({.mission = OwnMission,
                        .team = Skirmish::FirstHeroes(5),
                        .chaosId = chaosId,
                        .players = {Skirmish::Hand, Skirmish::Hand}});
        while (skirmish.UntilTurn()) Director().m_halfRound() < 2 ? skirmish.EndTurn() : WinWave();
        const auto outcome = skirmish.Finish();
        Lines told;
        for (auto [number, id] : waves) told.push_back(Format("wave {0}: {1}", number, id));
        EXPECT_EQ(Logged("wave "), told);
        EXPECT_TRUE(outcome.won);
        EXPECT_EQ(outcome.result->RoundCount, 2 * int(waves.size()));
        EXPECT_EQ(Faults(), "");
    }
}

TEST_F(Directing, ConditionsCountExactlyAndSpareWhoDoesNotCount) {
    // 5 and 6 are blots, 7 a lump, 8 a doodle (location 4), 9 a barrel (neutral, location 7).
    auto wave = Wave({{Ink, 6, 0}, {Ink, 6, 1}, {Moss, 6, 2}, {Doodle, 6, 3}});
    wave.neutralPosition = Places({{Barrel, 4, 0}});
    LayWaves({wave});
    BeginByHand();
    const std::string ink = "3|" + Id(Ink), moss = "3|" + Id(Moss), both = ink + "*" + Id(Moss);
    auto met = [&](std::initializer_list<std::string> conditions) {
        std::string those;
        for (auto& condition : conditions) {
            bool end;
            int winner;
            Director().CheckResult(0, condition, end, winner);
            if (end) those += Format("[{0}]", condition);
        }
        return those;
    };
    const std::initializer_list<std::string> all = {"", "1", "4|1", "4|2", "4", ink, moss, both, "9"};
    auto leave = [&](int id) { Unit(id).GotoDead(false); };
    leave(9);
    EXPECT_EQ(met(all), "");
    leave(5);
    EXPECT_EQ(met(all), "[4|1][" + ink + "]");
    leave(6);
    EXPECT_EQ(met(all), "[4|2][" + both + "]");
    leave(7);
    EXPECT_EQ(met(all), "[1][" + moss + "]");
    leave(8);
    EXPECT_EQ(met({"", "4|1", "9"}), "[][4|1][9]");
}

TEST_F(Directing, TheLastRoundIsPlayedWholeAndItsRowSaysWhoWins) {
    for (int holdsOut : {0, 1}) {
        auto wave = Wave({{Ink, 7, 0}});
        wave.round = 2;
        wave.roundResults = holdsOut;
        LayWaves({wave});
        BeginByHand();
        const auto outcome = skirmish.Finish();
        EXPECT_EQ(Logged("half-round").size(), 4u);
        EXPECT_EQ(outcome.result->State, bool(holdsOut));
        EXPECT_EQ(outcome.result->ChallengeIdList.size(), size_t(holdsOut));
    }
}

TEST_F(Directing, WhenBothSidesFallTogetherThePlayerWins) {
    LayWaves({Wave({{Ink, 7, 0}})});
    BeginByHand();
    Fell({1, 2, 3, 4});
    WinWave();
    EXPECT_TRUE(skirmish.Finish().won);
}

TEST_F(Directing, ATurnIsEndedOnceAndNeverInsideACast) {
    LayWaves({Wave({{Moss, 2, 0}})});
    BeginByHand({{.id = Wren}});
    Unit(1).SetcdTime(99);
    Director().ActionNet(1, 1, 0, 1);
    skirmish.EndTurn();
    skirmish.EndTurn();
    ASSERT_TRUE(skirmish.Until([&] { return Director().m_halfRound() > 1; }));
    ASSERT_TRUE(skirmish.UntilTurn());
    EXPECT_EQ(Director().m_halfRound(), 1.5f);
    EXPECT_LT(Unit(1).cdTime(), 99); // the cast came to its end
    EXPECT_EQ(Logged("plays " + Id(WrensRune)).size(), 1u);
}

TEST_F(Directing, SurvivorsKeepTheirHealthAndAStrangerTakesAFreePlace) {
    LayWaves({Wave({{Ink, 7, 0}}), Wave({{Ink, 7, 0}})});
    BeginByHand();
    Tol::inst().dataCache->m_protoTeam->Hero4 = 0;
    Unit(1).HPChange(-100, true);
    const int health = Unit(1).Hp();
    Unit(1).MoveTo({3, 3});
    Fell({2});
    WinWave();
    ASSERT_TRUE(skirmish.UntilTurn());
    EXPECT_EQ(Director().m_wave(), 2);
    EXPECT_EQ(Unit(1).Hp(), health);
    EXPECT_EQ(Unit(1).m_place, Vector2(1, 0));
    EXPECT_EQ(Unit(4).m_place, Vector2(1, 2));
    EXPECT_EQ(Unit(6).group(), 1); // ids go on
    EXPECT_EQ(Director().FightHeroes().back(), &Unit(2));
}

// The other body ends with the wave, and what a hero does first in each wave happens only once.
TEST_F(Directing, AHeroInAnotherBodySurvivesTheWave) {
    const int blow = Damage(10, R"("trigger": 10, "targetType": "0|2|0", "frontRange": "0*0")");
    RowOf<ActorData>(Wren).skillId2 = Id(Skill(3, {blow}));
    LayWaves({Wave({{Ink, 7, 0}}), Wave({{Ink, 7, 0}})});
    BeginByHand();
    EXPECT_EQ(Unit(1).Hp(), Unit(1).HpMax() - 10);
    Play(&Unit(1), {OnSelf(R"("type": 4000, )" + With("parameterA", Id(BareActor()) + "|9"))});
    ASSERT_NE(Unit(1).actor->id, Wren);
    const int health = Unit(1).Hp();
    WinWave();
    ASSERT_TRUE(skirmish.UntilTurn());
    EXPECT_EQ(Director().m_wave(), 2);
    EXPECT_TRUE(Unit(1).isLive());
    EXPECT_EQ(std::pair(Unit(1).actor->id, Unit(1).Hp()), std::pair(int(Wren), health - 10));
}

// Two bosses have marked the same cells, and one of them dies after its marks were removed.
TEST_F(Directing, ADyingBossLeavesTheWarningsOfAnother) {
    GiveSkill('a', "1*0|2*0"), GiveSkill('b', "3*0|4*0");
    Lay({"........", "H....a.b", "........", "........"}, Skirmish::Hand);
    const auto marked = [&] {
        return std::ranges::count_if(Director().AllCells(),
                                     [](TerrainNews* cell) { return cell->m_terrainMono()->bossShowTip->Active(); });
    };
    Unit('a').ShowSkillRange(true);
    EXPECT_EQ(marked(), 2);
    Unit('a').HideForeShow();
    EXPECT_EQ(marked(), 0);
    Unit('b').ShowSkillRange(true);
    Unit('a').HideForeShow();
    EXPECT_EQ(marked(), 2);
}

TEST_F(Directing, TimedPropsComeOnceAndNoMoreThanTheirRowAllows) {
    auto wave = Wave({{Ink, 7, 0}});
    wave.terrianProp = Format("{0}*1*4*0|{0}*1.5*4*1|{0}*1.5*4*2|{0}*2*9*9", int(Tea));
    LayWaves({wave});
    RowOf<PropData>(Tea).refreshMax = 2;
    BeginByHand();
    EXPECT_EQ(Director().GetAllPropNews().size(), 1u);
    EndTurns(2);
    EXPECT_EQ(Logged("the prop"), (Lines{Format("    the prop {0} comes at 4,0", int(Tea)),
                                         Format("    the prop {0} comes at 4,1", int(Tea))}));
    Director().GetTerrain({4, 0})->m_propNews->DestroyProp();
    Director().CreatProp(Tea, {4, 1}, 0); // replaces the one that is there
    EXPECT_EQ(Director().propNumDic.at(Tea), 1);
    EndTurns();
}

TEST_F(Directing, TapsSelectMoveAndLetGo) {
    LayWaves({Wave({{Ink, 6, 1}})});
    BeginByHand();
    Tap(1, 0);
    EXPECT_EQ(Director().currentRole(), &Unit(1));
    SceneObject& marker = *Tol::inst().nodeManager->m_currentTip->downTip.object;
    EXPECT_TRUE(marker.Active());
    Tap(3, 0);
    EXPECT_EQ(Director().GetTerrain({3, 0})->m_roleNews, &Unit(1));
    EXPECT_EQ(Director().currentRole(), &Unit(1));
    Tap(7, 3); // out of its reach
    EXPECT_EQ(Director().currentRole(), nullptr);
    EXPECT_FALSE(marker.ActiveInHierarchy());
    Tap(6, 1);
    EXPECT_EQ(Director().currentRole(), &Unit(5));
    Tap(5, 1); // a foe is only looked at
    EXPECT_EQ(Unit(5).m_place, Vector2(6, 1));
    skirmish.EndTurn();
    Tap(1, 1);
    EXPECT_EQ(Director().currentRole(), nullptr);
}

TEST_F(Directing, AKnockUpMovesTheUnitOnceAndOnlyItsViewLandsLater) {
    LayWaves({Wave({{Ink, 3, 1}})});
    BeginByHand();
    Director().HitFly(&Unit(5), nullptr);
    EXPECT_GE(Unit(5).m_place.x, 6); // one of the eight cells on its own side
    Unit(5).MoveTo({4, 0});
    game.Run(2);
    EXPECT_EQ(Unit(5).m_place, Vector2(4, 0));
    EXPECT_EQ(Unit(5).m_roleMono->GetTransform().Position(), Director().GetTerrain({4, 0})->GetTransform().Position());
}

TEST_F(Directing, WhoCanLandNowhereIsGoneWithoutALastEffect) {
    LayWaves({Wave({{Lamp, 6, 1}, {Ink, 7, 3}})}); // a lamp leaves its oil when it goes
    BeginByHand();
    for (TerrainNews* cell : Director().AllCells()) cell->FirstTerrain(Canal);
    Unit(5).Leave();
    Director().HitFly(&Unit(5), nullptr);
    EndTurns();
    EXPECT_TRUE(Director().IsDeadDic(5));
    EXPECT_EQ(Logged(" at DEAD"), Lines());
}

TEST_F(Directing, AUnitWithoutAViewFreesItsCellWhenItGoes) {
    LayWaves({Wave({{Ink, 6, 1}, {Ink, 7, 3}})});
    BeginByHand();
    DestroyNow(&Unit(5).m_roleMono->Owner());
    Fell({5});
    EndTurns();
    EXPECT_EQ(Director().GetTerrain({6, 1})->m_roleNews, nullptr);
}

TEST_F(Directing, BrokenRowsAreNamedAndTheBattleEndsAllTheSame) {
    auto wave = Wave({{Ink, 6, 1}, {Candle, 9, 9}, {77, 5, 0}, {Moss, 6, 2}});
    wave.monsterPosition += "|what*ever";
    wave.terrianProp = "78*1*4*0|x";
    wave.terrianIDs = "23000001|y";
    wave.victoryCondition = "4|2";
    auto& mission = LayWaves({wave});
    mission.monsterAttrPro = "1|1";
    RowOf<ActorshowData>(RowOf<ActorData>(Ink).actorShowId).roleBefore = "nobody";
    RowOf<SkilleffData>(WrensRune).target = "a|b";
    expectedErrors = {""}; // these cause many others

    const auto outcome = skirmish.Play({.mission = OwnMission, .team = Skirmish::FirstHeroes(15)});
    EXPECT_TRUE(outcome.ended && outcome.won) << Faults();
    for (const std::string& named :
         {Id(Candle) + "==", Id(77), Id(78), Id(WrensRune), std::string("what*ever"), std::string("\"x\""),
          std::string("terrianIDs"), std::string("1|1"), std::string("nobody_1_0")})
        EXPECT_NE(Faults().find(named), std::string::npos) << named;
}

TEST_F(Directing, AWaveWithoutABoardAndAMissionWithoutFactorsHaveTheUsualOnes) {
    auto wave = Wave({{Ink, 6, 1}});
    wave.terrianIDs = "";
    auto& mission = LayWaves({wave});
    mission.playerAttrPro = mission.monsterAttrPro = "";
    BeginByHand();
    for (Vector2 cell : {Vector2{0, 0}, {7, 3}})
        EXPECT_EQ(Director().GetTerrain(cell)->m_terrainData()->icon, "cell_stone");
    for (int factor = 0; factor < 5; ++factor) EXPECT_EQ(Director().GetAttrPro(factor, factor % 2), 1);
}

TEST_F(Directing, WithoutAMapAWaveOrAHeroAMessageLeadsHome) {
    enum { Map, FirstWave, Team };
    expectedErrors = {"no map, no wave or no hero"};
    for (int missing : {Map, FirstWave, Team}) {
        auto& mission = LayWaves({Wave({{Ink, 6, 1}})});
        if (missing == Map) mission.backGround = "map_of_nowhere";
        if (missing == FirstWave) mission.tollgateId = "0";
        skirmish.Begin({.mission = OwnMission, .team = {{.id = missing == Team ? 0 : Wren}}});
        auto& box = dynamic_cast<TipsTextPanelMono&>(*GUIScreenManager::GetScreenFromName("TipsTextPanel"));
        ASSERT_TRUE(skirmish.Until([&] { return box.m_TipsShow; }));
        EXPECT_FALSE(skirmish.IsOver());
        missing == Team ? box.OnClickOK() : box.TipsHide(); // the back key does that
        EXPECT_TRUE(skirmish.Finish().sentHome);
    }
}

TEST_F(Directing, ATrialHasItsOwnTeamAndTellsNoServer) {
    const auto outcome = skirmish.Play({.mission = Trial});
    EXPECT_TRUE(outcome.ended);
    EXPECT_EQ(outcome.resultsSent, 0);
    EXPECT_EQ(Tol::inst().testIndex, 1);
    EXPECT_EQ(Logged("1:10000001 to 1,2").empty(), false);
}

TEST_F(Directing, TheSpeedIsKeptForEachPlayerAndEndsWithTheBattle) {
    BattleConfigExtra& settings = Tol::inst().m_battleConfigExtra();
    LayWaves({Wave({{Ink, 6, 1}})});
    skirmish.Begin({.mission = OwnMission, .team = {{.id = Wren}}, .players = {Skirmish::Hand}, .speedIndex = 2});
    ASSERT_TRUE(skirmish.UntilTurn());
    EXPECT_EQ(engine::Time::Scale(), 2);
    skirmish.Leave();
    EXPECT_EQ(engine::Time::Scale(), 1);

    DataCenter::Instance()->User->Id = 77;
    EXPECT_TRUE(settings.ChangeSpeed());
    EXPECT_EQ(settings.GetCurrentSpeed(), 1.5f);
    DataCenter::Instance()->User->Id = 0;
    EXPECT_FALSE(settings.ChangeSpeed());
    settings.p_speeds = {1, 1.5f}; // the list has become shorter
    for (auto [index, speed] : {std::pair{2, 1.0f}, {3, 1.5f}, {-4, 1.0f}}) {
        settings.Setm_speedIndex(index);
        EXPECT_EQ(settings.GetCurrentSpeed(), speed) << index;
    }
    settings.ResetSpeedIndex();
}

TEST_F(Directing, TheSnapshotOfAHeroAgreesWithTheTables) {
    LayWaves({Wave({{Ink, 6, 1}})}).playerAttrPro = "1|1.5|1|1|1";
    BeginByHand({{.id = Odo, .level = 7, .star = 99, .weaponLevel = 3}}); // the check knows nothing of stars
    auto snapshot = BattleValueTools::Add(Unit(1));
    EXPECT_EQ(snapshot["b1"], "1.5");
    EXPECT_EQ(snapshot["lv"], "7");
    EXPECT_EQ(snapshot["40000002"], "3");

    engine::LogCapture log;
    BattleValueTools::CheckRoleDic(snapshot);
    EXPECT_TRUE(log.Contains(Format("ATK: {0}==>>>{0}====>0%", snapshot["ra"]))) << log.All();
}

TEST_F(Directing, TheHeroesAreReportedOnceADay) {
    LayWaves({Wave({{Ink, 6, 1}})});
    BeginByHand({{.id = Odo}, {}, {.id = Pell}});
    const size_t before = skirmish.SoFar().reports.size();
    for (int day : {5, 5, 6}) {
        DataCenter::Instance()->LocalServerTime = engine::DateTime::Of(2030, 3, day);
        for (int turn = 0; turn < 200; ++turn) Director().SendNewsToServer();
    }
    ASSERT_EQ(skirmish.SoFar().reports.size(), before + 2);
    const auto& form = skirmish.SoFar().reports.back();
    EXPECT_EQ(form.size(), 3u);
    EXPECT_EQ(form.at("mid"), "21999000");
    EXPECT_TRUE(form.at("h1").starts_with("b0*1|b1*1|b2*1|b3*1|id*10000003|lv*1|ra*")) << form.at("h1");
}

TEST_F(Directing, PassivesPlayTheMonitorsFirstAndThenInTheOrderOfTheUnits) {
    SkilleffData passive = RowOf<SkilleffData>(31000001); // at the start of a turn
    passive.id = 0;
    passive.triggerRound = "2|0|0";
    passive.isTarget = passive.effTime = 0;
    const int id = Add(passive).id;
    auto wave = Wave({{Ink, 7, 0}, {Ink, 7, 3}});
    wave.sceneMonitor = Places({{Draught, 7, 1}});
    LayWaves({wave});
    BeginByHand({{.id = Odo}});
    for (int unit : {4, 1, 2, 3}) Unit(unit).TriggerSetting(id);
    EndTurns();
    std::string order;
    for (auto& line : Logged("plays " + Id(id))) order += engine::Trim(line).front();
    EXPECT_EQ(order, "2134");
}

TEST_F(Directing, TheSlowMotionComesOnceAWaveAfterTheLastFoeAndGivesTheSpeedBack) {
    game.Step(30 * 24 * 3600); // the client has been on for a month
    LayWaves({Wave({{Ink, 7, 0}, {Ink, 7, 3}}), Wave({{Ink, 7, 0}})});
    skirmish.Begin({.mission = OwnMission, .team = {{.id = Wren}}, .players = {Skirmish::Hand}, .speedIndex = 1});
    expectedErrors = {"SlowPlay"}; // every slow motion is logged
    const auto slows = [&] { return Director().SlowPlay(), engine::Time::Scale() < 1; };
    for (int wave : {1, 2}) {
        ASSERT_TRUE(skirmish.UntilTurn());
        ASSERT_EQ(Director().m_wave(), float(wave));
        for (RoleNews* foe : Director().GetGroupRoleNews(1)) {
            EXPECT_FALSE(slows());
            Fell({foe->newsID()});
        }
        EXPECT_TRUE(slows());
        const float began = skirmish.SoFar().seconds;
        ASSERT_TRUE(skirmish.Until([] { return engine::Time::Scale() == 1.5f; }));
        EXPECT_NEAR(skirmish.SoFar().seconds - began, 1, 0.1);
        EXPECT_FALSE(slows());
        Director().CheckLive();
    }
    Tol::inst().m_battleConfigExtra().ResetSpeedIndex();
}

TEST_F(Directing, InATeamACommandIsNotCarriedOutHere) {
    LayWaves({Wave({{Moss, 3, 0}})});
    BeginByHand({{.id = Wren}});
    Unit(1).SetcdTime(99);
    for (bool inTeam : {true, false}) {
        Tol::inst().dataCache->m_isTeam = inTeam;
        Director().ActionNet(1, 2, 0, 0);
        game.Run(1);
        EXPECT_EQ(Unit(1).m_place, Vector2(inTeam ? 1 : 2, 0));
        Director().ActionNet(1, Unit(1).m_place.x, 0, 1);
        EXPECT_EQ(Unit(1).cdTime(), inTeam ? 99 : 0);
    }
}

TEST_F(Directing, OnlyAnExamTakesTheTriesLeftFromTheAnswer) {
    const struct {
        int chapterType;
        OrderedMap<int, int> told;
        int left;
    } cases[] = {{100, {{-18, 4}}, 4}, {100, {}, 0}, {1, {{-18, 4}}, 9}};
    for (auto& [chapterType, told, left] : cases) {
        RowOf<ChapterData>(LayWaves({Wave({{Ink, 7, 0}})}).chapter).chapterType = chapterType;
        skirmish.Begin({.mission = OwnMission, .team = {{.id = Wren}}});
        ASSERT_TRUE(skirmish.Until([&] { return !Logged("half-round").empty(); }));
        Tol::inst().dataCache->m_examTimes = 9;
        Director().GiveUp();
        Answer(told);
        EXPECT_EQ(Tol::inst().dataCache->m_examTimes, left) << chapterType;
        skirmish.Finish();
    }
}

TEST_F(Directing, GivingUpBetweenTwoWavesCountsButTakesNoVictoryAway) {
    for (bool whileFoesFall : {true, false})
        for (int waves : {1, 2}) {
            LayWaves(std::vector(size_t(waves), Wave({{Ink, 7, 0}})));
            BeginByHand();
            WinWave();
            ASSERT_GT(Director().m_deading, 0);
            if (!whileFoesFall) {
                ASSERT_TRUE(skirmish.Until([&] { return Director().m_deading == 0; }));
                game.Run(0.6f);
            }
            Director().GiveUp();
            const auto outcome = skirmish.Finish();
            EXPECT_EQ(Logged("wave ").size(), 1u);
            ASSERT_EQ(outcome.resultsSent, 1);
            EXPECT_EQ(outcome.result->State, waves == 1);
            EXPECT_EQ(outcome.result->RoundCount, 1);
            EXPECT_EQ(Faults(), "");
        }
}

TEST_F(Directing, AttributionHearsOfModesAndOfFirstVictories) {
    enum { Own = 75000001, FirstIntrusion = 75000009, Milestone = 75000030, Explored = 75000033, Exam = 75000035 };
    const struct {
        int chapterType, event, chaosId;
        bool isNew, isMilestone, wins;
        std::vector<int> told;
    } cases[] = {
        {100, Own, 0, true, true, false, {Exam}},        {99, Own, 0, true, false, true, {Explored, Own}},
        {1, Own, 0, true, true, true, {Own, Milestone}}, {1, Own, 0, false, true, true, {}},
        {1, 0, Intrusion, true, true, false, {}},        {1, 0, Intrusion, true, true, true, {FirstIntrusion}},
        {1, 0, Intrusion, true, true, true, {}}, // once per player
    };
    engine::Preferences::Delete(Format("{0}_{1}", int(FirstIntrusion), DataCenter::UserId()));
    const auto heard = std::make_shared<std::vector<int>>();
    Tol::inst().AddNotifyListener("TRACK_EVENT",
                                  [heard](const Value::List& args) { heard->push_back(args.at(0).To<int>()); });
    for (auto& [chapterType, event, chaosId, isNew, isMilestone, wins, told] : cases) {
        MissionData& mission = LayWaves({Wave({{Ink, 7, 0}})});
        mission.sdkEventId = event;
        mission.chaos = 0;
        RowOf<ChapterData>(mission.chapter).chapterType = chapterType;
        RowOf<SysconfData>(settings::SupportSwitch).value = Format("1|{0}|0", isMilestone ? OwnMission : 1);
        skirmish.Begin({.mission = OwnMission, .team = {{.id = Wren}}, .chaosId = chaosId});
        if (isNew) DataCenter::Instance()->sectionSnapshot.erase(OwnMission);
        ASSERT_TRUE(skirmish.Until([&] { return !Logged("half-round").empty(); }));
        wins ? WinWave() : Director().GiveUp();
        skirmish.Finish();
        EXPECT_EQ(std::exchange(*heard, {}), told);
    }
}

TEST_F(Directing, APropComesBackFromItsRecordWithTheTimeItHadLeft) {
    using Tolvan::W5::Common::PropInfo;
    LayWaves({Wave({{Ink, 7, 0}})});
    BeginByHand();
    Director().CreatProp_load(engine::New<PropInfo>({.Id = Tea, .StartRound = 0, .Duration = 2, .X = 4, .Y = 2}));
    Director().CreatProp_load(engine::New<PropInfo>({.Id = Tea, .X = 8}));
    EXPECT_EQ(Director().propNumDic.at(Tea), 1);
    EndTurns();
    ASSERT_TRUE(Director().GetTerrain({4, 2})->m_propNews);
    EXPECT_TRUE(Director().GetTerrain({4, 2})->m_propNews->m_propPlayMono) << "nobody sees it";
    EndTurns();
    EXPECT_TRUE(Director().GetAllPropNews().empty());
}

TEST_F(Directing, WhatUnitsHaveAcceptedIsShownOnceAndTheLongestSetsTheWait) {
    enum { Short = 33010030, Long = 33010065 };
    LayWaves({Wave({{Ink, 7, 0}})});
    BeginByHand();
    RowOf<EffData>(Short).time = 1;
    RowOf<EffData>(Long).time = 3;
    Unit(1).acceptEffectDic[0] = {Long};
    Unit(5).acceptEffectDic[0] = {Short};
    EXPECT_EQ(Director().PlayRoleEff(2), 3);
    EXPECT_EQ(Director().PlayRoleEff(0.5f), 0.5f);
    EndTurns();
}

TEST_F(Directing, WhatABossHasAnnouncedGoesWithItsWave) {
    auto wave = Wave({{11900002, 5, 1}, {Ink, 7, 3}});
    wave.victoryCondition = "3|" + Id(Ink);
    LayWaves({wave, Wave({{Ink, 7, 0}})});
    BeginByHand({{.id = Wren}});
    const auto marked = [&] {
        return std::ranges::count_if(Director().AllCells(),
                                     [](TerrainNews* cell) { return cell->m_terrainMono()->bossShowTip->Active(); });
    };
    Unit(2).ShowSkillRange(true);
    ASSERT_GT(marked(), 0);
    Fell({3});
    Director().CheckLive();
    ASSERT_TRUE(skirmish.UntilTurn());
    EXPECT_EQ(Director().m_wave(), 2);
    EXPECT_EQ(marked(), 0);
}

// For example when the connection is lost and the login screen comes back.
TEST_F(Directing, TheSceneCanBeLeftAtAnyMoment) {
    const char* asked = std::getenv("SEEDS");
    engine::Random dice(1);
    for (int seed = 1; seed <= (asked ? engine::ToInt(asked) : 20); ++seed) {
        skirmish.Begin({.mission = seed % 2 ? 21000050 : 21000020,
                        .team = Skirmish::FirstHeroes(9),
                        .seed = uint64_t(seed),
                        .frame = 0.1f});
        int frames = dice.Int(1, 800);
        skirmish.Until([&] { return frames-- == 0; });
        skirmish.Leave();
        game.Run(2);
        EXPECT_EQ(Faults(), "") << seed;
    }
}
