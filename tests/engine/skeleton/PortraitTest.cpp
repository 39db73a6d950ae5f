// Portraits are drawn without a picture on screen, and bundles carry them as pictures.
#include "engine/content/Bundle.h"
#include "engine/content/BundleWriter.h"
#include "engine/io/Files.h"
#include "engine/object/Game.h"
#include "engine/picture/Sprite.h"
#include "engine/picture/Texture.h"
#include "tests/engine/skeleton/Pup.h"

#include <gtest/gtest.h>

using namespace engine;

// The middle of the body, which is at 30,75 of the drawing.
static const char* const portraits =
    R"({"views": {"{0}_body": {"area": "20 50 20 50", "width": 10}, "{0}_face": {"area": "20 10 20 20", "width": 40}},
        "figures": {"pup": "pup", "red": "fox"}})";

static Color32 Middle(const Sprite& sprite) {
    const Rect area = sprite.area;
    const Texture& texture = *sprite.texture;
    return texture.Pixels()[size_t(area.Center().y) * size_t(texture.Width()) + size_t(area.Center().x)];
}

TEST(Portraits, AreCutFromEachFigureAndPackedIntoBundles) {
    Game game;
    auto all = pupFiles;
    all["dogs.portraits"] = portraits;
    const MemoryFiles files(all);
    auto load = [&](const AssetSource& source, const char* name) {
        Held<Asset> asset = source.Load(name, typeid(Sprite)); // stays loaded in its source
        return dynamic_cast<Sprite*>(asset.get());
    };
    ASSERT_TRUE(load(files, "pup_body") && load(files, "red_body") && load(files, "red_face"));
    EXPECT_EQ(load(files, "pup_body")->Size(), Vector2(10, 25));
    EXPECT_EQ(load(files, "red_face")->Size(), Vector2(40, 40));
    EXPECT_EQ(Middle(*load(files, "pup_body")), Color32(0, 255, 0, 255));
    EXPECT_EQ(Middle(*load(files, "red_body")), Color32(255, 128, 0, 255)); // in the variant's own colours
    EXPECT_FALSE(load(files, "cat_body"));

    const std::string folder = SCRATCH_DIR "/portraits";
    DeleteFolder(folder);
    CreateFolder(folder + "/content");
    for (auto& [path, bytes] : all) WriteFile(folder + "/content/" + path, bytes);
    ASSERT_EQ(WriteBundles(folder + "/content", {{"dogs", {"dogs.portraits"}, ""}}, folder, "Linux").size(), 2u);
    auto opening = Bundle::Open(folder + "/dogs");
    game.Step(0.1f);
    auto packed = opening.Get<Bundle>()->Take<Sprite>("red_body");
    ASSERT_TRUE(packed);
    EXPECT_EQ(packed->Size(), Vector2(10, 25));
    EXPECT_EQ(Middle(*packed), Color32(255, 128, 0, 255));
}

TEST(Portraits, GoWithABoneOfWhoIsBuiltTaller) {
    Game game;
    auto all = pupFiles;
    all["tall.skeleton"] = R"({"like": "pup", "build": {"neck": {"move": "0,30", "scale": "0.5"}}})";
    all["dogs.portraits"] = R"({"views": {"{0}_face": {"area": "20 10 20 40", "width": 20, "around": "neck"}},
                                "figures": {"pup": "pup", "tall": "tall"}})";
    const MemoryFiles files(all);
    const AssetSource& source = files;
    for (const char* name : {"pup_face", "tall_face"}) {
        Held<Asset> asset = source.Load(name, typeid(Sprite));
        auto* face = dynamic_cast<Sprite*>(asset.get());
        ASSERT_TRUE(face) << name;
        EXPECT_EQ(face->Size(), Vector2(20, 40)) << name;
        EXPECT_EQ(Middle(*face), Color32(0, 0, 255, 255)) << name;
    }
}
