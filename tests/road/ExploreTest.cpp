// The exploration: down the stairs, through the doors, and back with the chest.
#include "game/config/Settings.h"
#include "game/ui/widgets/InlieText.h"
#include "tests/road/Refusal.h"
#include "tests/road/TownJourney.h"

#include "engine/picture/Camera.h"
#include "engine/script/Interpreter.h"
#include "game/config/rows/ActorRows.h"
#include "game/data/HeroInfo.h"
#include "game/net/wire/BattleRecords.h"
#include "game/screens/explore/ExploreMainPanelMono.h"

using namespace Tolvan::W5::Common;

namespace {
enum { ChooseFirst = 80432114, RecruitWaits = 80432125, DeepestFloor = 80432119, ToTheShop = 80320028 };
enum { EnterFor = 80432112, Pass = 43400001 };
} // namespace

struct ExploreRoad : TownJourney {
    static ExploreMainPanelMono& Panel() {
        return dynamic_cast<ExploreMainPanelMono&>(*GUIScreenManager::GetScreenFromName("ExploreMainPanel"));
    }
    static ProtoExploreFloor& Run() { return *Data().exploreFloor; }
    static Vector2 Place(int slot) {
        const Vector3 feet = Panel().m_backNode->GetUINode(Format("self_0{0}", slot))->Transform()->Position();
        const Vector3 seen = Panel().l_camera->WorldToScreen(feet + Vector3{0, 0.7f, 0});
        return {seen.x, seen.y};
    }
    void Pull(int from, int to) {
        const Vector2 start = Place(from), way = Place(to) - start;
        player.DragAlong({start, start + way * 0.1f, start + way * 0.5f, start + way});
    }
    void DragHero(int from, int to) {
        Pull(from, to);
        Rest();
        Wait(0.5f);
    }
    void GoDown() {
        BaseMono::IsCheckHelp(59000002, true);
        Tap("HomePanel/btn_explore");
        Sees("ExploreMainPanel");
    }
    void Pay() {
        Tap("ExploreMainPanel/btn_ok");
        Tap("TipsTextPanel/btn_ok");
    }
    void UntilFree() {
        Until([&] { return player.Reachable("btn_confirm") || player.Reachable("btn_GoToBattle"); });
    }
    void Choose(int card) {
        UntilFree();
        Tap(Format("spr_click_{0}", card));
        Wait(0.4f);
        Shot("chosen");
        Tap("btn_confirm");
        UntilFree();
    }
    void BackToTheStairs() {
        for (int taps = 0; taps < 30 && !player.Reachable("btn_right"); ++taps) Wait(1), player.TapAt({40, 300});
        Shot("result");
        Tap("btn_right");
        Sees("ExploreMainPanel");
    }
    void IsFreeAt(const Widget& button, Here here = Here::current()) {
        Until([&] { return player.Reachable(button) && player.Reachable("MenuPanel/btn_back"); }, 30, here);
    }
    // Moves the server's run on behind the client's back.
    void OnServerAsk(OperationCode code, OpInfo request = {}) {
        server::Player& its = OnServer();
        OpInfo answer;
        client.server.With([&](server::GameServer& game) { server::FindOperation(code)(game, its, request, answer); });
    }
    void LoseTheFreeEntries() {
        for (int entry = 0; entry < 2; ++entry) {
            OnServerAsk(OperationCode::ExploreFloorEnter);
            for (int choice = 0; choice < 4; ++choice) OnServerAsk(OperationCode::ExploreFloorChoose, {.Int32_0 = 1});
            OnServerAsk(OperationCode::CreateBattle4ExploreFloor);
            OnServerAsk(OperationCode::CloseBattle);
            OnServerAsk(OperationCode::ExploreFloorReward);
        }
    }
    bool autoPlays = false; // it stays on from one battle to the next
    // Goes through the first door each time, and fights with auto play. Returns whether the last floor was won.
    bool PlayTheRun() {
        bool won = false;
        while (Run().Status != ExploreFloorState::Reward) {
            UntilFree();
            while (Run().Status == ExploreFloorState::Selection) Choose(0);
            SetOut("btn_GoToBattle");
            if (!std::exchange(autoPlays, true)) UntilTurn(), Tap("btn_auto");
            Shot("floor");
            Until([] { return IsOpen("BattleEndWinPanel") || IsOpen("BattleEndFailPanel"); }, 900);
            won = IsOpen("BattleEndWinPanel");
            BackToTheStairs();
        }
        return won;
    }
};

