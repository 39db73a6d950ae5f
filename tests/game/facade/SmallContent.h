// The game's settings with a few tables and scripts of a test's own. Its screens are laid out from their lists of
// widgets.
#pragma once
#include "engine/base/Strings.h"
#include "engine/content/Assets.h"
#include "engine/input/Hand.h"
#include "engine/io/Device.h"
#include "engine/io/Files.h"
#include "engine/io/Preferences.h"
#include "engine/object/Game.h"
#include "game/facade/Tol.h"

#include <filesystem>
#include <gtest/gtest.h>

struct SmallContent : testing::Test {
    const std::string folder = std::string(SCRATCH_DIR) + "/facade";

    SmallContent() {
        engine::DeleteFolder(folder);
        engine::CreateFolder(folder);
        for (const char* part : {"ClientSettings.data", "templates/kit", "sprites/interface", "sprites/icons", "fonts"})
            Link(std::string(SOURCE_DIR "/content/") + part);
        std::string setting; // the tests' rows are for the default edition of `GameSetting`
        engine::ReadFile(SOURCE_DIR "/content/GameSetting.data", setting);
        File("GameSetting.data",
             engine::Replace(engine::Replace(setting, "Japan_2002", "TapTap_7"), "Japan", "TapTap"));
        engine::SetFolders({.builtIn = folder});
        ForgetLanguages();
    }
    ~SmallContent() override {
        ForgetLanguages();
        engine::SetFolders({});
    }
    static void ForgetLanguages() {
        for (const char* key : {"LanguageType", "LanguageCVType"}) engine::Preferences::Delete(key);
    }

    void Link(const std::filesystem::path& path) const { // of templates/kit, only the files named "Undrawn..."
        if (!std::filesystem::is_directory(path))
            return std::filesystem::create_symlink(std::filesystem::absolute(path),
                                                   folder + "/" + path.filename().string());
        for (auto& file : std::filesystem::directory_iterator(path))
            if (path.filename() != "kit" || file.path().filename().string().starts_with("Undrawn")) Link(file.path());
    }
    void File(const std::string& name, const std::string& text) const {
        ASSERT_TRUE(engine::WriteFile(folder + "/" + name, text));
    }
    void Table(const std::string& name, const std::string& rows) const { File(name + "Record.json", rows); }

    // Starts the facade and waits for it; false if it never becomes ready.
    bool Init(int frames = 300) {
        bool ready = false;
        Tol::inst().Init([&] { ready = true; });
        return Wait(ready, frames);
    }
    bool Reload() { // as after an update of the content
        if (!Tol::inst().TolvanKing) return Init();
        Tol::ClearAllAsset();
        engine::Assets::UnloadUnused();
        bool ready = false;
        Tol::inst().ReLoadExcel([&] { ready = true; });
        return Wait(ready);
    }
    bool Wait(const bool& ready, int frames = 300) {
        while (!ready && frames-- > 0) game.Step(1 / 60.0f);
        return ready;
    }

    engine::Game game;
    engine::Hand player;
};
