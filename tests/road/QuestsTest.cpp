// The check-in, the quest board, the camp, the activities, the letterbox and the friends of a player who is alone.
#include "app/CheckedIn.h"
#include "engine/input/Input.h"
#include "engine/text/RichText.h"
#include "game/config/LanguageType.h"
#include "game/config/rows/ActivityRows.h"
#include "game/config/rows/StoryRows.h"
#include "game/data/DataCache.h"
#include "game/data/UserInfo.h"
#include "game/facade/NotifyConst.h"
#include "game/net/web/ProtocolGame_HttpRequest.h"
#include "game/net/wire/BattleRecords.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/screens/social/ChatPanelMono.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "server/Doings.h"
#include "server/Mail.h"
#include "tests/road/Refusal.h"
#include "tests/road/TownJourney.h"

using namespace Tolvan::W5::Common;
using server::CrystalID, server::GoldId;

namespace {

enum { EveryDay = 80210001, EveryWeek = 80210004, Tonight = 80210003, Collect = 80110021, Collected = 80110022 };
enum { FirstLight = 81700001, EveningRound = 81700005, GoodStart = 81974001, SayHello = 81700010 };
enum { Lamps = 81800002, Errands = 81800004, Race = 81800005, Study = 81974020, Fair = 81974030, Welcome = 81974040 };
constexpr int DailyWins = 54000011, ToTheQuests = 58000071; // the latter a step of the guide

struct QuestsRoad : TownJourney {
    SceneObject* Row(int title) { return player.WithText("TaskNewItem", Word(title)); }
    void Activity(int name) {
        SceneObject* tab = player.WithText("ActiveLeftBtnGroupItem", Word(name));
        ScrollTo("ActiveShowPanel/LeftScrollView", tab);
        Tap(tab);
    }
    // Reports a deed on the server, as if the player had done it. The server tells the client.
    void Did(server::Deed deed, int times) {
        client.server.With([&](server::GameServer& game) {
            OpInfo push;
            server::CountDeeds(game.world, game.world.PlayerOf(token), {{deed, times}}, push);
            game.Push(game.world.PlayerOf(token), push);
        });
        Rest();
    }
    void ANewPlayerIsAtHome() {
        AtHome(Who::New, [](auto&, auto& its) { its.state.User->Level = 2; }); // which opens the board
    }
    void Tomorrow() {
        RestartServer();
        client.server.With(
            [](server::GameServer& game) { game.world.clock.Set(engine::DateTime::Now().AddSeconds(24 * 60 * 60)); });
        RestartClient();
    }
    void BreakTheWeb() {
        ExpectError("NET ERROR Code: MAIL_DESC");
        client.server.WithWeb([](auto& web) { web.mischief = [](auto&, auto& reply) { reply.status = 500; }; });
    }
    void Redeem(const std::string& code) {
        Type("inp_codeinput", code);
        Tap("btn_docode");
    }
    void WinABattle() {
        ReadyFor(KettleMission);
        SetOut("ReadyPanel/btn_startbattle");
        UntilTurn();
        Tap("btn_auto");
        Celebrate();
        Tap("btn_backHome");
        IsFreeOn("HomePanel");
    }
};

TEST_F(QuestsRoad, TheCheckInOpensOnceAnEveningAndCountsThem) {
    CountAsCheckedIn(false);
    ANewPlayerIsAtHome();
    Sees("CheckInPanel");
    Wait(2);
    EXPECT_EQ(player.Text("lbl_totalDays"), Word(80350012, 1));
    EXPECT_NE(Texts("CheckInGrid3/lbl_daylabel").at(0), Texts("CheckInGrid1/lbl_daylabel").at(2)); // two presents
    Back();
    Tap("btn_checkIn");
    EXPECT_NE(player.Text(player.FindAll("CheckInGrid1/lbl_daylabel").front()), Word(80350008, 1)); // stamped already
    Tap("btn_closecheckin");
    Tap("btn_mail");
    GoBack();
    EXPECT_FALSE(IsOpen("CheckInPanel"));
    Tomorrow();
    Sees("CheckInPanel");
    EXPECT_EQ(player.Text("lbl_totalDays"), Word(80350012, 2));
    Tap("btn_closecheckin");
}

TEST_F(QuestsRoad, WhoIsInTheLobbyAtMidnightChecksInByTheButton) {
    CountAsCheckedIn(false);
    ANewPlayerIsAtHome();
    Sees("CheckInPanel");
    Tap("btn_closecheckin");
    client.server.With([](server::GameServer& game) { game.world.clock.Advance(24 * 60 * 60); });
    Wait(61); // until the client hears of it
    Tap("btn_checkIn");
    Wait(2);
    EXPECT_EQ(player.Text("lbl_totalDays"), Word(80350012, 2));
}

TEST_F(QuestsRoad, ARefusedCheckInIsRepeatedByTheButtonAlsoWhileTheTeacherWaits) {
    CountAsCheckedIn(false);
    {
        const Refusal refusal(OperationCode::SignIn);
        ANewPlayerIsAtHome();
        IsTold(ErrorCode::ServerError);
    }
    Tap("btn_closecheckin");
    Session().SetGuideProgressId(ToTheQuests);
    Tap("btn_checkIn");
    Wait(2);
    EXPECT_EQ(player.Text("lbl_totalDays"), Word(80350012, 1));
}

TEST_F(QuestsRoad, TheLetterOfWelcomeIsReadAndPaid) {
    ANewPlayerIsAtHome();
    EXPECT_EQ(player.Text("lbl_mailNum"), "1");
    Tap("btn_mail");
    Until([&] { return player.Text("lbl_maildesc") == Word(Welcome); });
    Tap("btn_getmail");
    EXPECT_EQ(TakeRewards(), (Counts{{CrystalID, 100}}));
    EXPECT_TRUE(player.Visible("MailPanel/spr_empty"));
    Tap(Tab(80240012));
    EXPECT_EQ(player.Text("lbl_mailcount"), "1/200");
    Shot("records");
    GoBack();
    EXPECT_FALSE(player.Visible("point_mail"));
}

TEST_F(QuestsRoad, AVictoryCountsForTheQuestsAndForTheLamps) {
    ANewPlayerIsAtHome();
    Did(server::Deed::WinBattle, 4);
    Did(server::Deed::RaiseHero, 1);
    WinABattle();
    EXPECT_TRUE(player.Visible("point_task"));
    Tap("btn_task");
    EXPECT_TRUE(Row(GoodStart));
    EXPECT_FALSE(Tab(Tonight));
    Tap({Row(FirstLight), "btn_action"});
    TakeRewards();
    EXPECT_FALSE(Row(FirstLight));
    EXPECT_TRUE(Row(81700002)); // it waited for that one
    EXPECT_TRUE(player.Visible({Tab(EveryDay), "point_activity"}));
    Tap(Tab(EveryDay));
    Shot("daily");
    Tap({Row(EveningRound), "btn_action"});
    EXPECT_EQ(TakeRewards().at(GoldId), 1000);
    EXPECT_FALSE(player.Visible({Tab(EveryWeek), "point_activity"}));
    Did(server::Deed::Strengthen, 3); // with the board open, as after "Go there"
    EXPECT_TRUE(player.Visible({Tab(EveryWeek), "point_activity"}));
    GoBack();

    EXPECT_TRUE(player.Visible("HomePanel/point_activity"));
    Tap("btn_activity");
    Activity(Lamps);
    EXPECT_EQ(player.Text("lbl_progress_head"), "5/15");
}

TEST_F(QuestsRoad, AStrangerBecomesAFriend) {
    ANewPlayerIsAtHome();
    Tap("btn_friend");
    EXPECT_EQ(player.Text("lbl_currentNum"), Word(80380050, 1));
    Tap(Tab(MeetTab));
    Shot("meet");
    const std::string stranger = Texts("otherGrid/lbl_name").at(0);
    Tap(player.FindAll("btn_recommend").at(0));
    EXPECT_FALSE(player.WithText("otherGrid/friendItem", stranger));
    Tap(Tab(RequestsTab));
    Shot("requests");
    Tap(Tab(FriendsTab));
    Tap(player.WithText("friendItem", stranger));
    Shot("friends");
    EXPECT_FALSE(player.Visible("btn_union") || player.Visible("btn_detail"));
    GoBack();
    EXPECT_TRUE(player.Visible("point_camp")); // which asks for a friend
}

TEST_F(QuestsRoad, TheCampPaysForItsTasksAndShowsHowFarOneIs) {
    ANewPlayerIsAtHome();
    Did(server::Deed::MakeFriend, 1);
    Tap("btn_camp");
    Tap({player.WithText("campTaskItem", Word(SayHello)), "spr_state_finish"});
    TakeRewards();
    EXPECT_EQ(player.Text("TrainingCampPanel/lbl_progress"), "67%"); // the first four are a team from the start
    Shot("camp");
    Tap("btn_preShow");
    EXPECT_EQ(player.Text("lbl_taskprogress"), "2/3");
    Tap("TaskDetailPanel/btn_ok");
    Tap("TrainingCampPanel/btn_close");
}

TEST_F(QuestsRoad, ActivitiesPayForSigningInAndForVictories) {
    ANewPlayerIsAtHome();
    Did(server::Deed::WinBattle, 5);
    Tap("btn_activity");
    Tap("btn_active_left");
    EXPECT_EQ(TakeRewards(), (Counts{{GoldId, 1000}}));
    EXPECT_TRUE(player.Visible("btn_gray_left"));
    Shot("signed");
    Activity(Lamps);
    Shot("lamps");
    Tap(player.WithText("btn_action", Word(Collect)));
    EXPECT_EQ(TakeRewards(), (Counts{{GoldId, 2000}}));
    for (int name : {Errands, Study, Fair}) Activity(name), Shot(std::to_string(name));
    Did(server::Deed::WinBattle, 25);
    Activity(Lamps);
    EXPECT_EQ(player.Text("lbl_progress_head"), "30/30"); // although the collected step is listed last
}

TEST_F(QuestsRoad, WhoLooksAtAnActivityAtMidnightSignsInForTheNewDay) {
    ANewPlayerIsAtHome();
    Tap("btn_activity");
    for (int day = 0; day < 2; ++day) {
        Tap("btn_active_left");
        EXPECT_FALSE(TakeRewards().empty());
        client.server.With([](server::GameServer& game) { game.world.clock.Advance(24 * 60 * 60); });
        Wait(61); // until the client hears of it
        EXPECT_FALSE(player.Visible("btn_gray_left"));
    }
}

TEST_F(QuestsRoad, TheFlagThatIsBackedPaysAndStaysUp) {
    ANewPlayerIsAtHome();
    Tap("btn_activity");
    Activity(Race);
    Shot(std::to_string(Race));
    Tap("btn_active_left");
    Sees("ChoosCountryPanel");
    Shot("sides");
    player.TapAt({40, 300});
    Tap("spr_nationalflag");
    Tap(player.WithSprite("spr_country", "flag_ferry"));
    Connection(Line::AnswersLost); // the web's answer comes before the game server's news
    Tap("TipsTextPanel/btn_ok");
    Until([&] { return !IsOpen("ChoosCountryPanel"); });
    Tap("btn_active_left");
    Wait(1);
    EXPECT_FALSE(IsOpen("ChoosCountryPanel"));
    Connection(Line::Open);
    Wait(5);
    Tap("btn_active_left");
    EXPECT_EQ(TakeRewards(), (Counts{{GoldId, 2000}}));
    EXPECT_EQ(player.Sprite("spr_nationalflag"), "flag_ferry");
    Shot("backed");
    Tomorrow();
    EXPECT_EQ(player.Sprite("spr_worldFlag"), "flag_ferry");
}

TEST_F(QuestsRoad, TheNextEveningBringsOnlyTheDailyQuestsBack) {
    ANewPlayerIsAtHome();
    Tap("btn_mail");
    Tap("btn_getmail");
    TakeRewards();
    GoBack();
    Did(server::Deed::WinBattle, 3);
    Tap("btn_task");
    Tap({Row(FirstLight), "btn_action"});
    TakeRewards();
    Tap(Tab(EveryDay));
    Tap({Row(EveningRound), "btn_action"});
    TakeRewards();
    GoBack();
    Open("ExchangePanel");
    Redeem("LAMP");
    Until([&] { return player.Text("lbl_mailNum") == "1"; });

    const int gold = Has(GoldId);
    Tomorrow();
    EXPECT_EQ(Has(GoldId), gold);
    EXPECT_EQ(Data().Mails.size(), 1u);
    EXPECT_EQ(Data().Quest.at(DailyWins)->State, QuestState::InProcess);
    EXPECT_EQ(Data().Quest.at(54000001)->State, QuestState::Received);
}

TEST_F(QuestsRoad, ADoubleClickRedeemsACodeOnce) {
    AtHome();
    Open("ExchangePanel");
    Type("inp_codeinput", "LAMP");
    DoubleClick("btn_docode");
    EXPECT_EQ(Message(), "");
    EXPECT_EQ(Data().Mails.size(), 2u);
}

TEST_F(QuestsRoad, ACodeIsSentByTheKeysAlone) {
    AtHome();
    Open("ExchangePanel");
    const auto send = [this](const char* code) {
        engine::Input::Type(code);
        engine::Input::KeyDown(engine::Key::Enter);
        engine::Input::KeyUp(engine::Key::Enter);
        Wait(0);
        Rest();
    };
    send("LAMPS");
    EXPECT_EQ(Message(), Word(ErrorCode::ActivationCodeNone));
    Back();
    engine::Input::KeyDown(engine::Key::Backspace);
    engine::Input::KeyUp(engine::Key::Backspace);
    send("");
    EXPECT_EQ(Message(), "");
    EXPECT_EQ(Data().Mails.size(), 2u);
}

TEST_F(QuestsRoad, WhatIsRefusedSaysWhyAndChangesNothing) {
    AtHome();
    Open("ExchangePanel");
    Redeem("LAMP");
    Redeem("LAMP");
    IsTold(ErrorCode::ActivationCodeUsed);
    Redeem("LIMP");
    IsTold(ErrorCode::ActivationCodeNone);
    EXPECT_EQ(Data().Mails.size(), 2u);
    Tap("btn_hidecode");

    Tap("btn_task");
    EXPECT_FALSE(Row(GoodStart)); // only up to level 10
    const int gold = Has(GoldId);
    OnServer().state.Quests.at(54000001)->State = QuestState::Received;
    Tap({Row(FirstLight), "btn_action"});
    IsTold(ErrorCode::RewardIsReceived);
    EXPECT_EQ(Has(GoldId), gold);
    GoBack();

    Tap("btn_friend");
    Tap("btn_delete");
    IsTold(80004189);
    Find("90 03");
    EXPECT_TRUE(player.Visible("findResult"));
    Shot("found");
    Find(std::to_string(DataCenter::UserId()));
    EXPECT_EQ(player.Text("UIFeedBackPanel"), Word(80380044));
    EXPECT_FALSE(player.Visible("findResult"));
    Find("4711");
    IsTold(ErrorCode::NoPlayer);
    EXPECT_FALSE(player.Visible("findResult"));
    Shot("nobody");
}

TEST_F(QuestsRoad, MailIsPaidOnceWithoutTheWebAndOverABrokenLine) {
    AtHome();
    BreakTheWeb();
    Tap("btn_mail");
    Wait(3);
    EXPECT_EQ(player.Text("lbl_maildesc"), "");
    const int crystals = Has(CrystalID);
    Connection(Line::AnswersLost);
    Tap("btn_getallmail");
    Wait(6);
    Connection(Line::Open);
    TakeRewards();
    EXPECT_EQ(Has(CrystalID), crystals + 100);
    EXPECT_EQ(server::Owned(OnServer(), CrystalID), crystals + 100);
}

TEST_F(QuestsRoad, ACellThatIsUsedAgainGetsTheTextOfItsNewLetter) {
    AtHome(Who::Seasoned, [](server::GameServer& game, server::Player& its) {
        OpInfo unsaid;
        for (int i = 1; i <= 30; ++i) {
            server::SendMail(game.world, its, i <= 15 ? 73000001 : 73000002, {{GoldId, i}}, unsaid);
            its.state.Mails.at(std::to_string(i))->CreateAt = i <= 15 ? "1999" : "2999-01-01 10:00";
        }
    });
    BreakTheWeb();
    Tap("btn_mail");
    ASSERT_TRUE(player.ScrollTo("MailScrollView", [&] {
        SceneObject* cell = player.WithText("MailItem", "1999");
        return cell ? player.Find({cell, "btn_getmail"}) : nullptr;
    }));
    client.server.WithWeb([](auto& web) {
        web.mischief = [](auto&, auto& reply) {
            reply.body = R"({"KList":[73000001,73000002,5],"VList":["old","new"]})";
        };
    });
    ProtocolGame_HttpRequest::POST_GetMailDescAll("[]");
    Until([&] { return !player.Text("lbl_maildesc").empty(); });
    for (SceneObject* cell : player.FindAll("MailItem"))
        EXPECT_EQ(player.Text({cell, "lbl_maildesc"}),
                  player.Text({cell, "lbl_mailtime"}) == "2999-01-01" ? "new" : "old");
    EXPECT_FALSE(Tol::inst().dataCache->mailDescDic.contains(5));
}

TEST_F(QuestsRoad, ARowThatWaitedOverAChangeOfLanguageSpeaksTheNewOne) {
    AtHome();
    Tap("btn_mail");
    Tap("btn_getallmail");
    TakeRewards();
    Tol::inst().SetLanguageType(Tol::inst().language == LanguageType::jp ? LanguageType::kr : LanguageType::jp);
    Tol::GameRestart();
    Sees("LoginGatePanel");
    client.server.With([&](server::GameServer& game) {
        OpInfo unsaid;
        server::SendMail(game.world, game.world.PlayerOf(token), 73000001, {{GoldId, 1}}, unsaid);
    });
    Tap("btn_touchtostart");
    Tap("HomePanel/btn_mail");
    EXPECT_EQ(player.Text("btn_getmail/stl_str_80110021"), Word(Collect));
}

TEST_F(QuestsRoad, MilestonesComeOneAtATimeAndDaysWithoutARowAreHidden) {
    AtHome();
    Tap("btn_checkIn");
    Shot("milestones");
    for (int item : {GoldId, CrystalID}) {
        ASSERT_EQ(player.FindAll("obj_click").size(), 1u);
        Tap("obj_click");
        EXPECT_TRUE(TakeRewards().contains(item));
    }
    EXPECT_FALSE(player.Visible("obj_click"));
    Tap("btn_closecheckin");

    for (auto& [id, row] : *Tol::inst().GetExcelDic<CheckinData>())
        if (row->days > 10) row->days = -row->days, row->grandTotal = "";
    Tap("btn_checkIn");
    EXPECT_EQ(player.FindAll("CheckInItem").size(), 3u + 2u);
}

TEST_F(QuestsRoad, AfterARefusedClaimTheNextOneIsShownOnce) {
    AtHome();
    Did(server::Deed::WinBattle, 5);
    Tap("btn_activity");
    Activity(Race);
    auto& race = *Data().Activities.at(55000005);
    race.Data.at(race.I320)->State = SignInHolidayType::Ready; // the server knows better
    Tap("btn_active_left");
    IsTold(ErrorCode::NotReached);
    Activity(Lamps);
    Tap(player.WithText("btn_action", Word(Collect)));
    EXPECT_EQ(TakeRewards(), (Counts{{GoldId, 2000}}));
    EXPECT_EQ(Texts("lbl_action").at(0), Word(Collected)); // the hub would have put it last
    GoBack();

    for (auto& [id, row] : *Tol::inst().GetExcelDic<ActivitymainData>()) row->bookmark = 0;
    Open("ActiveShowPanel");
    EXPECT_FALSE(player.Visible("ActiveLeftBtnGroupItem"));
    GoBack();
    EXPECT_FALSE(IsOpen("ActiveShowPanel"));
}

TEST_F(QuestsRoad, WhatTheHubClaimsOverTheBoardIsShownOnce) {
    AtHome();
    Open("TaskNewPanel");
    Open("ActiveShowPanel");
    ASSERT_TRUE(IsOpen("TaskNewPanel"));
    Activity(Errands);
    Did(server::Deed::WinBattle, 5);
    const auto claim = player.WithText("ActiveShowPanel/btn_action", Word(Collect));
    ASSERT_TRUE(claim);
    Tap(claim);
    EXPECT_FALSE(TakeRewards().empty());
    Wait(3);
    EXPECT_FALSE(IsOpen("rewardPanel"));
}

TEST_F(QuestsRoad, AnActivityHasItsPosterFromTheFirstFrame) {
    AtHome();
    Tap("btn_activity");
    EXPECT_TRUE(player.Tap(player.WithText("ActiveLeftBtnGroupItem", Word(Errands)))) << player.Why();
    EXPECT_EQ(player.Sprite("spr_activeShow"), "poster_errands");
}

TEST_F(QuestsRoad, TheHubComesBackAfreshWhenAnActivityHasGone) {
    AtHome();
    Tap("btn_activity");
    Data().Activities.erase(55000002);
    Activity(Lamps);
    Rest();
    ASSERT_TRUE(IsOpen("ActiveShowPanel"));
    Activity(Lamps); // the server has it still
    EXPECT_TRUE(player.Visible("spr_taskheadBg"));
    GoBack();
    IsFreeOn("HomePanel");
}

TEST_F(QuestsRoad, TheCampGoesFromStageToStageAndThenCloses) {
    AtHome();
    ExpectError("< TaskData > not contains"); // logged by the lobby
    auto& second = *Tol::inst().GetExcelData<TrainingcampData>(57000002);
    second.taskID1 = "54001021|7", second.taskID2 = 7;
    for (auto deed : {server::Deed::MakeFriend, server::Deed::LineUp, server::Deed::Strengthen}) Did(deed, 3);
    Tap("btn_camp");
    Tap("btn_receive");
    TakeRewards();
    EXPECT_EQ(player.Sprite("spr_propaganda"), "camp_stage_2");
    EXPECT_EQ(player.FindAll("campTaskItem").size(), 1u);
    EXPECT_FALSE(player.Visible("obj_finalBar"));
    Shot("second");
    second.taskID2 = 54001021;
    Tap("spr_state_finish");
    TakeRewards();
    EXPECT_FALSE(IsOpen("TrainingCampPanel"));
    EXPECT_FALSE(player.Visible("btn_camp"));
}

TEST_F(QuestsRoad, TheBoardOrdersItsQuestsAndShowsThemToTheGuide) {
    AtHome(Who::Seasoned, [](auto&, auto& its) { its.state.Quests.clear(); });
    Did(server::Deed::WinBattle, 15);
    Tap("btn_task");
    EXPECT_TRUE(Tab(Tonight));
    EXPECT_EQ(Texts("lbl_taskTitle"), std::vector{Word(81700009)});
    Tap(Tab(EveryWeek));
    EXPECT_EQ(Texts("taskGrid/lbl_progress").at(0), "<color=#01ffae>15/15</color>");
    Tap(player.WithText("btn_action", Word(Collect)));
    TakeRewards();
    EXPECT_EQ(Texts("lbl_taskTitle"), (std::vector{Word(81974003), Word(81700008)}));
    EXPECT_EQ(player.Sprite("spr_nobtn"), "task_07");
    Shot("weekly");

    auto& board = dynamic_cast<GUIScreenBaseMono&>(*GUIScreenManager::GetScreenFromName("TaskNewPanel"));
    GuidenoviceData step;
    Ref<SceneObject> widget;
    step.clickName = "GuideGetUI|54000022";
    EXPECT_TRUE(board.GuideGetUI(step, widget));
    EXPECT_EQ(widget.get(), player.Find("btn_action"));
    step.clickName = "GuideGetUI|1";
    EXPECT_FALSE(board.GuideGetUI(step, widget));
}

TEST_F(QuestsRoad, LinksLeadToWhereAQuestIsDone) {
    AtHome();
    Tap("btn_camp");
    Tap({player.WithText("campTaskItem", Word(SayHello)), "spr_taskBg"});
    Tap("TaskDetailPanel/btn_ok");
    Sees("friendPanel");
    EXPECT_FALSE(IsOpen("TrainingCampPanel") || IsOpen("TaskDetailPanel"));
    GoBack();

    Tap("btn_activity");
    Activity(Fair);
    Tap("btn_active_left");
    Sees("ShopNewPanel");
    EXPECT_TRUE(player.Visible({Tab(81600003), "activityTips"}));
    GoBack();
    Sees("ActiveShowPanel");
    GoBack();

    Tap("btn_task");
    Tap(Tab(EveryDay));
    Tap({Row(EveningRound), "btn_action"});
    Sees("BattleChapterPanel");
    EXPECT_FALSE(IsOpen("TaskNewPanel"));
}

TEST_F(QuestsRoad, FriendsShowWhenTheyWereHereAndTheirNamesAsTyped) {
    AtHome();
    Data().friendDic.clear();
    for (int64_t id = 0; double hours : {8 * 24.1, 0.01, 7 * 24.1, 2.5}) {
        auto card = engine::New<ProtoFriend>({.Id = ++id, .Name = "<size=90>Al", .State = FriendState::Friend});
        card->LoginAt = Data().LocalServerTime.AddSeconds(-hours * 3600).ticks;
        Data().friendDic[id] = card;
    }
    Tap("btn_friend");
    EXPECT_EQ(Texts("lbl_loginTime"),
              (std::vector{Word(80380006, 1), Word(80380007, 2), Word(80380008, 7), Word(80380062)}));
    EXPECT_EQ(player.Text("friendItem/lbl_name"), engine::WithoutMarkup("<size=90>Al"));
}

TEST_F(QuestsRoad, NewsInAnOpenListOfFriendsMovesNeitherAPressNorThePlace) {
    using engine::Input;
    AtHome();
    Data().friendDic.clear();
    const auto name = [](int64_t id) { return Format("Al {0}", id); };
    const auto isTold = [&](int64_t id, FriendState state, int64_t seen) {
        const auto news = engine::New<OpInfo>();
        news->Friends[id] = engine::New<ProtoFriend>({.Id = id, .Name = name(id), .LoginAt = seen, .State = state});
        Data().ProccessRequestRes(news);
    };
    for (int64_t id = 11; id < 40; ++id) isTold(id, id < 36 ? FriendState::Friend : FriendState::Confirm, id);
    const auto row = [&](int64_t id) { return player.WithText("friendItem", name(id)); };
    const auto isChosen = [&](int64_t id) { return player.Visible({row(id), "spr_choose"}); };
    const auto pressWhile = [&](const Widget& widget, const std::function<void()>& happens) {
        Input::Press(player.Place(widget));
        Wait(0.1f);
        happens();
        Wait(0.1f);
        Input::Release();
        Rest();
    };
    Tap("btn_friend");
    pressWhile(row(34), [&] { isTold(12, FriendState::Friend, 99); }); // who is the first now, and moves the others on
    for (int64_t id : {12, 35, 34}) EXPECT_FALSE(isChosen(id)) << id;
    pressWhile(row(34), [&] { isTold(11, FriendState::Friend, 1); });
    EXPECT_TRUE(isChosen(34));
    isTold(13, FriendState::Friend, 100);
    EXPECT_TRUE(isChosen(34));

    const auto place = [&] { return player.Find("mainGrid")->Rect()->AnchoredPosition().y; };
    const Vector2 from = player.Place(row(34));
    Input::Press(from);
    for (int step = 1; step <= 10; ++step) {
        if (step == 5) isTold(14, FriendState::Friend, 101);
        Input::Move(from + Vector2(0, float(step) * 15));
        Wait(0.02f);
    }
    EXPECT_GT(place(), 100);
    Input::Release();

    Tap(Tab(RequestsTab));
    pressWhile({row(38), "btn_refuse"}, [&] { isTold(40, FriendState::Confirm, 102); });
    EXPECT_EQ(Message(), ""); // nobody was refused: the server doesn't know them
    pressWhile({row(38), "btn_refuse"}, [&] { isTold(15, FriendState::Friend, 103); });
    EXPECT_NE(Message(), "");
}

TEST_F(QuestsRoad, TheChatLaysOutWhatItIsGiven) {
    AtHome();
    GUIScreenManager::_ShowScreen(&engine::ClassOf<ChatPanelMono>(), "ChatPanel");
    Sees("ChatPanel");
    Tap("btn_send");
    IsTold(80431015);
    auto& chat = dynamic_cast<ChatPanelMono&>(*GUIScreenManager::GetScreenFromName("ChatPanel"));
    for (int type : {1, 2, 3})
        chat.m_listMsg.push_back(
            engine::New<ProtoMsg>({.Type = type, .I320 = 80968050, .I321 = 55000002, .S0 = "<b>Al"}));
    chat.m_currentTag = ChatPanelMono::NoticesTab;
    Tol::inst().Notify(NotifyConst::SYS_NOTICE, {chat.m_listMsg[0]});
    Rest();
    for (const char* look : {"lbl_sysNotice", "playerChat", "spr_sysChat"}) EXPECT_EQ(player.FindAll(look).size(), 1u);
    EXPECT_NE(player.Text("lbl_sysNotice").find(engine::WithoutMarkup("<b>Al")), std::string::npos);
    Shot("lines");
}

} // namespace
