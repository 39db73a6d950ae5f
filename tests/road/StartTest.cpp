// The client starts as it does for its player, up to the login, and starts again.
#include "app/Play.h"
#include "tests/road/Journey.h"

#include "engine/object/Scene.h"
#include "engine/sound/SoundSource.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/facade/NotifyConst.h"
#include "game/facade/Tol.h"
#include "game/platform/start/EntryPoint.h"
#include "game/platform/start/TolvanEngineInitialize.h"
#include "game/story/sound/SoundManager.h"
#include "game/ui/stack/GUIScreenManager.h"

namespace {

struct StartRoad : Journey {
    StartRoad() {
        Start();
        GamePlayerInfomation::SetPlayedGameOpenning(true);
    }

    // Runs until the login gate is open and nothing else comes.
    bool ReachGate() {
        bool shown = false;
        Tol::NotifyDelegate gone = [&](auto&) { shown = true; };
        Tol::inst().AddNotifyListener(NotifyConst::LOADING_HIDE, gone);
        player.WaitUntil([&] { return shown; }, 30);
        Tol::inst().RemoveNotifyListener(NotifyConst::LOADING_HIDE, gone);
        Wait(0.5f);
        return shown;
    }
};

TEST_F(StartRoad, ToTheLoginGateAndAgainAfterARestart) {
    constexpr const char* First = "waitPanel UIFeedBackPanel TipsNormalPanel TipsTextPanel LoginGatePanel ";
    engine::LogCapture log;
    Wait(0.05f);
    EXPECT_TRUE(player.Visible("start_logo")); // something to look at, long before there is a screen
    ASSERT_TRUE(ReachGate());
    EXPECT_FALSE(player.Visible("start_logo"));
    EXPECT_EQ(log.Count(engine::LogLevel::Error) + log.Count(engine::LogLevel::Exception), 0) << log.All();
    EXPECT_EQ(engine::Scene::Active().Name(), "uisence");
    EXPECT_EQ(Screens(), First);
    EXPECT_TRUE(Tol::inst().dataManager.IsLoaded);

    const auto root = TolvanEngineInitialize::Instance()->TolvanRoot;
    const auto cache = Tol::inst().dataCache;
    const int services = root->ChildCount();
    Tol::GameRestart();
    ASSERT_TRUE(ReachGate());
    EXPECT_EQ(Screens(), First);
    EXPECT_EQ(TolvanEngineInitialize::Instance()->TolvanRoot, root); // built once
    EXPECT_EQ(root->ChildCount(), services);
    EXPECT_NE(Tol::inst().dataCache, cache); // the session is forgotten

    EntryPoint::GotoGameStart(); // back to the menus in the same session
    ASSERT_TRUE(ReachGate());
    EXPECT_EQ(Screens(), First);
}

// Only then do the program's frames follow each other without a pause.
TEST_F(StartRoad, ThePlayerOnlyWaitsUntilTheGateAndWhileAScreenIsLoaded) {
    EXPECT_TRUE(player.WaitUntil([] { return !OnlyWaits(); }, 30));
    EXPECT_TRUE(IsOpen("LoginGatePanel"));
    Wait(1);
    EXPECT_FALSE(OnlyWaits());

    ExpectError("lbl_fightProgress is left blank"); // nobody is logged in
    GUIScreenManager::ShowScreen("HomePanel");
    EXPECT_TRUE(player.WaitUntil([] { return OnlyWaits(); }, 1));
    EXPECT_FALSE(IsOpen("HomePanel"));
    EXPECT_TRUE(player.WaitUntil([] { return !OnlyWaits(); }, 5));
    Wait(1);
    EXPECT_TRUE(IsOpen("HomePanel"));
    EXPECT_FALSE(OnlyWaits());
}

TEST_F(StartRoad, ScreensHaveTheirMusicAndButtonsSound) {
    ASSERT_TRUE(ReachGate());
    auto channel = [](int type) -> engine::SoundSource& { return Tol::inst().soundManager->m_audioSource(type); };
    EXPECT_TRUE(channel(3).Playing());
    EXPECT_EQ(channel(3).clip->name, "music_gate");

    EXPECT_FALSE(channel(1).Playing());
    Tol::inst().TipsText(80300004);
    Wait(1);
    EXPECT_TRUE(player.Tap("TipsTextPanel/btn_ok"));
    Wait(0.02f);
    EXPECT_TRUE(channel(1).Playing());

    ExpectError("lbl_fightProgress is left blank"); // nobody is logged in
    GUIScreenManager::ShowScreen("HomePanel");
    Wait(1);
    EXPECT_TRUE(channel(3).Playing());
    EXPECT_EQ(channel(3).clip->name, "music_home");
}

} // namespace