TEST_F(ExploreRoad, ATeamIsGatheredCardByCard) {
    AtHome(Who::Seasoned, [](auto& game, auto&) { game.world.random.Seed(3); });
    GoDown();
    Shot("start");
    Pay();
    Wait(2.5f);
    Shot("gate");
    UntilFree();
    Tap("btn_confirm");
    IsTold(ChooseFirst);
    Tap("btn_refresh");
    IsTold(RecruitWaits);
    for (int card : {0, 1, 2}) Choose(card);

    const int gold = Has(server::GoldId);
    Tap("btn_refresh");
    EXPECT_NE(Message().find(std::to_string(gold)), std::string::npos) << Message();
    Shot("price");
    Tap("TipsTextPanel/btn_ok");
    UntilFree();
    EXPECT_EQ(Has(server::GoldId), gold - 500);
    Choose(1);
    Wait(0.2f);
    Shot("foes");
    EXPECT_TRUE(player.Reachable("btn_GoToBattle")) << player.Why();
}

TEST_F(ExploreRoad, AScriptInPlaceOfAShowsEndCountsItDown) {
    AtHome();
    GoDown();
    Pay();
    engine::Interpreter script;
    script.Run("replace('ExploreMainPanelMono.LoadModelAndPlayEnd', function(original, self, seconds) "
               "    wait(seconds) "
               "    self.m_loadingModelNum = self.m_loadingModelNum - 1 "
               "end)",
               "fix");
    Choose(0);
    EXPECT_EQ(Panel().m_loadingModelNum, 0); // or the next choice doesn't wait, or waits for ever
}

TEST_F(ExploreRoad, HeroesChangePlacesByADragAndATapShowsOne) {
    AtHome();
    GoDown();
    Pay();
    for (int choice = 0; choice < 4; ++choice) Choose(0);
    const int first = Run().Heros.at(0)->HeroID, third = Run().Heros.at(2)->HeroID;
    const auto model = Panel().m_selfModels[0];
    DragHero(0, 2);
    EXPECT_EQ(Session().m_myTeam[0]->Id, third);
    EXPECT_EQ(Session().m_protoTeam->Hero3, first);
    EXPECT_EQ(model->Parent()->Name(), "self_02");
    player.TapAt(Place(1));
    Sees("HeroInfoPanel");
    Tap("HeroInfoPanel/btn_close");
}

TEST_F(ExploreRoad, AGiftIsKnownInTheBattleAndItsVictoryLeadsAFloorDown) {
    AtHome(Who::Seasoned, [](auto& game, auto&) { game.world.random.Seed(3); });
    GoDown();
    Pay();
    for (int card : {0, 1, 2}) Choose(card);
    const ProtoExploreFloorOption gift = *Run().Options.at(1);
    Choose(1);
    SetOut("btn_GoToBattle");
    UntilTurn();
    ASSERT_EQ(Team().size(), 3u);
    const auto team = Team();
    const auto gifted = std::ranges::find(team, gift.HeroID, [](RoleNews* unit) { return unit->m_HeroInfo->Id; });
    ASSERT_NE(gifted, team.end());
    EXPECT_EQ((*gifted)->SkillForUse_ID(), gift.OptionID);
    Tap("btn_auto");
    Until([] { return IsOpen("BattleEndWinPanel"); }, 600);
    BackToTheStairs();
    EXPECT_EQ(Run().Floor, 2);
}

TEST_F(ExploreRoad, TheFoesWaitThroughARestart) {
    AtHome();
    GoDown();
    Pay();
    for (int choice = 0; choice < 4; ++choice) Choose(0);
    const auto foes = Panel().enemylist;
    SetOut("btn_GoToBattle");
    ASSERT_TRUE(UntilTurn());
    Tap("btn_auto");

    RestartClient();
    GoDown();
    UntilFree();
    Shot("again");
    EXPECT_EQ(Panel().enemylist, foes);
    SetOut("btn_GoToBattle");
    Tap("btn_auto"); // it is still on
    ASSERT_TRUE(UntilTurn());
}

TEST_F(ExploreRoad, ADefeatBringsTheChestOfTheFloorsBelowHome) {
    AtHome();
    OnServerAsk(OperationCode::ExploreFloorEnter);
    for (int choice = 0; choice < 4; ++choice) OnServerAsk(OperationCode::ExploreFloorChoose, {.Int32_0 = 1});
    OnServerAsk(OperationCode::CreateBattle4ExploreFloor);
    OnServerAsk(OperationCode::CloseBattle, {.BattleReslut = engine::New<ProtoBattleResult>({.State = true})});
    RestartClient();
    GoDown();
    UntilFree();
    EXPECT_EQ(Run().Floor, 2);
    Choose(0);
    Choose(2);
    SetOut("btn_GoToBattle");
    ASSERT_TRUE(UntilTurn());
    Tap("btn_menu");
    Tap("btn_giveup");
    EXPECT_EQ(Message(), Word(80140065)); // the whole visit ends with this battle
    Tap("btn_ok");
    BackToTheStairs();
    Wait(1);
    Shot("chest");
    const int before = Has(server::GoldId);
    Tap("btn_rewardBox");
    for (int taps = 0; taps < 30 && !IsOpen("rewardPanel"); ++taps) player.TapAt({40, 300}), Wait(1);
    EXPECT_EQ(TakeRewards()[server::GoldId], 1600);
    EXPECT_EQ(Has(server::GoldId), before + 1600);
    Wait(4.5f);
    EXPECT_TRUE(player.Reachable("ExploreMainPanel/btn_ok")) << player.Why();
    EXPECT_EQ(player.Text("lbl_maxRecord"), Word(DeepestFloor, 2));
    GoBack();
    IsFreeOn("HomePanel");
}

