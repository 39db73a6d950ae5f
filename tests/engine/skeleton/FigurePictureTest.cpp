#include "engine/base/Format.h"
#include "engine/content/Assets.h"
#include "engine/io/Files.h"
#include "engine/object/Layers.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/skeleton/FigureGraphic.h"
#include "engine/skeleton/FigureRenderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "tests/engine/picture/Pictures.h"
#include "tests/engine/skeleton/Pup.h"

using namespace engine;

namespace {

const Color32 coat{0, 255, 0, 255}, head{0, 0, 255, 255}, red{255, 0, 0, 255}, behind{51, 102, 153, 255};

SceneObject& MakeCanvas(Camera& camera, int order) {
    auto& object = SceneObject::MakeUI("canvas");
    auto& canvas = object.Add<Canvas>();
    canvas.order = order;
    canvas.camera = &camera;
    canvas.SetMode(CanvasMode::ByCamera);
    object.SetLayer(LayerUI);
    return object;
}

TEST_F(PictureTest, AFigureStandsBetweenTwoCanvasesAndTheMaskHidesAll) {
    Camera& camera = MakeCamera();
    for (int order : {100, 200}) {
        auto& image = SceneObject::MakeUI("image", &MakeCanvas(camera, order));
        image.SetLayer(LayerUI);
        image.Add<Image>().SetColor(Color::Red);
        image.Rect()->SetSizeDelta({order == 100 ? 100.0f : 10.0f, 40});
    }
    MemoryFiles files(pupFiles);
    auto& figure = SceneObject::Make("pup").Add<FigureRenderer>();
    figure.skeleton = files.Load("pup");
    figure.order = 105;
    figure.Owner().SetLayer(LayerUI);
    figure.GetTransform().SetPosition({0, -45, 0});
    figure.GetTransform().SetLocalScale({200, 100, 1}); // one pixel of the drawing is one here, but twice as wide
    game.Step(0.1f);
    EXPECT_EQ(At(80, 50), red);
    EXPECT_EQ(At(70, 45), coat);
    EXPECT_EQ(At(70, 60), head);
    EXPECT_EQ(At(40, 50), red);
    EXPECT_EQ(At(70, 20), coat);

    auto own = figure.materials[0]->Copy(); // drawn with another one in its place
    own->SetColor("_Color", Color::Black);
    figure.Replace(figure.materials[0], own);
    game.Step(0.1f);
    EXPECT_EQ(At(70, 20), Color32(0, 0, 0, 255));
    figure.ClearReplaced();

    camera.mask &= ~(1 << LayerUI);
    game.Step(0.1f);
    for (int x : {40, 70, 80}) EXPECT_EQ(At(x, 50), behind);
}

TEST_F(PictureTest, AFigureOfTheInterfaceMovesAndChangesItsColour) {
    Camera& camera = MakeCamera();
    auto& object = SceneObject::MakeUI("fox", &MakeCanvas(camera, 0));
    object.Rect()->SetPivot({0.5f, 0});
    object.Rect()->SetAnchoredPosition({0, -50});
    auto& figure = object.Add<FigureGraphic>();
    MemoryFiles files(pupFiles);
    figure.skeleton = files.Load("fox");
    game.Step(0.1f);
    EXPECT_EQ(At(80, 20), Color32(255, 128, 0, 255)); // its own coat
    EXPECT_EQ(At(80, 80), head);
    figure.GetTracks().Set(0, "walk", false);
    game.Step(0.5f);
    EXPECT_EQ(At(80, 80), behind); // the head has turned to the left
    EXPECT_EQ(At(50, 50), head);
    figure.GetPose().SetColor({1, 1, 1, 0});
    game.Step(0);
    EXPECT_EQ(At(50, 50), behind);
}

TEST_F(PictureTest, ALargePartThatIsMostlyClearIsDrawnInPieces) {
    MakeCamera();
    std::string drops;
    for (int i = 0; i < 40; ++i) drops += Format("M{0} {1} l-8 26 ", 20 + i * 97 % 560, 10 + i * 61 % 340);
    MemoryFiles files(
        {{"rain.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="600" height="400"><g id="sheet">
        <path fill="none" stroke="#dcf3f8" stroke-width="3" d=")" +
                          drops + R"("/></g></svg>)"},
         {"rain.skeleton", R"({"sharpness": 1, "bones": {"root": "300,200"}, "slots": {"sheet": "root"}})"}});
    auto& figure = SceneObject::Make("rain").Add<FigureRenderer>();
    figure.skeleton = files.Load("rain");
    figure.GetTransform().SetLocalScale({70, 70, 1});
    figure.skeleton->Picture();
    auto& triangles = figure.skeleton->parts[0].triangles;
    const auto pieces = triangles;
    int drawn = 0, different = 0;
    for (int turn = 0; turn < 90; turn += 3) { // at some of these, gaps between the pieces would show
        figure.GetTransform().SetLocalRotation(Quaternion::Euler(0, 0, float(turn)));
        triangles = pieces;
        game.Step(0.1f);
        const auto inPieces = Graphics::Read();
        EXPECT_GT(Graphics::LastFrame().triangles, 40);
        triangles.clear();
        game.Step(0.1f);
        const auto whole = Graphics::Read();
        EXPECT_EQ(Graphics::LastFrame().triangles, 2);
        for (size_t i = 0; i < whole.size(); ++i) {
            const Color32 a = inPieces[i], b = whole[i];
            drawn += b != behind;
            different += std::abs(a.r - b.r) > 2 || std::abs(a.g - b.g) > 2 || std::abs(a.b - b.b) > 2;
        }
    }
    EXPECT_GT(drawn, 10'000);
    EXPECT_EQ(different, 0);
}

TEST_F(PictureTest, FineLinesOfAFigureStayEvenWhenItIsDrawnSmall) {
    MakeCamera();
    std::string lines;
    for (int x = 0; x < 300; ++x) lines += Format("M{0} 0h.5v300h-.5Z", x);
    MemoryFiles files({{"cloth.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="300" height="300"><g id="cloth">
        <rect width="300" height="300" fill="#ffffff"/><path fill="#000000" d=")" +
                                         lines + R"("/></g></svg>)"},
                       {"cloth.skeleton", R"({"bones": {"root": "150,150"}, "slots": {"cloth": "root"}})"}});
    auto& figure = SceneObject::Make("cloth").Add<FigureRenderer>();
    figure.skeleton = files.Load("cloth");
    figure.GetTransform().SetLocalScale({80, 80, 1});
    game.Step(0.1f);
    for (int x = 20; x < 80; ++x) EXPECT_NEAR(At(x, 50).r, 128, 10) << x;
}

// Our own two figures, for people to look at.
TEST_F(PictureTest, TheHeroAndTheEffect) {
    SetFolders({.builtIn = SOURCE_DIR "/content"});
    Camera& camera = MakeCamera();
    camera.size = 1;
    auto show = [](const char* name, const char* animation, float x, float y) {
        auto& figure = SceneObject::Make(name).Add<FigureRenderer>();
        figure.skeleton = Assets::Load<Skeleton>(name);
        figure.animation = animation;
        figure.GetTransform().SetPosition({x, y, 0});
    };
    show("effect", "loop", 0.9f, 0);
    show("hero", "idle1", -0.8f, -0.8f);
    show("hero", "run1", 0.6f, -0.8f);
    game.Step(0.3f);
    ExpectPicture("figures");
}

} // namespace
