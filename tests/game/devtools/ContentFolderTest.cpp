#include "engine/content/Assets.h"
#include "engine/content/Template.h"
#include "engine/io/Files.h"
#include "engine/object/Game.h"
#include "engine/object/SceneObject.h"
#include "game/ui/kit/Layouts.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

struct ContentFolder : testing::Test {
    ContentFolder() { SetFolders({.builtIn = SOURCE_DIR "/content"}); }
    ~ContentFolder() override { SetFolders({}); }
    Game game;
};

TEST_F(ContentFolder, EveryFileIsAnAsset) {
    const std::string folder = GetFolders().builtIn + "/";
    for (auto& path : ListFiles(GetFolders().builtIn, true)) {
        if (path.ends_with(".sprite")) continue;                                // beside a picture
        if (path.ends_with(".portraits") || path.ends_with(".atlas")) continue; // collections
        EXPECT_TRUE(Assets::Load<Asset>(path.substr(folder.size()))) << path;
    }
}

TEST_F(ContentFolder, EveryListOfWidgetsHasATemplateWithAllOfThem) {
    for (auto& name : Layouts::Names()) {
        auto found = Assets::Load<Template>(name);
        ASSERT_TRUE(found) << name;
        for (auto& widget : Layouts::Widgets(name))
            EXPECT_TRUE(found->Root().FindInTree(widget)) << name << ": " << widget;
    }
}

} // namespace
