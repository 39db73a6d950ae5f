#include "engine/object/Class.h"
#include "engine/ui/CanvasPicture.h"
#include "engine/ui/EmptyTap.h"
#include "engine/ui/Group.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/Mask.h"
#include "tests/engine/ui/Widgets.h"

using namespace engine;

namespace {

struct Hole : Component, TapFilter { // lets everything pass on its right side
    bool TakesTap(Vector2 point) const override { return point.x < 300; }
};
CLASS(Hole, Base<Component>, Implements<TapFilter>);

struct Canvases : UITest {
    static std::string Touched(Vector2 point) {
        std::string names;
        for (Graphic* graphic : GraphicsAt(point)) names += graphic->Name() + " ";
        EXPECT_EQ(GraphicAt(point) ? GraphicAt(point)->Name() + " " : "", names.substr(0, names.find(' ') + 1));
        return names;
    }
    static std::vector<Piece> Pieces(const Camera* camera = nullptr) {
        Drawing drawing(camera);
        drawing.Collect();
        return drawing.pieces;
    }
    Camera& MakeCamera() {
        Camera& camera = SceneObject::Make("camera").Add<Camera>();
        camera.GetTransform().SetPosition({20, 30, -50});
        return camera;
    }
};

TEST_F(Canvases, TheReferenceResolutionAlwaysFitsIn) {
    struct {
        int width, height;
        Vector2 expected;
    } cases[] = {
        {1334, 750, {1334, 750}}, {1024, 768, {1334, 1000.5f}}, {2668, 1500, {1334, 750}}, {1500, 750, {1500, 750}}};
    SceneObject& canvas = MakeCanvas();
    SceneObject& full = SceneObject::MakeUI("full", &canvas);
    full.Rect()->Stretch();
    for (auto& one : cases) {
        Display::SetSize(one.width, one.height);
        game.Step(0.1f); // takes effect in the same frame
        EXPECT_EQ(canvas.Rect()->Size(), one.expected);
        Vector3 corners[4];
        full.Rect()->WorldCorners(corners);
        EXPECT_LT(Distance(corners[0], Vector3(0, 0)), 0.001f);
        EXPECT_LT(Distance(corners[2], Vector3(float(one.width), float(one.height))), 0.001f);
    }
}

TEST_F(Canvases, ByCameraItFillsTheView) {
    for (bool orthographic : {true, false}) {
        Camera& camera = MakeCamera();
        camera.orthographic = orthographic;
        SceneObject& canvas = MakeCanvas();
        canvas.Get<Canvas>()->SetMode(CanvasMode::ByCamera);
        canvas.Get<Canvas>()->SetCamera(&camera);
        SceneObject& corner = Put(canvas, "corner", {0, 0, 200, 100}).Owner();
        game.Step(0.1f);
        Vector3 corners[4];
        corner.Rect()->WorldCorners(corners);
        EXPECT_LT(Distance(camera.WorldToScreen(corners[0]), Vector3(0, 0, 100)), 0.01f);
        EXPECT_LT(Distance(camera.WorldToScreen(corners[2]), Vector3(200, 100, 100)), 0.01f);
        Vector2 local;
        ASSERT_TRUE(Canvas::ScreenToLocal(*corner.Rect(), {50, 60}, local));
        EXPECT_LT(Distance(local, Vector2(50, 60)), 0.01f);
        EXPECT_EQ(Touched({50, 60}), "corner ");
        DestroyNow(&canvas);
    }
}

TEST_F(Canvases, TheTopmostGraphicIsTouched) {
    SceneObject &low = MakeCanvas("low", 100), &high = MakeCanvas("high", 200);
    Put(low, "back", {0, 0, 500, 500});
    Put(low, "front", {100, 100, 100, 100});
    EXPECT_EQ(Touched({150, 150}), "front back ");
    EXPECT_EQ(Touched({250, 150}), "back ");
    EXPECT_EQ(Touched({600, 600}), "");
    Graphic& cover = Put<EmptyTap>(high, "cover", {0, 0, 1334, 750});
    EXPECT_EQ(Touched({150, 150}), "cover front back ");
    high.Get<Canvas>()->SetOrder(50);
    EXPECT_EQ(Touched({150, 150}), "front back cover ");
    high.Get<TapTester>()->SetEnabled(false);
    EXPECT_EQ(Touched({600, 600}), "");
    high.Get<TapTester>()->SetEnabled(true);
    cover.takesTaps = false;
    EXPECT_EQ(Touched({600, 600}), "");
    low.Find("back")->SetActive(false);
    EXPECT_EQ(Touched({150, 150}), "front ");
    low.Find("front")->Get<Image>()->SetEnabled(false);
    EXPECT_EQ(Touched({150, 150}), "");
}

TEST_F(Canvases, EveryGraphicHearsThatItIsToBeDrawnAnew) {
    SceneObject& canvas = MakeCanvas();
    Image& image = Put(canvas, "image", {0, 0, 10, 10});
    image.GetMesh();
    image.color = {1, 0, 0, 1}; // written directly
    EXPECT_EQ(image.Owner().Send("SetAllDirty"), 1);
    EXPECT_EQ(image.GetMesh().vertices[0].color, Color32(255, 0, 0, 255));
}

TEST_F(Canvases, ANestedCanvasTakesAnOrderAndTapsOfItsOwn) {
    SceneObject& canvas = MakeCanvas("root", 10);
    SceneObject& panel = Put(canvas, "panel", {0, 0, 400, 400}).Owner();
    Put(panel, "button", {0, 0, 100, 100});
    Put(canvas, "later", {0, 0, 400, 400});
    EXPECT_EQ(Touched({50, 50}), "later button panel ");
    auto& nested = panel.Add<Canvas>();
    EXPECT_EQ(Touched({50, 50}), "later ") << "without a tester it takes no taps";
    panel.Add<TapTester>();
    EXPECT_EQ(Touched({50, 50}), "later button panel ") << "without an order of its own it stays in its place";
    nested.SetOverrideSorting(true);
    nested.SetOrder(11);
    EXPECT_EQ(Touched({50, 50}), "button panel later ");
    EXPECT_EQ(Pieces().size(), 2);
    EXPECT_EQ(Pieces().back().order, 11);
    canvas.Get<Canvas>()->SetEnabled(false);
    EXPECT_EQ(Touched({50, 50}), "");
    EXPECT_TRUE(Pieces().empty());
}

TEST_F(Canvases, ANestedCanvasKeepsItsPlaceWhenItsScreenIsHungInLate) {
    SceneObject& screen = SceneObject::MakeUI("screen");
    SceneObject& part = Put(screen, "part", {10, 20, 30, 40}).Owner();
    part.Add<Canvas>().SetOverrideSorting(true);
    game.Step(0.1f);
    screen.GetTransform().SetParent(&MakeCanvas().GetTransform(), false);
    EXPECT_EQ(Places(screen), "10,40,30,40"); // of 100 x 100
    game.Step(0.1f);
    EXPECT_EQ(Places(screen), "10,40,30,40");
}

TEST_F(Canvases, GroupsMasksAndFiltersDecideAboutTaps) {
    SceneObject& canvas = MakeCanvas();
    SceneObject& outer = Put(canvas, "outer", {0, 0, 400, 400}).Owner();
    SceneObject& inner = Put(outer, "inner", {0, 0, 800, 100}).Owner();
    EXPECT_EQ(Touched({500, 50}), "inner ");
    auto& mask = outer.Add<Mask>();
    EXPECT_EQ(Touched({500, 50}), "");
    EXPECT_EQ(Touched({350, 50}), "inner outer ");
    mask.SetShowGraphic(false);
    EXPECT_EQ(Touched({350, 50}), "inner outer ") << "a list catches drags with the shape of its mask";
    auto& group = outer.Add<Group>();
    group.SetAlpha(0);
    EXPECT_EQ(Touched({350, 50}), "inner outer ");
    group.SetBlocksTaps(false);
    EXPECT_EQ(Touched({350, 50}), "");
    auto& own = inner.Add<Group>();
    EXPECT_EQ(Touched({350, 50}), "");
    own.ignoresAbove = true;
    EXPECT_EQ(Touched({350, 50}), "inner ");
    group.SetEnabled(false);
    canvas.Add<Hole>();
    EXPECT_EQ(Touched({350, 50}), "");
    EXPECT_EQ(Touched({250, 50}), "inner outer ");
}

struct LooksOnLeaving : Component {
    void OnDisable() override { GraphicsAt({50, 50}); }
};
CLASS(LooksOnLeaving, Base<Component>);

TEST_F(Canvases, WhatWasSeenWhileItWasBeingDestroyedIsForgotten) {
    SceneObject& canvas = MakeCanvas();
    Put(canvas, "button", {0, 0, 100, 100}).Owner().Add<LooksOnLeaving>();
    Destroy(canvas.Find("button"));
    game.Step(0.1f);
    EXPECT_EQ(Touched({50, 50}), "");
}

// ---- what is drawn
TEST_F(Canvases, OnlyWhatTheCameraSeesIsDrawn) {
    Camera& camera = MakeCamera();
    SceneObject& canvas = MakeCanvas();
    canvas.Get<Canvas>()->camera = &camera;
    canvas.Get<Canvas>()->SetMode(CanvasMode::ByCamera);
    Put(canvas, "a", {0, 0, 10, 10}).Owner().SetLayer(5);
    Put(canvas, "b", {20, 0, 10, 10}).Owner().SetLayer(9);
    EXPECT_EQ(Pieces(&camera).size(), 2);
    EXPECT_EQ(Pieces().size(), 0);
    camera.mask = ~(1 << 5);
    EXPECT_EQ(Pieces(&camera).size(), 1);
    canvas.Find("b")->SetLayer(5);
    EXPECT_EQ(Pieces(&camera).size(), 0);
}

TEST_F(Canvases, GraphicsOfOneKindAreDrawnTogetherUnlessSomethingLiesBetween) {
    SceneObject& canvas = MakeCanvas();
    auto icon = Sprite::Whole(MakeAsset<Texture>("t", 4, 4), "icon");
    for (int i = 0; i < 40; ++i) { // a list of cells with an icon on a plain ground
        Image& cell = Put(canvas, "cell", {0, float(i) * 10, 100, 10});
        Put(cell.Owner(), "icon", {0, 0, 10, 10}).SetSprite(icon);
    }
    auto pieces = Pieces();
    ASSERT_EQ(pieces.size(), 2);
    EXPECT_EQ(pieces[0].mesh->vertices.size(), 160);
    EXPECT_EQ(pieces[1].texture, icon->texture.get());
    Put(canvas, "cover", {0, 0, 5, 5}); // plain again, but over an icon
    EXPECT_EQ(Pieces().size(), 3);
    for (int i = 0; i < 40; ++i) Put(canvas.Child(i), "badge", {5, 0, 10, 10}); // so are these, each in its cell
    EXPECT_EQ(Pieces().size(), 3);
}

TEST_F(Canvases, AMaskEnclosesWhatLiesBelowIt) {
    SceneObject& canvas = MakeCanvas();
    Image& window = Put(canvas, "window", {0, 0, 100, 100});
    window.Owner().Add<Mask>();
    Put(window.Owner(), "inside", {50, 50, 100, 100});
    Put(canvas, "after", {0, 0, 10, 10});
    const auto roles = [] {
        std::string all;
        for (auto& piece : Pieces()) all += "DOC"[piece.role] + std::to_string(piece.stencil) + " ";
        return all;
    };
    EXPECT_EQ(roles(), "O0 D1 C0 D0 ");
    window.SetMode(ImageMode::Filled);
    window.SetFill(0); // it has no shape now
    EXPECT_EQ(roles(), "O0 D1 C0 D0 ");
}

TEST_F(Canvases, GroupsFadeWhatLiesBelowThem) {
    SceneObject& canvas = MakeCanvas();
    SceneObject& panel = Put(canvas, "panel", {0, 0, 100, 100}).Owner();
    canvas.Add<Group>().SetAlpha(0.5f);
    auto& group = panel.Add<Group>();
    group.SetAlpha(0.5f);
    EXPECT_EQ(Pieces()[0].mesh->vertices[0].color.a, 64);
    group.SetAlpha(1);
    EXPECT_EQ(Pieces()[0].mesh->vertices[0].color.a, 128);
    group.SetAlpha(0);
    EXPECT_TRUE(Pieces().empty());
}

TEST_F(Canvases, NothingIsLaidOutOrMeshedUnlessItHasChanged) {
    SceneObject& canvas = MakeCanvas();
    SceneObject& list = Put(canvas, "list", {0, 0, 500, 700}).Owner();
    list.Add<VerticalLayout>();
    for (int i = 0; i < 20; ++i) Put(list, "cell", {0, 0, 10, 10});
    Camera& camera = MakeCamera(); // something in the world always moves
    auto frame = [&] {
        auto before = Layout::counts;
        camera.GetTransform().SetPosition(camera.GetTransform().Position() + Vector3(1, 0));
        game.Step(0.1f);
        Pieces();
        auto& now = Layout::counts;
        return std::vector{now.layouts - before.layouts, now.lists - before.lists, now.meshes - before.meshes,
                           now.batches - before.batches};
    };
    EXPECT_EQ(frame()[2], 21);
    EXPECT_EQ(frame(), std::vector({0, 0, 0, 0}));
    list.Child(3).Get<Image>()->SetColor(Color::Red);
    EXPECT_EQ(frame(), std::vector({0, 0, 1, 1}));
    list.Rect()->SetAnchoredPosition({100, 0}); // all move, none changes
    EXPECT_EQ(frame(), std::vector({0, 0, 0, 1}));
    list.Child(3).Rect()->SetSize({10, 20});
    EXPECT_EQ(frame(), std::vector({1, 0, 1, 1}));
    canvas.Get<Canvas>()->SetMode(CanvasMode::InWorld);
    frame();
    canvas.GetTransform().SetPosition({3, 4, 5}); // with everything on it
    EXPECT_EQ(frame(), std::vector({0, 0, 0, 0}));
}

// ---- images
struct Images : UITest {
    SceneObject& canvas = MakeCanvas();
    Held<Sprite> sprite = Sprite::Whole(MakeAsset<Texture>("t", 40, 20), "s");
    // Area of all triangles, and the corners around all positions and texture coordinates.
    static std::string Shape(Image& image) {
        const Mesh& mesh = image.GetMesh();
        float area = 0;
        Vector2 low(1e9f, 1e9f), high(-1e9f, -1e9f);
        for (size_t i = 0; i < mesh.indices.size(); i += 3) {
            Vector3 a = mesh.vertices[mesh.indices[i]].position, b = mesh.vertices[mesh.indices[i + 1]].position;
            Vector3 c = mesh.vertices[mesh.indices[i + 2]].position;
            area += std::abs(Cross(b - a, c - a).z) / 2;
        }
        for (auto& v : mesh.vertices) {
            low = {std::min(low.x, v.position.x), std::min(low.y, v.position.y)};
            high = {std::max(high.x, v.position.x), std::max(high.y, v.position.y)};
        }
        auto n = [](float v) { return std::to_string(int(std::lround(v))); };
        if (mesh.Empty()) return "nothing";
        return n(area) + " in " + n(low.x) + "," + n(low.y) + " " + n(high.x) + "," + n(high.y) + " by " +
               std::to_string(mesh.indices.size() / 3);
    }
};

TEST_F(Images, EachModeCoversItsPart) {
    struct {
        const char* what;
        void (*set)(Image&);
        const char* expected;
    } cases[] = {
        {"simple", [](Image&) {}, "10000 in 0,0 100,100 by 2"},
        {"aspect", [](Image& i) { i.keepAspect = true; }, "5000 in 0,0 100,50 by 2"},
        {"mirrored", [](Image& i) { i.mirrorAt = MirrorSide::Left; }, "20000 in -100,0 100,100 by 4"},
        {"sliced", [](Image& i) { i.mode = ImageMode::Sliced; }, "10000 in 0,0 100,100 by 18"},
        {"frame", [](Image& i) { i.mode = ImageMode::Sliced, i.fillCenter = false; }, "3600 in 0,0 100,100 by 16"},
        {"tiled", [](Image& i) { i.mode = ImageMode::Tiled; }, "10000 in 0,0 100,100 by 30"},
        {"bar", [](Image& i) { i.SetFill(0.3f); }, "10000 in 0,0 100,100 by 2"},
        {"left", [](Image& i) { i.mode = ImageMode::Filled, i.SetFill(0.3f); }, "3000 in 0,0 30,100 by 2"},
        {"right", [](Image& i) { i.mode = ImageMode::Filled, i.fillReversed = true, i.SetFill(0.3f); },
         "3000 in 70,0 100,100 by 2"},
        {"up", [](Image& i) { i.mode = ImageMode::Filled, i.fillMethod = FillMethod::Vertical, i.SetFill(0.3f); },
         "3000 in 0,0 100,30 by 2"},
        {"none", [](Image& i) { i.mode = ImageMode::Filled, i.SetFill(0); }, "nothing"},
        {"quarter", [](Image& i) { i.mode = ImageMode::Filled, i.fillMethod = FillMethod::Radial, i.SetFill(0.25f); },
         "2500 in 50,50 100,100 by 2"},
        {"half",
         [](Image& i) {
             i.mode = ImageMode::Filled, i.fillMethod = FillMethod::Radial, i.fillReversed = true, i.SetFill(0.5f);
         },
         "5000 in 0,0 50,100 by 3"},
        {"most", [](Image& i) { i.mode = ImageMode::Filled, i.fillMethod = FillMethod::Radial, i.SetFill(0.875f); },
         "8750 in 0,0 100,100 by 4"},
    };
    sprite->border = {10, 10, 10, 10};
    for (auto& one : cases) {
        Image& image = Put(canvas, one.what, {0, 0, 100, 100});
        image.SetSprite(sprite);
        one.set(image);
        EXPECT_EQ(Shape(image), one.expected) << one.what;
    }
}

TEST_F(Images, ASpriteGivesItsSize) {
    Image& image = Put(canvas, "image", {0, 0, 100, 100});
    image.SetSprite(sprite);
    image.SetNativeSize();
    EXPECT_EQ(image.Rect().Size(), Vector2(40, 20));
    EXPECT_EQ(Shape(image), "800 in 0,0 40,20 by 2"); // the mesh follows the rectangle
}

} // namespace
