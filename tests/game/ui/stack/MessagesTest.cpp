// What the player is told: the message box, the wait panel, short texts, and the back key.
#include "tests/game/ui/GameScreens.h"

#include "engine/object/Layers.h"
#include "engine/object/Scene.h"
#include "engine/picture/Camera.h"
#include "game/config/rows/MissionRows.h"
#include "game/data/DataCache.h"
#include "game/net/Request.h"
#include "game/net/web/HttpRequestManager.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/platform/stores/StoreManager.h"
#include "game/screens/home/GlobalUIManager.h"
#include "game/screens/rewards/RewardManager.h"
#include "game/ui/kit/TipsTextPanelMono.h"
#include "game/ui/kit/WaitPanelMono.h"

namespace {

struct Messages : GameScreens {
    Messages() {
        Rows<WordData>(R"([
        {"id": 1, "cn": "{0} and {1}"}, {"id": 2, "cn": "two"}, {"id": 80140038, "cn": "Title"},
        {"id": 80110031, "cn": "OK"}, {"id": 80170004, "cn": "Cancel"}, {"id": 80300004, "cn": "Leave?"},
        {"id": 80150066, "cn": "level {0}"}, {"id": 80150067, "cn": "{0} at {1}"}, {"id": 80150069, "cn": "all of {0}"},
        {"id": 80150071, "cn": "mission {0}"}, {"id": 80103059, "cn": "not now"}, {"id": 80320036, "cn": "failed: {0}"},
        {"id": 80150077, "cn": "no payment"}])");
    }
    std::string Box() const { // title, content and buttons as the player sees them
        if (!player.Visible("TipsTextPanel/panel")) return "";
        std::string text;
        for (const char* label : {"lbl_title", "lbl_content", "lbl_ok", "lbl_cancel"})
            if (player.Visible(label)) text += player.Text(label) + "|";
        return text;
    }
    float OkPlace() const { return player.Find("btn_ok")->GetTransform().LocalPosition().x; }
};

TEST_F(Messages, TheBoxShowsOneMessageAndRunsItsAction) {
    EXPECT_EQ(Box(), "");
    std::string done;
    tol.TipsText(1, 0, [&] { done += "first "; }, -1, 0, {7, "abc"});
    EXPECT_EQ(Box(), "Title|7 and abc|OK|");
    EXPECT_EQ(OkPlace(), 0);
    EXPECT_EQ(Layer("TipsTextPanel"), "Second");

    tol.TipsText(2, 0, [&] { done += "second ", tol.TipsText(2); }, 0); // replaces the first
    EXPECT_EQ(Box(), "Title|two|OK|Cancel|");
    EXPECT_EQ(OkPlace(), 120);
    EXPECT_EQ(Layer("TipsTextPanel"), "Notification");
    player.Tap("btn_ok");
    EXPECT_EQ(done, "second ");
    EXPECT_EQ(Box(), "Title|two|OK|"); // the action's own message
    player.Tap("btn_ok");
    EXPECT_EQ(Box(), "");

    tol.TipsText(2, 0, [&] { done += "third "; }, -2);
    player.Tap("btn_cancel");
    EXPECT_EQ(done, "second ");
    tol.TipsText(80310020);
    EXPECT_EQ(Layer("TipsTextPanel"), "Overlay");

    tol.TipsTextWithCustomText("any\\ntext", "Go", {}, "Stay", "");
    tol.Notify(NotifyConst::HIDE_ALL_OTHER);
    EXPECT_EQ(Layer("TipsTextPanel"), "Overlay"); // until its button is pressed
    player.Tap("btn_ok");
    EXPECT_EQ(Box(), "Title|any\ntext|Go|Stay|");
    tol.Notify(NotifyConst::HIDE_ALL_OTHER, {Value::List{"HomePanel"}});
    EXPECT_NE(Box(), "");
    tol.Notify(NotifyConst::HIDE_ALL_OTHER);
    EXPECT_EQ(Box(), "");
}

