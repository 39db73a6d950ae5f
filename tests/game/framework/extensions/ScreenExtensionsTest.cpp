#include "game/framework/extensions/ScreenExtensions.h"
#include "game/framework/extensions/ImageExtensions.h"

#include "engine/object/Game.h"
#include "engine/object/Layers.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Display.h"
#include "engine/ui/AspectFitter.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"

#include <gtest/gtest.h>

using namespace TolvanEngine::Extensions;
using engine::Camera;

namespace {

class ScreenExtensionsTest : public testing::Test {
protected:
    engine::Game game;
    SceneObject &a = SceneObject::Make("A"), &b = SceneObject::Make("B");
    ~ScreenExtensionsTest() override { engine::Display::SetSize(1334, 750); }
};

TEST_F(ScreenExtensionsTest, LayersOfACamera) {
    auto& camera = a.Add<Camera>();
    camera.mask = 0;
    LayerCullingShow(camera, "UI");
    EXPECT_EQ(camera.mask, 1 << engine::LayerUI);
    LayerCullingToggle(camera, (1 << engine::LayerUI) + 1, true); // one of them is shown already
    EXPECT_EQ(camera.mask, 1 << engine::LayerUI);
    LayerCullingToggle(camera, "no such layer");
    EXPECT_TRUE(LayerCullingIncludes(camera, int(1u << 31)));
    LayerCullingHide(camera, "UI");
    EXPECT_FALSE(camera.Sees(engine::LayerUI));
}

TEST_F(ScreenExtensionsTest, TheBoardKeepsItsWidth) {
    struct {
        int width, height;
        engine::Rect view; // for pictures of 16:9
        float size;
    } cases[] = {{2560, 1440, {0, 0, 1, 1}, 3.7519f},
                 {2436, 1125, {0.0895f, 0, 0.8210f, 1}, 3.75f},
                 {1024, 768, {0, 0.125f, 1, 0.75f}, 5.0025f}};
    for (auto& c : cases) {
        engine::Display::SetSize(c.width, c.height);
        const engine::Rect view = GetScaleRect();
        EXPECT_LT(engine::Distance(view.Min(), c.view.Min()) + engine::Distance(view.Size(), c.view.Size()), 2e-4f);
        SceneObject& object = SceneObject::Make();
        auto& camera = object.Add<Camera>();
        object.Add<TolvanEngine::ScaleCamera>();
        EXPECT_NEAR(camera.size, c.size, 1e-4f);
    }
}

TEST_F(ScreenExtensionsTest, PointsOnCanvases) {
    auto& world = a.Add<Camera>();
    auto& view = b.Add<Camera>(); // the canvas's own one sees twice as much
    view.size = 10;
    b.GetTransform().SetPosition({500, 0, 0});
    SceneObject& object = SceneObject::MakeUI("canvas");
    auto& canvas = object.Add<engine::Canvas>();
    const Vector3 unit(2, 1, 3);
    const Vector3 pixels = CalculatePositionFromTransformToRectTransform(canvas, unit, world);
    EXPECT_LT(engine::Distance(pixels, {667 + 150, 375 + 75, 3}), 1e-3f);
    EXPECT_LT(engine::Distance(CalculatePositionFromRectTransformToTransform(canvas, pixels, world), unit), 1e-4f);
    EXPECT_EQ(GetScreenRect(*object.Rect(), canvas), engine::Rect(0, 0, 1334, 750));

    canvas.SetCamera(&view);
    canvas.SetMode(engine::CanvasMode::ByCamera);
    const Vector3 seen = CalculatePositionFromTransformToRectTransform(canvas, unit, world);
    EXPECT_LT(engine::Distance(seen, {504, 2, 100}), 1e-3f);
    const engine::Rect whole = GetScreenRect(*object.Rect(), canvas);
    EXPECT_LT(engine::Distance(whole.Min(), {}) + engine::Distance(whole.Size(), {1334, 750}), 0.01f);

    canvas.SetMode(engine::CanvasMode::InWorld);
    EXPECT_EQ(CalculatePositionFromTransformToRectTransform(canvas, unit, world), Vector3());
}

TEST_F(ScreenExtensionsTest, PicturesKeepTheirRatio) {
    SceneObject& object = SceneObject::MakeUI("hero");
    auto& image = object.Add<engine::Image>();
    image.sprite = engine::Sprite::Packed(
        engine::MakeAsset<engine::Texture>("", 40, 20, std::vector<engine::Color32>(800)), "hero");
    UIImageSetNativeAsceptRadio(image); // nothing to fit
    auto& fitter = object.Add<engine::AspectFitter>();
    UIImageSetNativeAsceptRadio(image);
    EXPECT_EQ(fitter.ratio, 2);
}

} // namespace
