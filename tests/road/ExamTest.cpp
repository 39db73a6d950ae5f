// The ranked exam and the duel, with real battles.
#include "engine/picture/Display.h"
#include "game/net/Request.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/SocialRecords.h"
#include "server/SeasonedPlayer.h"
#include "tests/road/TownJourney.h"

using namespace Tolvan::W5::Common;

namespace {

enum { RankIs = 80420024, TriesLeft = 80420025, NoTriesLeft = 80420026, YouWear = 80420033, NoBelt = 80420100 };
enum {
    FriendsRanking = 80420003,
    ExamTeam = 20600000,
    ExamMission = 21600010,
    DuelMission = 21800010,
    Wren = 10000001,
    Odo = 10000002
};

struct ExamRoad : TownJourney {
    void AtHomeAndStrong() {
        AtHome(Who::Seasoned, [](server::GameServer& game, server::Player& own) {
            game.world.random.Seed(1);
            for (auto& [id, hero] : own.state.Heros) hero->Level = 60, hero->Star = 5;
        });
        for (int mission : {ExamMission, DuelMission}) Weaken(mission); // since rivals are as strong as the team
    }
    void NextDay() {
        client.server.With([](server::GameServer& game) { game.world.clock.Advance(24 * 60 * 60); });
    }
    void Face(const Widget& button) {
        Tap(button);
        Sees("ExamLoadingPanel");
        Shot("versus");
    }
    // Fights until the result shows its buttons. Returns whether the battle was won.
    bool Fight() {
        Until([] { return Tol::inst().isInBattle() && !IsOpen("ExamLoadingPanel"); });
        Until([] { return IsOpen("BattleEndWinPanel") || IsOpen("BattleEndFailPanel"); }, 900);
        for (int second = 0; second < 40 && !player.Reachable("btn_left"); ++second) Wait(1), player.TapAt({40, 300});
        Shot("result");
        return IsOpen("BattleEndWinPanel");
    }
    void SeesBelt(const std::string& tip) {
        Sees("ExamResultPanel");
        Wait(4);
        Shot("belt");
        EXPECT_TRUE(player.Visible(tip));
        player.TapAt({40, 300});
        Rest();
        EXPECT_FALSE(IsOpen("ExamResultPanel"));
    }
};

TEST_F(ExamRoad, ALonePlayerWinsRisesAndIsToldOnce) {
    AtHomeAndStrong();
    Tap("btn_pvp");
    Sees("ExamPanel");
    EXPECT_EQ(player.Text("lbl_rankNum"), Word(RankIs, 8));
    Tap("btn_spine_dic_0");
    Sees("LineUpPanel");
    GoBack();
    Face("btn_join");
    ASSERT_TRUE(Fight());
    EXPECT_EQ(player.Text("lbl_userAddPoint"), "+30");
    Tap("btn_left");
    IsFreeOn("ExamPanel");
    EXPECT_EQ(player.Text("lbl_score"), "30");
    EXPECT_EQ(player.Text("lbl_examNum"), Word(TriesLeft, 4));

    Tap("btn_ranking");
    Sees("RankCVCPanel");
    SceneObject* own = player.WithText("RankGroupItem", Data().User->Name);
    EXPECT_EQ(player.Text({own, "lbl_userScore"}), "30");
    EXPECT_TRUE(player.Visible({own, "nextUp"}));
    const std::string rival = Texts("RankGroupItem/lbl_userName").at(1);
    Tap(player.WithText("RankGroupItem", rival));
    Sees("ExamPanel");
    EXPECT_EQ(player.Text("lbl_playerName"), rival);
    EXPECT_FALSE(player.Visible("btn_join"));
    GoBack();
    Tap(Tab(FriendsRanking));
    Shot("friends");
    EXPECT_EQ(Texts("RankCvcItem/lbl_userName").size(), 2u);
    GoBack();
    Sees("ExamPanel");

    Tap("btn_ranking");
    Tap(player.WithText("RankGroupItem", rival));
    Sees("ExamPanel");
    Tap("btn_home");
    Tap("btn_pvp");
    Sees("ExamPanel");
    GoBack();
    Sees("HomePanel"); // rather than the rankings, which were left in another way

    NextDay();
    Tap("btn_pvp");
    SeesBelt("showTips3");
    EXPECT_EQ(player.Text("lbl_rankName"), Word(NoBelt + 2));
    EXPECT_EQ(player.Text("lbl_examNum"), Word(TriesLeft, 5));
    EXPECT_EQ(Data().User->Belt, 2);
    GoBack();
    Tap("btn_pvp");
    EXPECT_FALSE(IsOpen("ExamResultPanel"));

    for (const char* tip : {"showTips1", "lbl_endTips"}) { // idle days: down to the lowest belt, and no further
        GoBack();
        NextDay();
        Tap("btn_pvp");
        SeesBelt(tip);
        EXPECT_EQ(Data().User->Belt, 1);
    }
}

TEST_F(ExamRoad, ALostConnectionLeavesNoBlockerAndCostsOneAttempt) {
    AtHome();
    Tap("btn_pvp");
    Sees("ExamPanel");
    TapOnALostLine("btn_join", Line::Cut);
    Sees("ExamLoadingPanel");

    Connection(Line::Cut); // from the versus screen until after the battle
    Until([] { return Tol::inst().isInBattle() && !IsOpen("ExamLoadingPanel"); });
    Until([&] { return bool(Director().m_result); }, 900);
    Until([&] { return Message() == Word(ErrorCode::NetworkTimeout); }, 120);
    Connection(Line::Open);
    Tap("TipsTextPanel/btn_ok");
    for (int second = 0; second < 60 && !player.Reachable("btn_left"); ++second) Wait(1), player.TapAt({40, 300});
    Tap("btn_left");
    IsFreeOn("ExamPanel");
    EXPECT_EQ(player.Text("lbl_examNum"), Word(TriesLeft, 4));

    GoBack();
    NextDay();
    Tap("btn_pvp");
    Sees("ExamResultPanel");
    Connection(Line::Cut); // while the belt is presented
    Wait(4);
    player.TapAt({40, 300});
    Connection(Line::Open);
    IsFreeOn("ExamPanel");
    EXPECT_TRUE(player.Reachable("btn_join")) << player.Why();
}

TEST_F(ExamRoad, TheBeltStandsAmongItsFourNeighbours) {
    AtHome(Who::Seasoned, [](auto&, auto& own) { own.state.User->Belt = 4; });
    Tap("btn_pvp");
    GoBack();
    NextDay();
    Tap("btn_pvp"); // an idle day costs a belt
    Sees("ExamResultPanel");
    const auto belts = [&] {
        int seen = 0;
        for (int slot = 0; slot < 5; ++slot) {
            const Widget badge = Format("spr_rank_dic_{0}", slot);
            const float x = player.Visible(badge) ? player.Place(badge).x : -1;
            seen += x > 0 && x < engine::Display::Size().x;
        }
        return seen;
    };
    EXPECT_EQ(belts(), 5);
    Shot("old belt");
    Wait(4);
    Shot("new belt");
    EXPECT_EQ(belts(), 4); // a fifth is on its way out of the picture
}

TEST_F(ExamRoad, AnotherPlayerIsRankedAndDuelledWithTheirSavedTeam) {
    int64_t other = 0;
    AtHome(Who::Seasoned, [&](server::GameServer& game, server::Player& own) {
        own.state.DictI32[VaryType::ExamTimes] = 0;
        server::Player& its = game.world.PlayerOf("other");
        server::Season(game, its);
        other = its.state.User->Id;
        its.state.User->Name = "<b>Gwen";
        its.state.User->HeadIcon = 0;
        its.state.Teams[ExamTeam] = engine::New<ProtoTeam>({.Id = ExamTeam, .Hero2 = Odo, .Hero4 = Wren});
        OpInfo answer;
        server::FindOperation(OperationCode::GetExam)(game, its, {.Int64_0 = other}, answer);
        server::FindOperation(OperationCode::FriendRequest)(game, its, {.Int64_0 = own.state.User->Id}, answer);
        server::FindOperation(OperationCode::FriendAgree)(game, own, {.Int64_0 = other}, answer);
    });
    Tap("btn_pvp");
    Tap("btn_join");
    IsTold(NoTriesLeft);
    Session().m_queryRankID = other;
    GoBack();
    Tap("btn_pvp");
    EXPECT_NE(player.Text("lbl_playerName"), "<b>Gwen"); // which the label would take as a tag
    EXPECT_FALSE(player.Visible("obj_info_dic_0"));
    EXPECT_TRUE(player.Visible("obj_info_dic_1"));
    GoBack();
    Tap("btn_pvp");
    Tap("btn_ranking");
    Tap(Tab(FriendsRanking));
    for (SceneObject* head : player.FindAll("RankCvcItem/spr_head_tx"))
        EXPECT_NE(player.Sprite(head), "") << "a portrait";
    GoBack();
    GoBack();

    Tap("btn_friend");
    Tap(player.FindAll("friendItem").front());
    Tap("btn_testVS");
    Sees("ExamLoadingPanel");
    EXPECT_FALSE(player.Visible("obj_item_dic_4"));
    Until([] { return Tol::inst().isInBattle() && !IsOpen("ExamLoadingPanel"); });
    UntilTurn();
    EXPECT_EQ(Foes().size(), 2u);
    Director().GiveUp();
    Tap("btn_right");
    IsFreeOn("friendPanel");
    GoBack();
    Tap("btn_pvp");
    EXPECT_EQ(player.Text("lbl_score"), "0");
}

// The top fifth of the belt rises and the lowest fifth falls.
TEST_F(ExamRoad, TheMarksOfARankingCountAllWhoWearTheBelt) {
    const std::pair<std::vector<int>, std::string> rankings[] = {
        {{1, 2, 3, 4, 5}, "+   -"},
        {{1, 2, 3, 9, 10}, "++ --"},    // some are left out
        {{1, 2, 2, 2, 2, 2}, "++++++"}, // equal ranks
    };
    AtHome();
    Tap("btn_pvp");
    Tap("btn_ranking");
    for (auto& [ranks, marks] : rankings) {
        GoBack();
        auto& told = Session().m_myGroupRankReq->Res->Ranks;
        told.clear();
        for (int rank : ranks)
            told[int64_t(told.size()) + 1] =
                engine::New<ProtoRank>({.Name = "Robin", .Belt = BeltRank::WhiteBelt + 1, .Rank = rank});
        Open("RankCVCPanel");
        std::string seen;
        for (SceneObject* row : player.FindAll("RankGroupItem"))
            seen += player.Visible({row, "nextUp"}) ? '+' : player.Visible({row, "nextDown"}) ? '-' : ' ';
        EXPECT_EQ(seen, marks);
    }
}

TEST_F(ExamRoad, ScoreOutlivesTheServerAndADayThatTurnsInABattleIsPresented) {
    AtHomeAndStrong();
    Tap("btn_pvp");
    Face("btn_join");
    ASSERT_TRUE(Fight());
    RestartServer();
    RestartClient();
    Tap("btn_pvp");
    EXPECT_EQ(player.Text("lbl_score"), "30");
    EXPECT_EQ(player.Text("lbl_winNum"), "1");
    EXPECT_EQ(player.Text("lbl_examNum"), Word(TriesLeft, 4));

    Face("btn_join");
    NextDay();
    Fight();
    Tap("btn_left");
    SeesBelt("showTips3");
    GoBack();
    Tap("btn_pvp");
    EXPECT_FALSE(IsOpen("ExamResultPanel"));
}

TEST_F(ExamRoad, MidnightBringsNewAttemptsToWhoIsAtTheExam) {
    AtHome(Who::Seasoned, [](auto&, auto& own) { own.state.DictI32[VaryType::ExamTimes] = 0; });
    Tap("btn_pvp");
    Tap("btn_join");
    EXPECT_EQ(Message(), Word(NoTriesLeft));
    Tap("TipsTextPanel/btn_ok");
    NextDay();
    Wait(61); // until the client hears of it
    EXPECT_EQ(player.Text("lbl_examNum"), Word(TriesLeft, 5));
    Tap("btn_join");
    Sees("ExamLoadingPanel");
}

TEST_F(ExamRoad, AServerMayTellTheAttemptsWithTheRecordAlone) {
    AtHome();
    DataCenter::Instance()->User->ExamTimes = 0; // as if the account's own count had never been sent
    Tap("btn_pvp");
    EXPECT_EQ(player.Text("lbl_examNum"), Word(TriesLeft, 5));
    Face("btn_join");
}

TEST_F(ExamRoad, ADuelIsBegunOnALostLineAndWon) {
    AtHomeAndStrong();
    Tap("btn_friend");
    Tap(player.FindAll("friendItem").front());
    TapOnALostLine("btn_testVS", Line::AnswersLost);
    Until([] { return Tol::inst().isInBattle() && !IsOpen("ExamLoadingPanel"); });
    UntilTurn();
    Tap("btn_auto");
    ASSERT_TRUE(Fight());
    Shot("won");
    EXPECT_TRUE(player.Visible("duelObj"));
    Tap("btn_right");
    IsFreeOn("friendPanel");
    EXPECT_EQ(OnServer().state.DictI32[VaryType::ExamTimes], 5);
}

TEST_F(ExamRoad, WhatIsUnknownOfARivalIsLeftOut) {
    enum { Unknown = 7, Pell = 10000003 };
    int64_t other = 0;
    AtHome(Who::Seasoned, [&](server::GameServer& game, server::Player& own) {
        server::Player& its = game.world.PlayerOf("other");
        server::Season(game, its);
        other = its.state.User->Id;
        its.state.User->HeadIcon = Unknown;
        its.state.Heros[Unknown] = engine::New<ProtoHero>({.Id = Unknown, .Level = 1});
        its.state.Heros.at(Odo)->Weapon = Unknown;
        its.state.Heros.at(Pell)->FashionId = Unknown;
        its.state.Teams[ExamTeam] =
            engine::New<ProtoTeam>({.Id = ExamTeam, .Hero1 = Unknown, .Hero2 = Odo, .Hero3 = Pell, .Hero4 = Wren});
        OpInfo answer;
        server::FindOperation(OperationCode::GetExam)(game, its, {.Int64_0 = other}, answer);
        server::FindOperation(OperationCode::FriendRequest)(game, its, {.Int64_0 = own.state.User->Id}, answer);
        server::FindOperation(OperationCode::FriendAgree)(game, own, {.Int64_0 = other}, answer);
    });
    Tap("btn_pvp");
    Tap("btn_ranking");
    GoBack();
    GoBack();
    Session().m_queryRankID = other;
    Tap("btn_pvp");
    EXPECT_FALSE(player.Visible("obj_info_dic_0"));
    for (int slot = 0; slot < 4; ++slot)
        EXPECT_EQ(player.Find(Format("obj_spineParent_dic_{0}", slot))->ChildCount(), slot == 3) << slot;
    GoBack();

    Tap("btn_friend");
    Tap(player.FindAll("friendItem").front());
    Face("btn_testVS");
    EXPECT_FALSE(player.Visible("obj_item_dic_4"));
    Until([] { return Tol::inst().isInBattle() && !IsOpen("ExamLoadingPanel"); });
    ASSERT_TRUE(UntilTurn());
    EXPECT_EQ(Foes().size(), 3u);
}

} // namespace