TEST_F(Messages, WhatIsSaidUnderAMessageThatInsistsComesAfterIt) {
    const auto insist = [&](const char* text) {
        tol.TipsTextWithCustomText(text);
        TipsTextPanelMono::Insist();
    };
    tol.TipsText(80310020, 0, [&] { insist("The action's own"); }); // the connection is lost
    tol.TipsText(2);
    insist("Back to the login");
    tol.TipsText(1, 0, {}, -1, 0, {7, "abc"});
    tol.TipsText(2);
    player.Tap("btn_ok");
    for (const char* text : {"The action's own", "Back to the login", "two"}) {
        EXPECT_EQ(Box(), Format("Title|{0}|OK|", text));
        player.Tap("btn_ok");
    }
    EXPECT_EQ(Box(), "");
}

TEST_F(Messages, AQuestionThatALostLineCoversComesBackOnItsScreenAlone) {
    constexpr int lineLost = 80310020;
    int bought = 0;
    Open("BuyEnergyPanel");
    tol.TipsTextWithCustomText("Buy it?", "Yes", [&] { ++bought; }, "No");
    for (int times = 0; times < 2; ++times) {
        tol.TipsText(lineLost);
        player.Tap("btn_ok");
        EXPECT_EQ(Box(), "Title|Buy it?|Yes|No|");
    }
    player.Tap("btn_ok");
    EXPECT_EQ(bought, 1);
    tol.TipsText(lineLost); // the question has been answered
    player.Tap("btn_ok");
    EXPECT_EQ(Box(), "");

    tol.TipsText(2, 0, [&] { ++bought; }, 0);
    tol.TipsText(lineLost);
    tol.TipsText(1, 0, {}, -1, 0, {7, "abc"}); // replaces the question
    player.Tap("btn_ok");
    EXPECT_EQ(Box(), "Title|7 and abc|OK|");
    player.Tap("btn_ok");
    EXPECT_EQ(Box(), "");

    tol.TipsText(2, 0, [&] { ++bought; }, 0);
    tol.TipsText(lineLost);
    Open("UserInfoPanel");
    player.Tap("btn_ok");
    EXPECT_EQ(Box(), "");
    EXPECT_EQ(bought, 1);
}

TEST_F(Messages, ATapIntoAShowDoesNotPressWhatIsNotDrawn) {
    const auto camera = GUIScreenManager::Instance()->GUI_Camera();
    tol.TipsText(80310020); // covers everything
    for (const int mask : {camera->mask & ~(1 << engine::LayerUI), camera->mask}) {
        EXPECT_NE(Box(), "");
        camera->mask = mask;
        player.Tap("btn_ok");
    }
    EXPECT_EQ(Box(), "");
}

TEST_F(Messages, TheBoxListsWhatOpensAChapter) {
    Rows<ChapterData>(R"([{"id": 20000000, "nameId": 2},
        {"id": 20001000, "unlockCondition": "1*5|9*9|2*1001*3|1*50", "precedentChapter": 20000000, "front": 21000010},
        {"id": 20002000, "unlockCondition": "1*5", "front": 21000010}])");
    Rows<MissionData>(R"([{"id": 21000010, "chapter": 20009000, "subtitleId": "1-1"}])");
    DataCenter::Instance()->User->Level = 10;
    auto lines = [&] {
        std::string text;
        for (int i = 0; i < 4; ++i)
            if (const std::string row = std::to_string(i); player.Visible("obj_condition_" + row))
                text += player.Text("lbl_condition_desc_" + row) + "|";
        return text;
    };
    auto met = [](const char* text) { return Format("<color=#00FF7E>{0}</color>|", text); };
    auto open = [](const char* text) { return Format("<color=#FF3C00>{0}</color>|", text); };
    const std::string hero = BaseMono::GetHeroInfo(1001) ? "" : " at 3";

    bool ran = false;
    tol.TipsText(2, 0, [&] { ran = true; });
    tol.Notify(NotifyConst::TIPS_CONDITION, {20002000});
    EXPECT_EQ(lines(), met("level 5") + open("mission 1-1"));
    EXPECT_FALSE(player.Visible("lbl_content"));
    player.Tap("btn_ok");
    EXPECT_FALSE(ran);
    tol.Notify(NotifyConst::TIPS_CONDITION, {20001000}); // five conditions, with room for four
    EXPECT_TRUE(lines().starts_with(met("level 5")));
    EXPECT_TRUE(lines().ends_with(open("level 50") + met("all of two"))) << lines();
    tol.Notify(NotifyConst::TIPS_CONDITION, {77});
    EXPECT_EQ(lines(), open("not now"));
}

