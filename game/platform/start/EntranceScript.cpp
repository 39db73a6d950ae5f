#include "game/platform/start/EntranceScript.h"

#include "game/data/DataCenter.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/facade/NotifyConst.h"
#include "game/platform/GameSetting.h"
#include "game/platform/notifications/NotificationManager.h"
#include "game/platform/start/TolvanEngineInitialize.h"
#include "game/screens/home/GlobalUIManager.h"
#include "game/story/movie/VideoPlayerPanelMono.h"
#include "game/ui/stack/GUIScreenManager.h"

CLASS(EntranceScript, Base<BaseMono>);

void EntranceScript::OnCreate() {
    HOOK(this);
    TolvanEngineInitialize::Make();
}

void EntranceScript::Start() {
    HOOK(this);
    StartRoutine(Enter());
}

Routine EntranceScript::Enter() {
    HOOK_ROUTINE(this);
    Notify(NotifyConst::LOADING_SHOW);
    co_await Until([] { return TolvanEngineInitialize::isReady(); });
    NotificationManager::Register("");
    Tol::inst().Init([] {
        Tol::inst().GlobalUIManager->InitExitUI();
        if (GUIScreenManager::GetScreenFromName("waitPanel"))
            OpenNext(); // back from a game: they are all open already
        else
            Open();
    });
}

void EntranceScript::Open() {
    HOOK();
    DataCenter::Instance()->InitDataCenter();
    GUIScreenManager::ShowScreen("waitPanel", [](Ref<GUIScreen> wait) {
        wait->Opened = [](Ref<GUIScreen>) {
            for (const char* name : {"UIFeedBackPanel", "TipsNormalPanel", "TipsTextPanel"})
                GUIScreenManager::ShowScreen(name,
                                             [](Ref<GUIScreen> screen) { engine::LogInfo("{0}", screen->Name()); });
            OpenNext();
        };
    });
}

void EntranceScript::OpenNext() {
    HOOK();
    if (Tol::BuildRetailConfirm(BuildRetail::Korea) || GamePlayerInfomation::PlayedGameOpenning())
        return GoToLoginGate();
    GUIScreenManager::ShowScreen(VideoPlayerPanelMono::Info.asset, [](Ref<GUIScreen> screen) {
        if (auto* movie = dynamic_cast<VideoPlayerPanelMono*>(screen.get())) movie->OnExit = [] { GoToLoginGate(); };
    });
    GamePlayerInfomation::SetPlayedGameOpenning(true);
}

void EntranceScript::GoToLoginGate() {
    HOOK();
    GUIScreenManager::ShowScreen("LoginGatePanel", [](Ref<GUIScreen> gate) {
        gate->Opened = [](Ref<GUIScreen>) { Notify(NotifyConst::LOADING_HIDE); };
    });
}
