#include "engine/base/Log.h"
#include "engine/picture/Sprite.h"
#include "tests/engine/content/Fixture.h"

using namespace engine;

namespace {

struct SpriteFiles : ContentTest {};

TEST_F(SpriteFiles, ASpriteKnowsItsBorderPivotAndPart) {
    const std::string svg = R"(<svg xmlns="http://www.w3.org/2000/svg" data-border="1 2 3 4" data-name="x" width="8"
        height="6"><rect width="8" height="3" fill="#f00"/><rect y="3" width="8" height="3" fill="#00f"/></svg>)";
    Write("panel.svg", svg);
    auto panel = Assets::Load<Sprite>("panel");
    EXPECT_EQ(panel->name, "panel");
    EXPECT_EQ(panel->Size(), Vector2(8, 6));
    EXPECT_EQ(panel->border, Vector4(1, 2, 3, 4));
    EXPECT_EQ(panel->pivot, Vector2(0.5f, 0.5f));
    EXPECT_EQ(Assets::Load<Texture>("panel")->Width(), 8);
}

TEST_F(SpriteFiles, PngsHaveAFileBesideThemOrAnAtlas) {
    std::vector<Color32> pixels(8 * 4, Color32{0, 0, 255, 255});
    std::fill_n(pixels.begin() + 3 * 8, 2, Color32{255, 0, 0, 255}); // rows run upwards: the top left corner is red
    Write("icons.png", MakeAsset<Texture>("", 8, 4, pixels)->EncodePng());
    Write("icons.sprite", R"({"pivot": [0.5, 0], "pixelsPerUnit": 50})");
    Write("icons.atlas", R"({"picture": "icons.png", "sprites": {"red": {"area": [0, 0, 2, 1], "border": [1, 0, 0, 0]},
                             "blue": {"area": [0, 1, 8, 3]}}})");
    Write("broken.png", "no picture");
    auto whole = Assets::Load<Sprite>("icons");
    EXPECT_EQ(whole->pivot, Vector2(0.5f, 0));
    EXPECT_EQ(whole->pixelsPerUnit, 50);
    auto red = Assets::Load<Sprite>("red"), blue = Assets::Load<Sprite>("blue");
    EXPECT_EQ(red->name, "red");
    EXPECT_EQ(red->border, Vector4(1, 0, 0, 0));
    EXPECT_EQ(red->texture, blue->texture);
    const Rect& area = red->area;
    EXPECT_EQ(red->texture->Pixels()[size_t(area.y) * 8 + size_t(area.x)], (Color32{255, 0, 0, 255}));
    LogCapture log;
    EXPECT_FALSE(Assets::Load<Sprite>("broken"));
    EXPECT_TRUE(log.Contains("broken.png can't be read as Sprite"));
}

TEST_F(SpriteFiles, ALargeDrawingIsDrawnOnceForAllThatShowIt) {
    Write("hall.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="300" height="200"/>)");
    Write("rooms.atlas", R"({"picture": "hall.svg", "sprites": {"room": {"area": [0, 0, 300, 100]}}})");
    EXPECT_EQ(Assets::Load<Sprite>("hall")->texture, Assets::Load<Sprite>("room")->texture);
}

} // namespace