TEST_F(Messages, TheWaitPanelTellsOfEachWait) {
    auto panel = Screen<WaitPanelMono>("waitPanel");
    ASSERT_TRUE(panel);
    EXPECT_FALSE(panel->IsWaitActive());
    auto web = HttpRequestManager::Instance();
    web->m_processing = true;
    game.Run(0.5f);
    EXPECT_TRUE(player.Visible("net_loading"));
    EXPECT_FALSE(player.Visible("net_loading_eff")); // not for a short one
    game.Run(0.7f);
    EXPECT_TRUE(player.Visible("net_loading_eff"));
    web->m_processing = false;
    game.Run(0.05f);
    EXPECT_FALSE(panel->IsWaitActive());

    tol.Notify(NotifyConst::RES_LOADING_SHOW);
    tol.Notify(NotifyConst::RES_LOADING_SHOW);
    tol.Notify(NotifyConst::RES_LOADING_HIDE);
    game.Run(0.05f);
    EXPECT_TRUE(player.Visible("res_loading_eff"));
    tol.Notify(NotifyConst::RES_LOADING_HIDE);
    tol.Notify(NotifyConst::RES_LOADING_HIDE); // one too many
    EXPECT_FALSE(panel->IsWaitActive());
    tol.Notify(NotifyConst::RES_LOADING_SHOW);
    EXPECT_TRUE(panel->IsResLoadShow());
    tol.Notify(NotifyConst::RES_LOADING_HIDE);

    tol.Notify(NotifyConst::LOADING_SHOW);
    EXPECT_TRUE(player.Visible("spr_loading"));
    EXPECT_NE(player.Text("lbl_loadTips"), "");
    tol.Notify(NotifyConst::LOADING_HIDE);
    EXPECT_FALSE(panel->IsWaitActive());
}

TEST_F(Messages, TheLoadingPictureIsThereAtOnceAndStaysForTheWholeWait) {
    const auto draws = [&](const std::string& picture) {
        Rows<SysconfData>(R"([{"id": 94940010, "value": ")" + picture + R"("}])");
        tol.Notify(NotifyConst::LOADING_SHOW);
    };
    for (const std::string picture : {"background_hall", "background_belfry"}) {
        draws(picture);
        draws("background_school"); // the next scene says that it is loading, too
        EXPECT_EQ(player.Sprite("spr_loading"), picture);
        EXPECT_EQ(player.Sprite("spr_loading_left"), picture + "_sides");
        game.Run(0.1f);
        EXPECT_EQ(player.Sprite("spr_loading"), picture);
        tol.Notify(NotifyConst::LOADING_HIDE);
    }
}

TEST_F(Messages, AShortTextVanishesByItselfUnlessANewOneComes) {
    const auto width = [&] { return player.Find("obj_sizer")->GetTransform().LocalScale().x; };
    BaseMono::FeedBackTips(1);
    EXPECT_EQ(width(), 0); // its bar has yet to open
    game.Run(0.3f);
    EXPECT_TRUE(player.Visible("obj_sizer"));
    EXPECT_FALSE(player.Visible("lbl_fbtex"));
    BaseMono::FeedBackTips(2);
    game.Run(0.7f);
    EXPECT_EQ(player.Text("lbl_fbtex"), "two");
    BaseMono::FeedBackTips(2);
    EXPECT_EQ(width(), 0); // the bar opens anew
    EXPECT_FALSE(player.Visible("lbl_fbtex"));
    game.Run(1.4f);
    EXPECT_TRUE(player.Visible("obj_sizer"));
    game.Run(0.3f);
    EXPECT_FALSE(player.Visible("obj_sizer"));
}

