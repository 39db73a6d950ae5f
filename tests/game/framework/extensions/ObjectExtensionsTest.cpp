#include "game/framework/extensions/MediaExtensions.h"
#include "game/framework/extensions/ScreenExtensions.h"

#include "engine/input/BoxCollider2D.h"
#include "engine/object/Game.h"
#include "engine/object/Layers.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Display.h"
#include "engine/picture/SpriteRenderer.h"
#include "engine/ui/AspectFitter.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"

#include <gtest/gtest.h>

using namespace TolvanEngine::Extensions;
using engine::Camera;

namespace {

struct Bell : Component {
    int count = 0, rung = 0;
    void Ring() { ++rung; }
};
CLASS(Bell, Base<Component>, Member<&Bell::count>);

class ObjectExtensionsTest : public testing::Test {
protected:
    engine::Game game;
    SceneObject& root = SceneObject::Make("Root");
    SceneObject& a = SceneObject::Make("A", &root);
    SceneObject& b = SceneObject::Make("B", &root);
    SceneObject& a1 = SceneObject::Make("A1", &a);

    static std::string Names(const TreeWalk& places) {
        std::string names;
        for (Transform& place : places) names += place.Name() + " ";
        return names;
    }
    ~ObjectExtensionsTest() override { engine::Display::SetSize(1334, 750); }
};

TEST_F(ObjectExtensionsTest, Components) {
    Bell& bell = a1.Add<Bell>();
    a1.Add<Bell>();
    a1.SetActive(false);
    EXPECT_EQ(&GetOrAddComponent<Bell>(a1.GetTransform()), &bell);
    EXPECT_EQ(a1.GetAll<Bell>().size(), 2u);
    EXPECT_EQ(GetComponentInChildrenAlways<Bell>(root), &bell);
    EXPECT_FALSE(GetComponentInParent<Bell>(a1, false));
    EXPECT_EQ(GetComponentsInParents<Bell>(a1), std::vector{&bell});
    EXPECT_THROW(GetOrAddComponent<Bell>(Ref<SceneObject>()), engine::Missing);

    engine::LogCapture log;
    EXPECT_FALSE(GetRequiredComponent<Bell>(b));
    EXPECT_TRUE(log.Contains("Expected to find component of type "));

    bell.count = 7;
    Ref<Bell> other = &b.Add<Bell>();
    SyncComponent(other, Ref<Bell>(&bell));
    EXPECT_EQ(other->count, 7);

    Invoke<&Bell::Ring>(*other, 0.5f);
    InvokeRepeating<&Bell::Ring>(bell, 0.1f, 0.1f);
    EXPECT_TRUE(IsInvoking<&Bell::Ring>(*other));
    game.Run(0.45f, 0.05f);
    CancelInvoke<&Bell::Ring>(*other);
    game.Run(1, 0.05f);
    EXPECT_EQ(other->rung, 0);
    EXPECT_GE(bell.rung, 13);
}

TEST_F(ObjectExtensionsTest, TheTree) {
    EXPECT_EQ(Names(SelfAndAllChildren(root.GetTransform())), "Root A B A1 ");
    EXPECT_EQ(Names(GetChildren(root)), "A B ");
    EXPECT_EQ(GetFullName(a1), "/Root/A/A1");
    EXPECT_EQ(FindChild(a, "A", true), &a);
    EXPECT_FALSE(FindChild(a, "A"));
    EXPECT_EQ(FindChild(root, "A/A1"), &a1);
}

TEST_F(ObjectExtensionsTest, NewParents) {
    SetPosition(a, {10, 0, 0});
    struct {
        ReparentingMode mode;
        float x;
    } cases[] = {{ReparentingMode::KeepLocal, 11}, {ReparentingMode::KeepWorld, 1}, {ReparentingMode::ResetLocal, 10}};
    for (auto& c : cases) {
        SceneObject& one = SceneObject::Make("one");
        SetX(one, 1);
        Reparent(one, a, c.mode);
        EXPECT_EQ(one.Parent(), &a);
        EXPECT_EQ(one.GetTransform().Position(), Vector3(c.x, 0, 0));
        Reparent(one, ReparentingMode(7));
        EXPECT_EQ(one.Parent(), &a);
    }
    ReparentChilds(a, b);
    EXPECT_EQ(Names(GetChildren(b)), "A1 one one one ");
    DestroyChildren(b, [](Transform& child) { return child.Name() == "one"; });
    EXPECT_EQ(Names(GetChildren(b)), "A1 ");
    DestroyChildren(root);
    EXPECT_EQ(root.ChildCount(), 0);
}

TEST_F(ObjectExtensionsTest, Copies) {
    SetPosition(root, {0, 5, 0});
    SceneObject& copy = Clone(a1, {.position = Vector3(1, 2, 3)}); // below its parent, there at that position
    EXPECT_EQ(copy.Parent(), &a);
    EXPECT_EQ(copy.Name(), "A1");
    EXPECT_EQ(copy.GetTransform().LocalPosition(), Vector3(1, 2, 3));
    SceneObject& free = Clone(a1, {.name = "free", .parent = nullptr, .worldPositionStays = true});
    EXPECT_EQ(free.Parent(), nullptr);
    EXPECT_EQ(free.GetTransform().Position(), Vector3(0, 5, 0));

    a1.Add<Bell>();
    Bell& bell = a1.Add<Bell>();
    bell.count = 3;
    SetPosition(a1, {9, 9, 9});
    Bell& twin = Instantiate(bell, b);
    EXPECT_EQ(twin.count, 3);
    EXPECT_EQ(&twin, twin.Owner().GetAll<Bell>()[1]);
    EXPECT_EQ(twin.GetTransform().LocalPosition(), Vector3());
    EXPECT_EQ(Clone(bell, 2).size(), 2u);
    EXPECT_TRUE(Clone(bell, 0).empty());

    EXPECT_FALSE(CreateInstance(nullptr));
    EXPECT_THROW(CreateInstance("no such template"), std::invalid_argument);
    EXPECT_EQ(CreateInstance(Ref<Bell>(&bell), b)->Owner().Parent(), &b);
}

TEST_F(ObjectExtensionsTest, Bounds) {
    EXPECT_FALSE(CalcBounds(root, false));
    for (SceneObject* one : {&a1, &b}) {
        auto& shown = one->Add<engine::SpriteRenderer>();
        shown.sprite = engine::Sprite::Whole(engine::MakeAsset<engine::Texture>("", 200, 100), "");
        one->Add<engine::BoxCollider2D>().offset = {1, 0};
    }
    SetPosition(b, {5, 0, 1});
    EXPECT_EQ(CalcBounds(root, false), engine::Box::Between({-1, -0.5f, 0}, {6, 0.5f, 1}));
    EXPECT_EQ(CalcBounds(root, true), engine::Box::Between({0.5f, -0.5f, 0}, {6.5f, 0.5f, 1}));
    b.SetActive(false);
    EXPECT_EQ(CalcBounds(root, false), engine::Box::Between({-1, -0.5f, 0}, {1, 0.5f, 0}));
    SetVisualRecursively(root, false);
    EXPECT_FALSE(CalcBounds(root, false));
}

TEST_F(ObjectExtensionsTest, LayersOfACamera) {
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

TEST_F(ObjectExtensionsTest, WhatCamerasSee) {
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
    engine::Display::SetSize(200, 100);
    auto& camera = a.Add<Camera>();
    camera.orthographic = false;
    camera.fieldOfView = 90;
    EXPECT_EQ(GetProjectionExtents(&camera), Vector4(2, 1, 0, 0));
    EXPECT_EQ(GetProjectionExtents(&camera, 1, 1), Vector4(2, 1, 0.02f, 0.02f));
    EXPECT_EQ(GetProjectionExtents(nullptr), Vector4());
    for (int i = 0; i < 16; ++i)
        EXPECT_NEAR(GetProjectionMatrix(&camera).values[i], camera.Projection().values[i], 1e-4f);
}

TEST_F(ObjectExtensionsTest, PointsOnCanvases) {
    auto& world = a.Add<Camera>();
    auto& view = b.Add<Camera>(); // the canvas's own one sees twice as much
    view.size = 10;
    SetPosition(b, {500, 0, 0});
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

TEST_F(ObjectExtensionsTest, PicturesKeepTheirRatio) {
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
