// The gallery as a person uses it: everything on the page responds to the pointer and the keys.
#include "game/devtools/Gallery.h"
#include "engine/content/Assets.h"
#include "engine/content/Template.h"
#include "engine/input/Input.h"
#include "engine/io/Files.h"
#include "engine/object/Game.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/picture/Display.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/skeleton/FigureRenderer.h"
#include "engine/text/TextGraphic.h"
#include "engine/ui/Canvas.h"
#include "game/ui/stack/GUIScreenLoaderW5.h"
#include "game/ui/stack/GUIScreenManager.h"

#include <cstdlib>
#include <fstream>
#include <gtest/gtest.h>
#include <malloc.h>
#include <unistd.h>

using namespace engine;
using TolvanEngine::GUIScreenLoaderW5;

namespace {

struct GalleryTest : testing::Test {
    Game game;
    SceneObject* page = nullptr;

    GalleryTest() { SetFolders({.package = SOURCE_DIR "/content", .builtIn = SOURCE_DIR "/content"}); }
    ~GalleryTest() override { engine::Display::Close(); }

    void Open() { // as the program does
        Assets::Load<Template>("GUIScreenManager")->Copy();
        GUIScreenManager::Instance()->ShowScreenInQuene(GUIScreenLoaderW5::GetTypeFromAssetName("gallery"), "gallery");
        game.Run(0.5f);
        page = &FindActive<::Gallery>()->Owner();
    }

    SceneObject& At(std::string_view path) {
        auto first = path.substr(0, path.find('/'));
        SceneObject* found = page->FindInTree(first);
        if (found && first.size() < path.size()) found = found->Find(path.substr(first.size() + 1));
        return found ? *found : throw std::runtime_error("no " + std::string(path));
    }
    // A point of the widget on the screen; `x` goes from its left edge, 0, to its right one, 1.
    Vector2 Point(std::string_view path, float x = 0.5f) {
        const UIRect& rect = *At(path).Rect();
        const Rect area = rect.Area();
        return Canvas::WorldToScreen(rect, rect.ToWorld({area.x + area.width * x, area.y + area.height / 2, 0}));
    }
    void Click(Vector2 point) {
        Input::Press(point), game.Step(0.02f);
        Input::Release(), game.Step(0.02f);
    }
    void Click(std::string_view path) { Click(Point(path)); }
    void Drag(Vector2 from, Vector2 to) {
        Input::Press(from), game.Step(0.02f);
        for (int i = 1; i <= 5; ++i) Input::Move(from + (to - from) * (float(i) / 5)), game.Step(0.02f);
        Input::Release(), game.Step(0.02f);
    }
    std::string Text(std::string_view path) { return At(path).Get<TextGraphic>()->text; }
    std::string Playing() { return At("hero").Get<FigureRenderer>()->GetTracks().Present()->name; }
};

TEST_F(GalleryTest, EverythingAnswers) {
    Open();

    Click("player");
    Input::Type("e <b>"), game.Step(0.02f);
    EXPECT_EQ(At("called").GetInChildren<TextGraphic>()->text.substr(0, 5), "Mirae");
    EXPECT_EQ(Playing(), "idle1");

    Click("move"); // opens the list
    SceneObject& run = At("moves").GetTransform().Child(2).Owner();
    const UIRect& place = *run.Rect();
    Click(Canvas::WorldToScreen(place, place.ToWorld({place.Area().Center().x, place.Area().Center().y, 0})));
    EXPECT_EQ(Playing(), "run1");
    Click("attack");
    EXPECT_EQ(Playing(), "atk1");
    EXPECT_EQ(Text("news"), "A critical hit!");
    game.Run(2);
    EXPECT_EQ(Playing(), "run1");

    Drag(Point("speed/way/handle"), Point("speed", 0.98f));
    EXPECT_EQ(Text("rate"), "2.0 x");
    Click("to_night");
    EXPECT_TRUE(At("night").Active());
    EXPECT_FALSE(At("day").Active());
    Click("glow");
    EXPECT_FALSE(At("sparks").Get<ParticleSystem>()->emitting);

    const float before = At("rows").Rect()->AnchoredPosition().y;
    const Vector2 list = Point("view");
    Drag(list, list + Vector2(0, 150));
    game.Run(1);
    EXPECT_GT(At("rows").Rect()->AnchoredPosition().y, before + 100);
    EXPECT_EQ(Text("news").find("Chosen"), std::string::npos) << "a drag is no click";
    Click(list);
    EXPECT_EQ(Text("news").substr(0, 7), "Chosen:");
}

TEST_F(GalleryTest, IsDrawnInFewCalls) {
    ASSERT_TRUE(engine::Display::Open(engine::Display::Mode::Offscreen));
    Open();
    Graphics::Spoil();
    Graphics::DrawFrame();
    EXPECT_LE(Graphics::LastFrame().drawCalls, 60);
    EXPECT_GT(Graphics::LastFrame().triangles, 1000);
}

// Megabytes of this process that are in use.
float Memory() {
    malloc_trim(0);
    size_t all = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> all >> resident;
    return float(resident) * float(sysconf(_SC_PAGESIZE)) / (1 << 20);
}

// In a process of its own, since what other tests have used would count.
TEST_F(GalleryTest, NeedsLittleMemory) {
#if __has_feature(address_sanitizer)
    GTEST_SKIP() << "the sanitizer needs more than the page";
#endif
    if (!getenv("ALONE")) {
        EXPECT_EQ(std::system("ALONE=1 ../../tests/road_tests --gtest_filter=GalleryTest.NeedsLittleMemory"), 0);
        return;
    }
    // Closing the screen frees what the driver holds for its pictures. The rest it keeps for good.
    const float program = Memory();
    ASSERT_TRUE(engine::Display::Open(engine::Display::Mode::Offscreen));
    game.Run(0.1f);
    engine::Display::Close();
    const float driver = Memory() - program;
    ASSERT_TRUE(engine::Display::Open(engine::Display::Mode::Offscreen));
    Open();
    game.Run(1);
    engine::Display::Close();
    EXPECT_LT(Memory() - driver, 150);
}

} // namespace
