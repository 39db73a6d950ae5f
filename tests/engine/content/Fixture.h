// A game with a content folder of its own, in which tests write the files they need.
#pragma once
#include "engine/content/Assets.h"
#include "engine/io/Files.h"
#include "engine/object/Game.h"

#include <gtest/gtest.h>

struct ContentTest : testing::Test {
    ContentTest() {
        engine::DeleteFolder(folder);
        engine::CreateFolder(folder);
        engine::SetFolders({folder + "/kept", folder + "/temporary", folder + "/package", folder + "/content"});
        engine::CreateFolder(folder + "/content");
    }
    ~ContentTest() override { engine::SetFolders({}); }

    void Write(const std::string& path, std::string_view text) { // before the first load
        const std::string full = folder + "/content/" + path;
        engine::CreateFolder(full.substr(0, full.rfind('/')));
        ASSERT_TRUE(engine::WriteFile(full, text));
    }

    std::string folder = std::string(SCRATCH_DIR) + "/content";
    engine::Game game;
};
