// The lobby, the bar above it and the player's own popups.
#include "tests/road/Lobby.h"
#include "tests/road/Refusal.h"

#include "engine/input/Input.h"
#include "engine/io/Preferences.h"
#include "engine/ui/widgets/Toggle.h"
#include "game/config/Settings.h"
#include "game/config/rows/ActivityRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/data/DataCache.h"
#include "game/facade/NotifyConst.h"
#include "game/net/CSBehaviour.h"
#include "game/net/NetworkCenter.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/SocialRecords.h"
#include "game/screens/home/HomePanelMono.h"
#include "game/ui/kit/MenuPanelMono.h"
#include "game/ui/widgets/MorloScrollSnap.h"

using namespace Tolvan::W5::Common;
using engine::Preferences;

namespace {

constexpr int Wren = 10000001, NamePlate = 43000010, WelcomeWeek = 55000001, LampLighters = 55000002,
              KiteRace = 55000005;

constexpr std::pair<const char*, const char*> Entries[] = {
    {"btn_mail", "MailPanel"},           {"btn_friend", "friendPanel"},
    {"btn_activity", "ActiveShowPanel"}, {"spr_activityBanner", "ActiveShowPanel"},
    {"btn_task", "TaskNewPanel"},        {"btn_develop", "EquipDevPanel"},
    {"btn_markdev", "StiMarkDevPanel"},  {"btn_supply", "BoxShopPanel"},
    {"btn_shop", "ShopNewPanel"},        {"btn_fight", "BattleChapterPanel"},
    {"btn_setting", "SysSettingPanel"}};

struct HomeRoad : Lobby {
    HomePanelMono& Home() { return Opened<HomePanelMono>(); }
    MenuPanelMono& Menu() { return Opened<MenuPanelMono>(); }
    void Rename(const std::string& name) {
        Type("inp_nameinput", name);
        Tap("btn_confirmnewname");
    }
    void Swipe(float pixels) {
        player.DragBy("btn_moveTouch", {pixels, 0});
        Rest();
    }
    void ThereAndBack(const Widget& entry, const char* page) {
        SCOPED_TRACE(page);
        Tap(entry);
        Sees(page);
        EXPECT_FALSE(IsOpen("HomePanel"));
        Tap("MenuPanel/btn_back");
        Sees("HomePanel");
        EXPECT_FALSE(IsOpen(page));
        EXPECT_TRUE(player.Visible("btn_user"));
        EXPECT_EQ(player.Text("lbl_menu_3"), std::to_string(Has(Tol::CrystalID)));
    }
    void Notice(const std::string& text) {
        Tol::inst().Notify(NotifyConst::SYS_NOTICE, {engine::New<ProtoMsg>({.Type = 4, .S0 = text})});
    }
};

TEST_F(HomeRoad, ThePlayerChangesHeroNameAndPortrait) {
    AtHome(Who::Seasoned, [](auto& game, auto& its) {
        Own(its, NamePlate, 1);
        game.world.PlayerOf("another").state.User->Name = "Taken";
    });
    EXPECT_TRUE(player.Visible("SpineShowParent/wren_1_at_home"));
    Tap("btn_moveTouch");
    Tap("btn_left");
    EXPECT_TRUE(player.Visible("SpineShowParent/odo_1_at_home"));

    const int crystals = Has(Tol::CrystalID);
    Tap("btn_user");
    Tap("btn_rename");
    EXPECT_TRUE(player.Visible("lbl_freetip"));
    for (auto [name, word] : {std::pair("  ", 80250022), {"Marlow", 80250022}, {"Taken", ErrorCode::NickNameExists}}) {
        Rename(name);
        EXPECT_EQ(Message(), Word(word)) << name;
        Tap("TipsTextPanel/btn_ok");
        EXPECT_TRUE(engine::Input::Focus()) << "the next name can be typed at once";
        EXPECT_EQ(player.Text("lbl_nickname"), "Marlow");
        EXPECT_EQ(Has(NamePlate), 1);
    }
    Rename(" Mar ten ");
    EXPECT_EQ(Message(), Word(80250087));
    Tap("TipsTextPanel/btn_ok");
    EXPECT_EQ(player.Text("lbl_nickname"), "Marten");
    EXPECT_EQ(Has(NamePlate), 0);
    EXPECT_EQ(Has(Tol::CrystalID), crystals);

    Tap("btn_rename");
    EXPECT_EQ(player.Text("lbl_namecost"), "<color=#ffffff>100</color>");
    Shot("rename");
    Rename("Jessamy");
    Tap("TipsTextPanel/btn_ok");
    EXPECT_EQ(player.Text("lbl_nickname"), "Jessamy");
    EXPECT_EQ(player.Text("lbl_menu_3"), std::to_string(crystals - 100));

    Tap("btn_changetx");
    Tap(player.WithSprite("btn_choose", "head_teo"));
    EXPECT_TRUE(player.Text("lbl_txTips").starts_with("<color=#bcbcbc>"));
    Tap("btn_txOK");
    Until([&] { return player.Text("lbl_fbtex") == Word(80270009); }, 2);
    Wait(1);
    EXPECT_TRUE(player.Visible("lbl_fbtex")); // there is time to read it
    Shot("UIFeedBackPanel");
    Tap(player.WithSprite("btn_choose", "head_pell"));
    Tap("btn_txOK");
    EXPECT_EQ(player.Sprite("spr_userHead"), "head_pell");
    Shot("portraits");
    Tap("UserInfoPanel/btn_close");
    EXPECT_EQ(player.Sprite("spr_tx"), "head_pell");
    Tap("UserInfoPanel/btn_close");
    EXPECT_FALSE(IsOpen("UserInfoPanel"));

    RestartClient();
    EXPECT_TRUE(player.Visible("SpineShowParent/odo_1_at_home"));
    EXPECT_EQ(player.Text("lbl_nickname"), "Jessamy");
    EXPECT_EQ(player.Sprite("spr_userHead"), "head_pell");
}

TEST_F(HomeRoad, ANameIsAsLongAsItsPlacesAndAnOlderLongerOneIsCut) {
    AtHome(Who::Seasoned,
           [](auto&, auto& its) { its.state.User->Name = "Marigold-of-the-Seventeen-Lanterns-by-the-Harbour"; });
    Shot("older");
    Tap("btn_user");
    Tap("btn_rename");
    Type("inp_nameinput", "灯台灯台灯台灯台灯台灯台灯台");
    Until([&] { return player.Text("lbl_fbtex") == Word(ErrorCode::NicknameLength); }, 2);
    Shot("too long");
    Tap("btn_confirmnewname");
    Tap("TipsTextPanel/btn_ok");
    Shot("longest");
    EXPECT_EQ(player.Text("lbl_nickname"), "灯台灯台灯台灯台灯台灯台");
    EXPECT_EQ(OnServer().state.User->Name, "灯台灯台灯台灯台灯台灯台");
}

TEST_F(HomeRoad, AnAnswerBringsThePortraitThatWasAskedFor) {
    AtHome();
    Tap("btn_user");
    Tap("btn_changetx");
    Tap(player.WithSprite("btn_choose", "head_pell"));
    player.Find("btn_txOK")->Send("GuideClick");
    player.WithSprite("btn_choose", "head_odo")->Send("GuideClick"); // before the answer is there
    Rest();
    EXPECT_EQ(player.Sprite("spr_userHead"), "head_pell");
    const auto used = player.FindAll("obj_useed");
    ASSERT_EQ(used.size(), 1u);
    EXPECT_EQ(player.Sprite({used[0]->Parent(), "spr_head"}), "head_pell");
}

TEST_F(HomeRoad, HeroesComeRoundWhateverFailsToLoad) {
    AtHome(Who::New, [](auto&, auto& its) { its.state.Heros[Wren]->FashionId = 49000101; });
    EXPECT_TRUE(player.Visible("SpineShowParent/wren_2_at_home"));
    EXPECT_FALSE(player.Visible("spr_girl_show"));
    Shot("model");
    Swipe(80);
    EXPECT_EQ(Home().actorIndex, 0);
    RowOf<FashionData>(49000004).spineID = 0; // an outfit without a figure shows a picture
    Swipe(150);
    EXPECT_EQ(player.Sprite("spr_girl_show"), "pose_tamsin");
    EXPECT_FALSE(player.Visible("SpineShowParent"));

    ExpectError("not_there");
    RowOf<EffData>(RowOf<FashionData>(49000101).spineID).effModel = "not_there";
    RowOf<FashionData>(49000002).spineID = 0;
    RowOf<FashionData>(49000002).skillShow = "not_there_either";
    for (int i = 0; i < 3; ++i) Swipe(-150);
    EXPECT_TRUE(player.Visible("SpineShowParent/pell_1_at_home"));

    Tap("btn_moveTouch");
    Wait(4);
    Tap("btn_left");
    Wait(4);
    EXPECT_TRUE(player.Visible("btn_left"));
    Wait(1);
    EXPECT_FALSE(player.Visible("btn_left"));
}

// The client asks for a sign of life once nothing was heard for a minute. Only when that is late does the player wait.
TEST_F(HomeRoad, APressCountsWhileTheHeartbeatIsOnItsWay) {
    AtHome();
    Connection(Line::AnswersLost);
    const auto& waiting = CSBehaviour::Instance()->m_NetworkCenter->Queue;
    Until([&] { return !waiting.empty(); }, 70);
    Wait(0.1f);
    EXPECT_TRUE(player.Tap("HomePanel/btn_wareHouse")) << player.Why();
    Sees("WarehousePanel");
    EXPECT_FALSE(waiting.empty());
    Until([&] { return !player.Reachable("btn_back"); }, 10);
}

TEST_F(HomeRoad, WorksWithoutAHero) {
    AtHome(Who::New, [](auto&, auto& its) { its.state.Heros.clear(); });
    Swipe(150);
    EXPECT_FALSE(player.Visible("spr_girl_show"));
    Tap("btn_task"); // still locked
    EXPECT_EQ(Message(), Word(80968045, 2));

    Tap("TipsTextPanel/btn_ok");
    Tol::inst().dataCache->functionSwitcher[settings::QuestsSwitch] = -1; // and now for everybody
    Tol::inst().Refresh_SysBtnConfig();
    Tap("btn_task");
    EXPECT_EQ(Message(), Word(80150000));
}

TEST_F(HomeRoad, EventsTurnTheirBannersAndCountDown) {
    AtHome();
    auto& snap = *Home().BannerSnap;
    ASSERT_EQ(snap.ElementCount(), 5);
    EXPECT_TRUE(player.Visible("btn_fight_actTips"));
    const auto dots = player.FindAll("BannerToggle/on");
    ASSERT_EQ(dots.size(), 1u);
    Until([&] { return snap.CurrentElementIndex() == 1; }, 9);
    SceneObject& row = *player.Find("BannerToggle");
    Tap(row.GetAllInChildren<engine::Toggle>().back()->Owner());
    EXPECT_EQ(snap.CurrentElementIndex(), 4);
    Until([&] { return snap.CurrentElementIndex() == 0; }, 9);
    Wait(1);
    EXPECT_TRUE(row.GetInChildren<engine::Toggle>()->on);

    auto& lamps = *Data().Activities[LampLighters];
    for (auto [minutes, word, number] :
         {std::tuple(49 * 60, 80003198, 2), {24 * 60, 80003199, 24}, {90, 80003199, 1}, {59, 80003200, 59}}) {
        lamps.CloseTime = Data().LocalServerTime.AddSeconds(minutes * 60);
        Home().RefreshUIBanner();
        EXPECT_EQ(player.Text("lbl_activityTime"), Word(word, number));
    }

    Data().Activities[WelcomeWeek]->Data.clear(); // its first day is waiting
    Home().RefreshUIBanner();
    EXPECT_FALSE(player.Visible("HomePanel/point_activity"));
    lamps.Data[1] = engine::New<ProtoActivitySub>({.Id = 1, .State = 2});
    Tol::inst().dataCache->IntDic[KiteRace] = 3;
    RowOf<ActivitymainData>(KiteRace).presentation = "btn_nowhere";
    Tol::inst().Notify(NotifyConst::TIPS_ACTIVITY_HOME);
    Rest();
    EXPECT_TRUE(player.Visible("HomePanel/point_activity"));
    EXPECT_EQ(player.Sprite("spr_worldFlag"), "flag_ferry");
    Shot("events");

    Data().Activities.clear();
    Home().RefreshUIBanner();
    EXPECT_FALSE(snap.Enabled());
    EXPECT_FALSE(player.Visible("lbl_bannerDesc"));
    EXPECT_FALSE(player.Visible("btn_activity"));
}

TEST_F(HomeRoad, EventsThatHaveClosedAreAskedForAnew) {
    AtHome();
    Tap("btn_wareHouse");
    Data().Activities[LampLighters]->CloseTime = Data().LocalServerTime.AddSeconds(-1);
    Tap("btn_home");
    EXPECT_EQ(Home().BannerSnap->ElementCount(), 5);

    Tap("btn_wareHouse");
    Data().Activities.clear(); // as after a login without any
    Tap("btn_home");
    EXPECT_TRUE(player.Visible("btn_activity"));
}

TEST_F(HomeRoad, WhoIsRefusedTheEventsReadsSoOnce) {
    const Refusal refusal(OperationCode::GetActivities);
    AtHome();
    for (const int word : {int(ErrorCode::ServerError), 0}) {
        Tap("btn_wareHouse");
        Data().Activities.clear(); // as after a login without any
        Tap("btn_home");
        EXPECT_EQ(Message(), word ? Word(word) : "");
        if (word) Tap("TipsTextPanel/btn_ok");
    }
}

TEST_F(HomeRoad, WhoIsRefusedNewEventsSeesThoseThatAreOpenUntilTheServerTellsThem) {
    AtHome();
    Data().Activities[LampLighters]->CloseTime = Data().LocalServerTime.AddSeconds(-1);
    {
        const Refusal refusal(OperationCode::GetActivities);
        for (const int word : {int(ErrorCode::ServerError), 0}) {
            Tap("btn_wareHouse");
            Tap("btn_home");
            EXPECT_EQ(Message(), word ? Word(word) : "");
            if (word) Tap("TipsTextPanel/btn_ok");
            EXPECT_EQ(Home().BannerSnap->ElementCount(), 4);
        }
        Tap("btn_activity"); // whoever presses the button is told again
        EXPECT_EQ(Message(), Word(ErrorCode::ServerError));
        Tap("TipsTextPanel/btn_ok");
    }
    Tap("btn_wareHouse");
    Tap("btn_home");
    EXPECT_EQ(Home().BannerSnap->ElementCount(), 5);
}

TEST_F(HomeRoad, TheWayOnIsThatOfTheStoryUntilItsEnd) {
    static constexpr int LastOfAll = 21000250;
    AtHome(Who::Seasoned, [](auto&, auto& its) { its.state.DictI32[LastOfAll] = 0; });
    EXPECT_EQ(player.Text("lbl_fightProgress"), Word(80420109, "3-5"));
    Tap("btn_wareHouse");
    Data().sectionSnapshot[LastOfAll] = 1;
    Tap("btn_home");
    EXPECT_EQ(player.Text("lbl_fightProgress"), Word(80985001, "3-5"));
}

TEST_F(HomeRoad, IsOutOfSightBelowAPageButNotBelowAPopup) {
    AtHome();
    Tap("btn_user");
    EXPECT_TRUE(player.Visible("btn_mail"));
    Tap("UserInfoPanel/btn_close");

    RowOf<ActivitymainData>(LampLighters).activityJump = "WarehousePanel|0";
    Home().RefreshUIBanner();
    Rest(); // it asks the web for the flag
    Tap("spr_activityBanner");
    Sees("WarehousePanel");
    EXPECT_FALSE(player.Visible("btn_mail"));
    EXPECT_FALSE(player.Visible("SpineShowParent"));
    Wait(20);

    Tap("btn_back");
    EXPECT_TRUE(player.Visible("btn_mail"));
    EXPECT_TRUE(player.Visible("SpineShowParent"));
    EXPECT_TRUE(player.Visible("btn_user"));
    Until([&] { return Home().BannerSnap->CurrentElementIndex() == 1; }, 9);
}

TEST_F(HomeRoad, EntriesAndBannersLeadToTheirPagesAndBack) {
    AtHome();
    for (auto [entry, page] : Entries) ThereAndBack(entry, page);
    ThereAndBack(player.Find("BannerGrid")->Child(0), "ActiveShowPanel");
}

// That server's tables have rows that ours lack.
TEST_F(HomeRoad, ANewerServersPlayerFindsAllPagesInOrder) {
    enum { New = 7 };
    ExpectError("DOES NOT contains id: 7");
    ExpectError("do not contains id:7");
    AtHome(Who::Seasoned, [](server::GameServer& game, server::Player& its) {
        const engine::DateTime now = game.world.clock.Now();
        OpInfo& state = its.state;
        state.Heros[New] = engine::New<ProtoHero>({.Id = New, .Level = 1, .Weapon = New});
        state.Heros.at(Wren)->Hole6StigmataId = New;
        state.Heros.at(Wren)->FashionId = New;
        state.Items[New] = engine::New<ProtoItem>({.Id = New, .Count = 3});
        state.Weapons[New] = engine::New<ProtoWeapon>({.Id = New, .Level = 1});
        state.Equiments["new"] = engine::New<ProtoEquipment>({.Id = "new", .EquipmentId = New, .HeroId = Wren});
        state.Fashions[New] = engine::New<ProtoFashion>({.Id = New});
        state.Chapters[New] = engine::New<ProtoChapter>({.Id = New});
        state.Sections[New] = engine::New<ProtoSection>({.Id = New});
        state.Teams[New] = engine::New<ProtoTeam>({.Id = New, .Hero1 = New});
        state.Charges[New] = engine::New<ProtoCharge>({.Id = New, .Times = 1});
        state.Mails["new"] = engine::New<ProtoMail>(
            {.Id = "new", .TemplateId = New, .ItemId = New, .Count = 1, .CreateAt = now.AddSeconds(-60).Text()});
        state.Friends[New] = engine::New<ProtoFriend>(
            {.Id = New, .Name = "Ann", .State = FriendState::Friend, .HeadIcon = New, .HeroID = New});
        state.Activities[New] =
            engine::New<ProtoActivity>({.Id = New, .OpenTime = now, .CloseTime = now.AddSeconds(999)});
        state.DictI32[New] = state.DictI32[-99] = 1;
    });
    client.server.With([this](server::GameServer& game) {
        OpInfo news;
        news.Msgs = {engine::New<ProtoMsg>({.Type = 1, .I320 = New, .S0 = "Ann"}),
                     engine::New<ProtoMsg>({.Type = New})};
        game.Push(game.world.PlayerOf(token), news);
    });
    for (auto [entry, page] : Entries) ThereAndBack(entry, page);
    Tap("btn_mail");
    EXPECT_FALSE(player.Visible({player.FindAll("MailItem").back(), "spr_icon"}));
}

TEST_F(HomeRoad, RedDotsFollowThePlayer) {
    AtHome(Who::New);
    EXPECT_EQ(player.Text("lbl_wareHouseBoxNum"), "7");
    for (int waiting : {3, 0}) {
        Data().VaryDic[-27] = waiting;
        Tol::inst().Notify(NotifyConst::REFRESH_POINT_MAIL);
        EXPECT_EQ(player.Text("lbl_mailNum"), waiting ? "3" : "");
    }
    auto quest = [](int id, QuestState state) {
        Data().Quest[id] = engine::New<ProtoQuest>({.Id = id});
        Data().Quest[id]->State = state;
        Tol::inst().Notify(NotifyConst::UI_REFRESH_CAMP);
    };
    quest(54001012, QuestState::InProcess);
    EXPECT_FALSE(player.Visible("point_camp"));
    quest(54001012, QuestState::Finished);
    EXPECT_TRUE(player.Visible("point_camp"));
    quest(54001019, QuestState::Received);
    Rest();
    EXPECT_EQ(player.Sprite("spr_camp"), "icon_camp_2");
    EXPECT_FALSE(player.Visible("point_camp"));
    quest(54001029, QuestState::Received);
    EXPECT_FALSE(player.Visible("btn_camp"));

    for (int days : {0, -1}) {
        Preferences::SetText(Format("days_checkin{0}", Data().User->Id),
                             Data().LocalServerTime.AddSeconds(days * 86400).Text());
        Home().AutoOpenCheckIn();
        EXPECT_EQ(Tol::inst().dataCache->dailyCheckin, days == 0);
    }
}

// ---- the bar

TEST_F(HomeRoad, TheBarShowsTheCurrenciesThatThereAre) {
    AtHome();
    Data().User->Level = 9999; // beyond the table
    Menu().SetMenuShow("43000003|12345");
    EXPECT_EQ(player.Text("lbl_menu_1"), Format("{0}/{1}", Has(Tol::EnergyId), Menu().ledict.rows.back()->maxSpirit));
    EXPECT_FALSE(player.Visible("btn_menuBg_2"));
    EXPECT_FALSE(player.Visible("btn_menuBg_3"));

    // The lock of the crystals doesn't stay with their slot when something else takes it.
    Tol::inst().dataCache->functionSwitcher[settings::RechargeSwitch] = -1;
    Menu().SetDefaultCoinShow();
    Tap("btn_menuBg_3");
    Tap("TipsTextPanel/btn_ok");
    Menu().SetMenuShow(Tol::GoldId, Tol::GoldId, 0);
    Tol::inst().Refresh_SysBtnConfig();
    EXPECT_FALSE(player.Visible("btn_menuBg_3"));

    Data().User->Level = 1;
    RowOf<ExpData>(15000001).userExp = 0;
    Tol::inst().Notify(NotifyConst::UPDATE_USER_EXP);
    EXPECT_EQ(player.Fill("MenuPanel/spr_expbar"), 0);
}

TEST_F(HomeRoad, HelpIsMarkedUntilItHasBeenOpened) {
    AtHome();
    auto title = [&](int help) { BaseMono::SetTitleQuit(80130009, {}, &Home(), help, false); };
    title(-1);
    EXPECT_FALSE(player.Visible("btn_help"));
    EXPECT_FALSE(player.Visible("btn_home"));
    title(59000001);
    EXPECT_TRUE(player.Visible("spr_help_tween"));
    Rest();
    Shot("help");
    BaseMono::IsCheckHelp(59000001, true);
    title(59000001);
    EXPECT_FALSE(player.Visible("spr_help_tween"));

    Tol::inst().Notify(NotifyConst::CLOSE_TITIE, {&Menu()});
    EXPECT_TRUE(Menu().MenuBackActive());
    Tol::inst().Notify(NotifyConst::UI_ACTIVEMANUAL, {false});
    EXPECT_FALSE(Menu().MenuBackActive());
}

TEST_F(HomeRoad, NoticesRunOneBehindTheOther) {
    AtHome();
    Until([&] { return player.Visible("lbl_notice_1"); }, 10); // the server's greeting
    EXPECT_NE(player.Text("lbl_notice_1").find("Marlow"), std::string::npos);
    Notice("second");
    Notice("third");
    Until([&] { return player.Visible("lbl_notice_2"); }, 10);
    Shot("MenuPanel");
    const SceneObject& first = *player.Find("lbl_notice_1");
    EXPECT_GT(first.Rect()->Size().x, 200);
    EXPECT_LE(first.GetTransform().LocalPosition().x + first.Rect()->Size().x, 180);
    Shot("notices");
    Until([&] { return !first.Active() || Menu().m_msgList.empty(); });
    EXPECT_FALSE(first.Active()); // no more than two at once
    Until([&] { return player.Text("lbl_notice_1") == "third"; }, 2);
    Until([&] { return !player.Visible("spr_notice"); }, 10);
}

// ---- a new level

TEST_F(HomeRoad, ANewLevelIsCelebratedOnce) {
    AtHome(Who::New);
    bool& levelisup = Tol::inst().dataCache->levelisup;
    Data().User->Level = 2;
    levelisup = true;
    GUIScreenManager::ShowScreen("UserLevelUpPanel");
    Until([] { return IsOpen("UserLevelUpPanel"); });
    player.TapAt({600, 300});
    EXPECT_EQ(player.Text("lbl_newlevel"), "1");
    Rest();
    EXPECT_EQ(player.Text("lbl_newlevel"), "2");
    EXPECT_EQ(player.Text("lbl_energylimitb4"), "102");
    EXPECT_EQ(player.Text("lbl_energylimitaf"), "104");
    EXPECT_EQ(player.Text("lbl_nowenergyb4"), std::to_string(Has(Tol::EnergyId) - 20));
    EXPECT_EQ(player.Text("lbl_openxt"), Word(80330001, Word(81220001)));
    EXPECT_EQ(player.Text("lbl_nextopen"), Word(80330000, 5, Word(81220003)));
    Tap("UserLevelUpPanel");
    EXPECT_FALSE(levelisup);

    Data().User->Level = 9999; // beyond the table
    levelisup = true;
    Open("UserLevelUpPanel");
    EXPECT_FALSE(player.Visible("lbl_nextopen"));
    Back();
    EXPECT_FALSE(IsOpen("UserLevelUpPanel"));
    EXPECT_FALSE(levelisup);
}

} // namespace
