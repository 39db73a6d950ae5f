#include "game/Common.h"

#include "engine/object/Scene.h"
#include "game/battle/view/BattleCenter.h"
#include "game/facade/Tol.h"
#include "game/platform/start/EntranceScript.h"
#include "game/platform/start/EntryPoint.h"
#include "game/platform/start/Main.h"
#include "game/platform/start/StartPicture.h"
#include "game/story/cutscene/OpeningCutScene.h"
#include "game/ui/stack/GUIScreenManager.h"

static constexpr const char *StartScene = "boot", *MenuScene = "uisence", *MainScene = "Main";

void EntryPoint::DefineScenes() {
    using engine::Scene;
    Scene::Define(StartScene, [] {
        StartPicture::Show();
        SceneObject::Make("Main").Add<Main>();
    });
    Scene::Define(MenuScene, [] { SceneObject::Make("Entrance").Add<EntranceScript>(); });
    Scene::Define(MainScene, [] {});
    Scene::Define(Tol::UISence, [] {});
    Scene::Define(Tol::BattleSence, BattleCenter::BuildScene);
    Scene::Define(OpeningCutScene::SceneName, OpeningCutScene::BuildScene);
}

static void Go(std::string_view scene) {
    GUIScreenManager::CloseAllScreen(true);
    engine::Scene::Load(scene);
}

void EntryPoint::GotoEntryScene() {
    HOOK();
    Go(StartScene);
}

void EntryPoint::GotoGameStart() {
    HOOK();
    Go(MenuScene);
}

void EntryPoint::GotoGameMain() {
    HOOK();
    Go(MainScene);
}

void EntryPoint::GotoGameUpdate() {
    HOOK();
    GUIScreenManager::ShowScreen("GameUpdatePanel", {}, nullptr, true, true);
}
