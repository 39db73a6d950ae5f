// The game with the screens that are always open. Tests press buttons and read texts like a player.
#pragma once
#include "engine/base/Log.h"
#include "engine/input/Hand.h"
#include "engine/input/Input.h"
#include "engine/io/Files.h"
#include "engine/object/Game.h"
#include "game/config/rows/TextRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/BaseMono.h"
#include "game/ui/stack/GUIScreenManager.h"

#include <gtest/gtest.h>

struct GameScreens : testing::Test {
    explicit GameScreens(const std::string& content = SOURCE_DIR "/content") {
        engine::SetFolders({.builtIn = content});
        bool ready = false;
        tol.Init([&] { ready = true; });
        for (int i = 0; i < 300 && !ready; ++i) game.Step(1 / 60.0f);
        EXPECT_TRUE(ready);
        DataCenter::Instance()->User = engine::New<UserInfo>();
        for (const char* name : {"waitPanel", "UIFeedBackPanel", "TipsTextPanel"}) Open(name);
        tol.Notify(NotifyConst::LOADING_HIDE);
    }
    ~GameScreens() override { engine::SetFolders({}); }

    template <class T = GUIScreen> Ref<T> Open(const std::string& name) {
        GUIScreenManager::ShowScreen(name);
        game.Run(0.2f);
        return Screen<T>(name);
    }
    template <class T = GUIScreen> static Ref<T> Screen(const std::string& name) {
        return dynamic_cast<T*>(GUIScreenManager::GetScreenFromName(name).get());
    }
    template <class T> static void Rows(const std::string& json) { // they replace the table's own rows
        FileDataManager::InitDataManager(std::string(engine::NameOfValue(T::Kind)) + "Record", json,
                                         Tol::inst().dataManager);
    }
    std::string Layer(const std::string& screen) const { return player.Find(screen, true)->Parent()->Name(); }
    void Back() {
        engine::Input::KeyDown(engine::Key::Escape);
        game.Step(1 / 60.0f);
        engine::Input::KeyUp(engine::Key::Escape);
        game.Run(0.1f);
    }

    engine::Game game;
    engine::Hand player;
    Tol& tol = Tol::inst();
};