TEST_F(ExploreRoad, ARewardFromElsewhereDoesNotSendTheTeamHome) {
    AtHome();
    GoDown();
    Pay();
    UntilFree();
    Tol::inst().ShowReward({engine::New<ProtoViewItem>({.Id = server::GoldId, .Count = 5})}, false);
    TakeRewards();
    EXPECT_TRUE(player.Visible("MenuPanel/btn_back")); // it is hidden while the gate closes
    Choose(0);
}

TEST_F(ExploreRoad, WhatIsRefusedLeavesTheScreenUsable) {
    AtHome();
    GoDown();
    Pay();
    for (int choice = 0; choice < 3; ++choice) Choose(0);
    OnServerAsk(OperationCode::ExploreFloorChoose, {.Int32_0 = 1});
    Tap("spr_click_0");
    Tap("btn_confirm");
    IsTold(ErrorCode::OpFault);
    EXPECT_TRUE(player.Reachable("spr_click_1")) << player.Why();

    GoBack();
    GoDown();
    UntilFree();
    OnServerAsk(OperationCode::CreateBattle4ExploreFloor);
    DragHero(0, 3);
    IsTold(ErrorCode::OpFault);
    EXPECT_EQ(Panel().m_selfModels[0]->GetTransform().LocalPosition(), (Vector3{0, 0, 0}));
}

TEST_F(ExploreRoad, WhenTheWayBackToTheStairsIsRefusedTheRunGoesOnFromHome) {
    AtHome();
    GoDown();
    Pay();
    for (int choice = 0; choice < 4; ++choice) Choose(0);
    SetOut("btn_GoToBattle");
    ASSERT_TRUE(UntilTurn());
    Director().GiveUp();
    for (int taps = 0; taps < 30 && !player.Reachable("btn_right"); ++taps) Wait(1), player.TapAt({40, 300});
    {
        const Refusal refusal(OperationCode::ExploreFloorGet);
        Tap("btn_right");
        IsTold(ErrorCode::ServerError);
    }
    IsFreeOn("HomePanel");
    GoDown();
    Tap("btn_rewardBox");
    for (int taps = 0; taps < 30 && !IsOpen("rewardPanel"); ++taps) player.TapAt({40, 300}), Wait(1);
    EXPECT_GT(TakeRewards()[server::GoldId], 0);
    IsFreeAt("ExploreMainPanel/btn_ok");
}

TEST_F(ExploreRoad, AScreenThatEndsWhileTheGateMovesGivesTheBarBack) {
    AtHome();
    GoDown();
    Pay();
    Until([&] { return !player.Visible("MenuPanel/btn_back"); });
    GUIScreenManager::ShowScreen("HomePanel", {}, nullptr, true);
    IsFreeOn("HomePanel");
}

TEST_F(ExploreRoad, ALostConnectionLeavesNoBlockerAndNoHiddenBar) {
    AtHome();
    GoDown();
    Tap("ExploreMainPanel/btn_ok");
    TapOnALostLine("TipsTextPanel/btn_ok", Line::Cut);
    Until([&] { return !player.Visible("MenuPanel/btn_back"); });
    Connection(Line::Cut); // while the gate opens
    IsFreeAt("btn_confirm");

    size_t recruits = 0;
    for (Line line : {Line::Cut, Line::AnswersLost}) {
        player.Tap("spr_click_0");
        TapOnALostLine("btn_confirm", line);
        IsFreeAt("btn_confirm");
        EXPECT_EQ(Run().Heros.size(), ++recruits);
    }
    Choose(0);
    Choose(0);
    TapOnALostLine("btn_GoToBattle", Line::Cut);
    Until([] { return Tol::inst().isInBattle(); });
    ASSERT_TRUE(UntilTurn());
    Director().GiveUp();
    BackToTheStairs();

    const int before = Has(server::GoldId);
    TapOnALostLine("btn_rewardBox", Line::AnswersLost);
    for (int taps = 0; taps < 30 && !IsOpen("rewardPanel"); ++taps) player.TapAt({40, 300}), Wait(1);
    const int paid = TakeRewards()[server::GoldId];
    Connection(Line::Cut); // while the gate closes
    IsFreeAt("ExploreMainPanel/btn_ok");
    Connection(Line::Open);
    EXPECT_GT(paid, 0);
    EXPECT_EQ(server::Owned(OnServer(), server::GoldId), before + paid);
    GoBack();
    IsFreeOn("HomePanel");
}