TEST_F(Messages, TheBackKeyGoesOneStepBack) {
    Open("HomePanel");
    game.Run(1);
    ASSERT_TRUE(Screen("CheckInPanel")); // it opens by itself
    Back();
    game.Run(1);
    EXPECT_FALSE(Screen("CheckInPanel"));
    Back();
    EXPECT_EQ(Box(), "Title|Leave?|OK|Cancel|");
    Back();
    EXPECT_EQ(Box(), "");

    Open("BuyEnergyPanel");
    tol.TipsText(2);
    Back();
    EXPECT_EQ(Box(), "");
    Open("CallPanel"); // there is no way back from it
    Back();
    EXPECT_EQ(Box(), "");
}

TEST_F(Messages, TheBackKeyInABattleOpensItsMenu) {
    Open("ArmoryPanel");
    EXPECT_TRUE(player.Visible("ui_GameBackgroud"));
    engine::Scene::Define(Tol::BattleSence, [] {});
    engine::Scene::Load(Tol::BattleSence);
    game.Run(0.1f);
    EXPECT_FALSE(player.Visible("ui_GameBackgroud")); // a battle has its own
    EXPECT_FALSE(player.Visible("spineShadow"));

    auto trial = engine::New<MissionData>();
    trial->id = 7;
    trial->type = 3;
    Tol::inst().dataManager.AddList<MissionData>({trial});
    Tol::inst().dataCache->missionID = 7;
    Back();
    EXPECT_FALSE(Screen("BattleMenuPanel"));
    Tol::inst().dataCache->missionID = 0;
    Back();
    game.Run(0.3f);
    EXPECT_TRUE(Screen("BattleMenuPanel"));
    EXPECT_TRUE(Screen("ArmoryPanel"));
}

TEST_F(Messages, PurchasesAreExplainedAndTheirReceiptsKeptOutOfTheLog) {
    engine::LogCapture log;
    auto& store = *StoreManager::Instance()->Store();
    const auto product = engine::New<ValidatingProduct>(
        {.productId = "crystals_60", .transactionId = "transaction-1", .receipt = "receipt-1"});
    store.OnPurchaseProductSucceeded(product);
    store.OnValidatingComplete(product);
    EXPECT_TRUE(log.Contains("crystals_60"));
    EXPECT_FALSE(log.Contains("transaction-1"));
    EXPECT_FALSE(log.Contains("receipt-1"));

    for (auto& [code, reason] : {std::pair(1000, ""), {80300004, "Leave?"}, {-1, "no payment"}}) {
        store.OnPurchaseProductFailed(code, "Errocode : 28");
        EXPECT_EQ(Box(), Format("Title|failed: {0}|OK|", reason));
        player.Tap("btn_ok");
    }
    tol.Notify(NotifyConst::KickPush);
    EXPECT_EQ(Box(), "");
    tol.Notify(NotifyConst::KickPush, {2});
    EXPECT_EQ(Box(), "Title|two|OK|");
}

TEST_F(Messages, APurchaseKeepsThePlayerWaitingAndShowsWhatItBrought) {
    engine::Scene::Define(Tol::UISence, [] {});
    engine::Scene::Load(Tol::UISence);
    game.Run(0.1f);
    tol.Notify(NotifyConst::SHOW_CHARGE_START);
    game.Run(0.1f);
    EXPECT_TRUE(player.Visible("net_loading_eff")); // at once
    const auto answer = engine::New<Tolvan::W5::Common::OpInfo>();
    answer->ViewItems = {engine::New<Tolvan::W5::Common::ProtoViewItem>({.Id = Tol::CrystalID, .Count = 60})};
    tol.Notify(NotifyConst::TIPS_CHARGE_SUCCESS, {answer});
    EXPECT_EQ(std::exchange(tol.rewardManager->Current, {}), answer->ViewItems);
    game.Run(0.1f);
    EXPECT_FALSE(player.Visible("net_loading"));
    const auto request = std::make_shared<Tolvan::W5::Net::Request>(Tolvan::W5::Net::Commands::CmdNOP, answer);
    request->Res = answer;
    tol.Notify(NotifyConst::TIPS_CHARGE_SUCCESS, {request});
    tol.Notify(NotifyConst::TIPS_CHARGE_SUCCESS, {"neither"});
    EXPECT_EQ(tol.rewardManager->Current, answer->ViewItems);
}

} // namespace
