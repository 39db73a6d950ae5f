#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/picture/SpriteRenderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/Mask.h"
#include "tests/engine/picture/Pictures.h"

using namespace engine;

namespace {

const char* const frame = R"(<svg xmlns="http://www.w3.org/2000/svg" width="24" height="24">
    <rect x="1" y="1" width="22" height="22" rx="8" fill="#fff3d6" stroke="#8a5a2b" stroke-width="2"/></svg>)";
const char* const star = R"(<svg xmlns="http://www.w3.org/2000/svg" width="20" height="20">
    <path d="M10 1 L13 7 L19 8 L14.5 12.5 L16 19 L10 15.5 L4 19 L5.500 12.5 L1 8 L7 7 Z" fill="#e2574c"/></svg>)";

// Two canvases in front of a camera, and between them a sprite of the world.
TEST_F(PictureTest, ImagesInEveryModeOnCanvasesWithASpriteBetweenThem) {
    Display::SetSize(160, 100);
    Camera& camera = MakeCamera();
    auto canvas = [&](int order) -> SceneObject& {
        auto& object = SceneObject::MakeUI("canvas");
        auto& one = object.Add<Canvas>();
        one.order = order;
        one.camera = &camera;
        one.SetMode(CanvasMode::ByCamera);
        return object;
    };
    auto image = [](SceneObject& parent, Held<Sprite> sprite, Rect area) -> Image& {
        auto& object = SceneObject::MakeUI("image", &parent);
        object.Rect()->SetAnchors({0, 0}, {0, 0});
        object.Rect()->SetPivot({0, 0});
        object.Rect()->SetAnchoredPosition(area.Min());
        object.Rect()->SetSizeDelta(area.Size());
        object.Add<Image>().SetSprite(sprite);
        return *object.Get<Image>();
    };
    auto box = Sprite::Packed(Texture::DrawSvg(frame), "frame"), icon = Sprite::Packed(Texture::DrawSvg(star), "star");
    box->border = {9, 9, 9, 9};
    icon->pixelsPerUnit = 1;

    SceneObject &back = canvas(100), &front = canvas(200);
    Image& panel = image(back, box, {4, 4, 100, 92});
    panel.SetMode(ImageMode::Sliced);
    auto& grid = SceneObject::MakeUI("grid", &panel.Owner());
    grid.Rect()->Stretch();
    auto& cells = grid.Add<GridLayout>();
    cells.cellSize = {20, 20}, cells.spacing = {5, 5}, cells.padding = {10, 10, 10, 10};
    for (int i = 0; i < 9; ++i) {
        Image& one = image(grid, icon, {});
        one.SetMode(i ? ImageMode::Filled : ImageMode::Simple);
        one.fillMethod = FillMethod(i % 3);
        one.fillReversed = i > 5;
        one.SetFill(0.7f);
    }
    image(back, icon, {108, 50, 48, 46}).SetMode(ImageMode::Tiled);

    auto& figure = SceneObject::Make("figure").Add<SpriteRenderer>();
    figure.sprite = icon;
    figure.order = 105;
    figure.GetTransform().SetLocalScale({3, 3, 1});
    figure.GetTransform().SetPosition({40, 0, 0});

    Image& window = image(front, box, {104, 4, 52, 36}); // shows only what is within its rounded corners
    window.Owner().Add<Mask>();
    image(window.Owner(), nullptr, {-10, -10, 80, 25}).SetColor({0.2f, 0.5f, 0.3f, 1});
    image(window.Owner(), icon, {35, 15, 30, 30});
    Image& veil = image(front, nullptr, {0, 0, 60, 30});
    veil.SetColor(Color::Blue);
    veil.Owner().Add<Group>().SetAlpha(0.3f);

    game.Step(0.1f);
    EXPECT_LE(Graphics::LastFrame().drawCalls, 9);
    ExpectPicture("images");
}

} // namespace