TEST_F(ExploreRoad, WithoutATicketThePlayerIsSentToTheShop) {
    AtHome(Who::Seasoned, [](server::GameServer& game, server::Player& its) {
        for (int ticket : {settings::ExploreTicket, settings::SecondExploreTicket})
            for (auto& [id, count] : server::Amounts::Of(server::Setting(game.world.tables, ticket)))
                server::Change(its, id, -server::Owned(its, id), nullptr);
    });
    LoseTheFreeEntries();
    GoDown();
    EXPECT_EQ(player.Find("lbm_ticket")->Get<InlieText>()->m_AnimSpiteTag.size(), 1u) << "the price shows its icon";
    Tap("ExploreMainPanel/btn_ok");
    IsTold(ToTheShop);
    IsFreeOn("ShopNewPanel");
    EXPECT_EQ(Run().Status, ExploreFloorState::Init);
}

TEST_F(ExploreRoad, TheComputerWinsTheFirstFloorsWithWhateverIsBehindTheFirstDoor) {
    AtHome(Who::New, [](auto& game, server::Player& its) { game.world.random.Seed(5), its.state.User->Level = 8; });
    GoDown();
    Pay();
    PlayTheRun();
    EXPECT_GE(Run().Floor, 3);
}

// About one run in three gets that far without thinking.
TEST_F(ExploreRoad, TheBossOfTheLastFloorCanBeBeaten) {
    AtHome(Who::New, [](auto& game, server::Player& its) {
        game.world.random.Seed(3), its.state.User->Level = 8;
        server::Change(its, Pass, 10);
    });
    for (int run = 0; run < 10; ++run) {
        GoDown();
        Pay();
        if (PlayTheRun()) break;
        OnServerAsk(OperationCode::ExploreFloorReward);
        GoBack();
        ASSERT_LT(run, 9);
    }
    EXPECT_EQ(Run().Floor, 5);
}

TEST_F(ExploreRoad, AfterTheFreeEntriesThePromptTakesATicket) {
    AtHome(Who::Seasoned, [](auto&, server::Player& its) { server::Change(its, Pass, 2 - server::Owned(its, Pass)); });
    LoseTheFreeEntries();
    GoDown();
    Tap("ExploreMainPanel/btn_ok");
    EXPECT_EQ(Message(), Word(EnterFor, Tol::inst().GetBaseData(Pass)->NameByQualityWord(), 1));
    Tap("TipsTextPanel/btn_ok");
    UntilFree();
    EXPECT_EQ(Has(Pass), 1);
}

TEST_F(ExploreRoad, ARefreshAndASwapHappenOnceOnALostLine) {
    AtHome();
    GoDown();
    Pay();
    for (int choice = 0; choice < 3; ++choice) Choose(0);
    int refreshes = 0;
    for (Line line : {Line::Cut, Line::AnswersLost}) {
        Tap("btn_refresh");
        TapOnALostLine("TipsTextPanel/btn_ok", line);
        IsFreeAt("btn_confirm");
        EXPECT_EQ(Run().RefreshTimes, ++refreshes);
    }
    Choose(0);
    for (Line line : {Line::Cut, Line::AnswersLost}) {
        const int first = Run().Heros.at(0)->HeroID;
        const auto model = Panel().m_selfModels[0];
        OnALostLine(line, [&] { Pull(0, 2); });
        IsFreeAt("btn_GoToBattle");
        Wait(0.5f);
        EXPECT_EQ(Run().Heros.at(2)->HeroID, first);
        EXPECT_EQ(model->Parent()->Name(), "self_02");
        EXPECT_EQ(model->GetTransform().LocalPosition(), (Vector3{0, 0, 0}));
    }
}

TEST_F(ExploreRoad, ModelsThatDoNotLoadHoldNothingUp) {
    AtHome();
    GoDown();
    for (auto& [id, show] : *Tol::inst().GetExcelDic<ActorshowData>()) show->roleBefore = "missing";
    ExpectError("missing_");
    Pay();
    for (int choice = 0; choice < 4; ++choice) Choose(0);
    IsFreeAt("btn_GoToBattle");
    EXPECT_FALSE(Panel().m_selfModels[0] || Panel().m_enemyModels[0]);
    EXPECT_EQ(Panel().m_loadingModelNum, 0);
}
