#include "tests/engine/picture/Pictures.h"

#include "engine/base/Format.h"
#include "engine/input/WindowEvents.h"
#include "engine/io/Files.h"
#include "engine/object/Class.h"
#include "engine/object/Layers.h"
#include "engine/object/Scene.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/picture/DrawnAhead.h"
#include "engine/picture/GraphicsCard.h"
#include "engine/picture/Patchwork.h"
#include "engine/picture/SpriteRenderer.h"

#include <GLES3/gl3.h>
#include <SDL.h>

#include <cmath>
#include <cstdlib>

using namespace engine;

namespace {

const char* const card = R"(<svg xmlns="http://www.w3.org/2000/svg" width="60" height="40">
    <rect x="2" y="2" width="56" height="36" rx="9" fill="#f2b632" stroke="#5b3a1e" stroke-width="3"/>
    <circle cx="17" cy="14" r="7" fill="#c0392b"/></svg>)";

SpriteRenderer& MakeSprite(Held<Texture> picture, Vector3 place, int order = 0) {
    auto& object = SceneObject::Make("sprite");
    object.GetTransform().SetPosition(place);
    auto& renderer = object.Add<SpriteRenderer>();
    renderer.sprite = Sprite::Packed(std::move(picture), "sprite");
    renderer.sprite->pixelsPerUnit = 1;
    renderer.order = order;
    return renderer;
}

Held<Texture> Block(int width, int height, Color32 color = {255, 255, 255, 255}) {
    return MakeAsset<Texture>("", width, height, std::vector<Color32>(size_t(width * height), color));
}

// Plain rectangles, added as a canvas does it: at one place in the drawing order, from back to front.
struct Board : Component, Drawable {
    int order = 0;
    std::vector<std::pair<Piece, Rect>> shapes;
    std::vector<Mesh> meshes;
    void OnEnable() override { ShowDrawable(); }
    void OnDisable() override { HideDrawable(); }
    void Shape(Rect r, Color color, Piece piece = {}) {
        Mesh mesh;
        Color32 c = color.Bytes();
        mesh.AddQuad({{r.x, r.y, 0}, {0, 0}, c}, {{r.x, r.Max().y, 0}, {0, 1}, c},
                     {{r.Max().x, r.Max().y, 0}, {1, 1}, c}, {{r.Max().x, r.y, 0}, {1, 0}, c});
        shapes.emplace_back(piece, r);
        meshes.push_back(mesh);
    }
    void Draw(Drawing& drawing) override {
        if (!drawing.camera || !drawing.Sees(Owner().Layer())) return;
        for (size_t i = 0; i < shapes.size(); ++i) {
            Piece piece = shapes[i].first;
            piece.mesh = &meshes[i], piece.order = order, piece.place = drawing.PlaceOf(GetTransform());
            drawing.Add(piece);
        }
    }
};
CLASS(Board, Base<Component>);

Board& MakeBoard(int order = 0) {
    auto& board = SceneObject::Make("board").Add<Board>();
    board.order = order;
    return board;
}

const Color32 red{255, 0, 0, 255}, green{0, 255, 0, 255}, blue{0, 0, 255, 255}, behind{51, 102, 153, 255};

// The screen with all of a large picture on it.
std::vector<Color32> ShownSmall(Game& game, Held<Texture> picture) {
    auto& renderer = MakeSprite(std::move(picture), {});
    renderer.sprite->pixelsPerUnit = 5;
    game.Step(0.1f);
    renderer.sprite = nullptr;
    return Graphics::Read();
}

TEST_F(PictureTest, APatchworkLooksLikeItsPixels) {
    const Held<Texture> drawn = Texture::DrawSvg(card, 5);
    const auto rowAt = [&](int y) { return std::span(drawn->Pixels()).subspan(size_t(y) * 300, 300); };
    const auto runs = std::make_shared<PixelRuns>(200, rowAt, PixelRuns::Whole);
    const std::vector<Patchwork::Patch> patches{{runs, 1, 1}, {runs, 400, 250}}; // each across several bands
    const Held<Texture> plain = MakeAsset<Texture>("", 700, 450);
    for (auto& patch : patches) plain->Write(patch.left, patch.bottom, 300, 200, drawn->Pixels().data());
    const Held<Texture> packed = MakeAsset<Patchwork>("", 700, 450, patches);

    MakeCamera();
    const auto expected = ShownSmall(game, plain);
    EXPECT_TRUE(ShownSmall(game, packed) == expected);
    EXPECT_TRUE(packed->Pixels() == plain->Pixels());
}

TEST_F(PictureTest, WhatIsDrawnAheadLooksTheSame) {
    const std::string folder = SCRATCH_DIR "/shown ahead";
    const std::string svg = R"(<svg xmlns="http://www.w3.org/2000/svg" width="700" height="400">
        <circle cx="300" cy="220" r="190" fill="#f2b632" opacity="0.5"/><path d="M0 0L700 300V400z" fill="red"/></svg>)";
    ASSERT_TRUE(CreateFolder(folder + "/sprites") && WriteFile(folder + "/sprites/large.svg", svg));
    MakeCamera();
    const auto atOnce = ShownSmall(game, Texture::DrawSvg(svg));
    ASSERT_NE(At(80, 50), At(0, 0));
    Held<Texture> outlasting;
    {
        const DrawnAhead pictures(folder);
        while (!pictures.Done()) std::this_thread::yield();
        ASSERT_TRUE(DrawnAhead::Find(svg, 1, PixelRuns::Whole));
        EXPECT_TRUE(ShownSmall(game, Texture::DrawSvg(svg)) == atOnce);
        outlasting = Texture::DrawSvg(svg);
    }
    EXPECT_TRUE(ShownSmall(game, outlasting) == atOnce);
}

TEST_F(PictureTest, WhatIsWrittenOnALargeDrawingIsSeen) {
    const Held<Texture> drawn =
        Texture::DrawSvg(R"(<svg xmlns="http://www.w3.org/2000/svg" width="700" height="400"/>)");
    drawn->Write(0, 0, 700, 400, std::vector(700 * 400, blue).data());
    MakeCamera();
    ShownSmall(game, drawn);
    EXPECT_EQ(At(80, 50), blue);
}

// Lines half a pixel wide: at their own size they blend, on a screen twice as large each has a pixel of its own. Beside
// them on the shared texture is a picture that isn't drawn.
TEST_F(PictureTest, DrawingsBecomeSharpOnceTheScreenIsLarge) {
    MakeCamera().size = 375;
    MakeSprite(Block(20, 20, green), {0, 100, 0});
    for (int width : {60, 300}) { // on a shared texture, and by itself
        std::string svg = Format(R"(<svg xmlns="http://www.w3.org/2000/svg" width="{0}" height="20">)", width);
        for (int x = 0; x < width; ++x)
            svg += Format(R"(<rect x="{0}" width="0.5" height="20" fill="#ff0000"/>)", x) +
                   Format(R"(<rect x="{0}.5" width="0.5" height="20" fill="#0000ff"/>)", x);
        MakeSprite(Texture::DrawSvg(svg + "</svg>"), {0, width == 60 ? 0.0f : -100.0f, 0});
    }
    Display::SetSize(1334, 750);
    game.Step(0.1f);
    const Color32 mixed = Graphics::Read()[375 * 1334 + 667];
    EXPECT_TRUE(mixed.r && mixed.b);

    Display::SetSize(2668, 1500);
    game.Run(0.5f, 0.1f);
    const auto shown = Graphics::Read();
    const auto at = [&](int x, int y) { return shown[size_t((750 + y) * 2668 + 1334 + x)]; };
    for (int x = 0; x < 20; ++x) EXPECT_TRUE(at(x, 0) == (x % 2 ? blue : red) && at(x, -200) == at(x, 0)) << x;
    for (int corner : {-20, 19}) EXPECT_EQ(at(corner, 200 + corner), green);
    for (int beside : {-21, 20}) EXPECT_EQ(at(beside, 200), behind);
}

TEST_F(PictureTest, SpritesAreTurnedTintedAndFadedWithoutFringes) {
    MakeCamera();
    auto picture = Texture::DrawSvg(card);
    MakeSprite(picture, {-40, 20, 0});
    MakeSprite(picture, {40, 20, 0}).GetTransform().SetLocalEuler({0, 0, 30});
    MakeSprite(picture, {-40, -25, 0}).color = {0.5f, 1, 0.5f, 1};
    MakeSprite(picture, {40, -25, 0}).color = {1, 1, 1, 0.4f};
    game.Step(0.1f);
    EXPECT_EQ(Graphics::LastFrame().drawCalls, 1);
    ExpectPicture("sprites");
}

TEST_F(PictureTest, AFigureLiesBetweenTwoCanvasesAndTheMaskHidesAll) {
    Camera& camera = MakeCamera();
    MakeBoard(200).Shape({-60, -10, 30, 20}, Color::Blue);
    auto& figure = MakeSprite(Block(100, 10), {0, 0, 0}, 105);
    figure.color = Color::Green;
    MakeBoard(100).Shape({30, -10, 30, 20}, Color::Red);
    for (auto* root : Scene::Active().Roots()) root->SetLayer(LayerUI);
    game.Step(0.1f);
    EXPECT_EQ(At(40, 50), blue); // under canvas 200
    EXPECT_EQ(At(80, 50), green);
    EXPECT_EQ(At(120, 50), green); // over canvas 100
    EXPECT_EQ(At(120, 42), red);
    camera.mask &= ~(1 << LayerUI);
    game.Step(0.1f);
    for (int x : {40, 80, 120}) EXPECT_EQ(At(x, 50), behind);
    EXPECT_EQ(Graphics::LastFrame().drawCalls, 0);
}

TEST_F(PictureTest, OrderIsLayerThenOrderThenDistanceThenPlaceInTheTree) {
    MakeCamera();
    struct {
        int layer, order;
        float z;
    } rows[] = {{0, 0, 0}, {0, 0, 0}, {0, 0, -5}, {0, 1, 5}, {0, 6950, 9}, {1, -1000, 9}};
    std::vector<SpriteRenderer*> all;
    for (auto& row : rows) {
        auto& one = MakeSprite(Block(20, 20), {0, 0, row.z}, row.order);
        one.drawLayer = row.layer;
        all.push_back(&one);
    }
    std::vector<SceneObject*> reversed; // what counts is the order given, not that of creation
    for (size_t top = all.size(); top > 0; --top) {
        for (size_t i = 0; i < all.size(); ++i) all[i]->color = i == top - 1 ? Color::Green : Color::Red;
        game.Step(0.1f);
        EXPECT_EQ(At(80, 50), green) << top - 1;
        if (top > 2) all[top - 1]->Owner().SetActive(false);
        if (top == 2) all[0]->GetTransform().SetAsLast(); // now the first is on top of the second
    }
}

TEST_F(PictureTest, MasksLieInEachOtherAndAFigureCanAskForThem) {
    MakeCamera();
    Board& board = MakeBoard();
    board.Shape({-60, -40, 60, 80}, Color::White, {.role = Piece::OpensMask});
    board.Shape({-80, -10, 160, 20}, Color::Red, {.stencil = 1});
    board.Shape({-40, -60, 200, 120}, Color::White, {.stencil = 1, .role = Piece::OpensMask});
    board.Shape({-80, 0, 160, 30}, Color::Green, {.stencil = 2});
    board.Shape({-40, -60, 200, 120}, Color::White, {.stencil = 1, .role = Piece::ClosesMask});
    board.Shape({-80, -30, 160, 10}, Color::Blue, {.stencil = 1});
    board.Shape({-60, -40, 60, 80}, Color::White, {.role = Piece::ClosesMask});
    board.Shape({50, -50, 10, 100}, Color::Blue);
    auto& figure = MakeSprite(Block(160, 6), {0, 36, 0}, 5);
    Held<Material> own = figure.OwnMaterial();
    EXPECT_TRUE(own->Has("_Stencil") && own->Has("_StencilComp"));
    own->SetFloat("_Stencil", 1), own->SetFloat("_StencilComp", 3);
    game.Step(0.1f);
    ExpectPicture("masks");

    // Upright masks need no stencil as long as nothing else asks for one. Their edges stay where they were.
    board.Shape({-20.4f, -45.5f, 50.3f, 20.7f}, Color::White, {.role = Piece::OpensMask});
    board.Shape({-80, -50, 160, 100}, Color::Red, {.stencil = 1});
    board.Shape({-10, -50, 20, 20}, Color::White, {.stencil = 1, .role = Piece::OpensMask});
    board.Shape({-80, -50, 160, 100}, Color::Green, {.stencil = 2});
    board.Shape({-10, -50, 20, 20}, Color::White, {.stencil = 1, .role = Piece::ClosesMask});
    board.Shape({-20.4f, -45.5f, 50.3f, 20.7f}, Color::White, {.role = Piece::ClosesMask});
    for (size_t inner : {10, 12}) // a triangle isn't a rectangle
        board.meshes[inner].vertices[0] = board.meshes[inner].vertices[1];
    figure.color = {1, 1, 1, 0.001f};
    game.Step(0.1f);
    const auto byStencil = Graphics::Read();
    const int calls = Graphics::LastFrame().drawCalls;
    figure.SetEnabled(false);
    game.Step(0.1f);
    EXPECT_LE(Graphics::LastFrame().drawCalls, calls - 5);
    EXPECT_TRUE(Graphics::Read() == byStencil);
}

TEST_F(PictureTest, WhatLiesBesideItsMaskIsNotDrawn) {
    MakeCamera();
    Board& board = MakeBoard();
    board.Shape({-60, -40, 60, 80}, Color::White, {.role = Piece::OpensMask});
    board.Shape({-10, -10, 20, 20}, Color::Red, {.stencil = 1});
    board.Shape({10, -10, 20, 20}, Color::Red, {.stencil = 1});
    board.Shape({-60, -40, 60, 80}, Color::White, {.role = Piece::ClosesMask});
    board.Shape({10, 20, 20, 20}, Color::Blue);
    game.Step(0.1f);
    EXPECT_EQ(Graphics::LastFrame().pieces, 4);
    EXPECT_EQ(At(75, 50), red);
    EXPECT_EQ(At(100, 80), blue);
}

TEST_F(PictureTest, NothingIsSeenThroughAMaskThatIsGone) {
    constexpr int Other = 15;
    Camera& camera = MakeCamera();
    Board &mask = MakeBoard(), &masked = MakeBoard(1), &end = MakeBoard(2);
    mask.Owner().SetLayer(Other), end.Owner().SetLayer(Other);
    mask.Shape({-40, -40, 80, 80}, Color::White, {.role = Piece::OpensMask});
    mask.meshes[0].vertices[0] = mask.meshes[0].vertices[1]; // not a rectangle, so it needs the stencil buffer
    masked.Shape({-40, -40, 80, 80}, Color::Red, {.stencil = 1});
    end.Shape({-40, -40, 80, 80}, Color::White, {.role = Piece::ClosesMask});
    game.Step(0.1f);
    EXPECT_EQ(At(90, 60), red);
    camera.mask &= ~(1 << Other);
    game.Step(0.1f);
    EXPECT_EQ(At(90, 60), behind);
}

TEST_F(PictureTest, ACameraDrawsIntoATextureThatAnotherShows) {
    constexpr int Other = 15;
    MakeCamera().mask = 1 << LayerDefault;
    Camera& extra = MakeCamera(5); // later in depth, but its picture is ready in time
    extra.target = MakeAsset<Texture>("target", 32, 16);
    extra.size = 8, extra.mask = 1 << Other, extra.background = Color::Clear;
    auto& seen = MakeSprite(Block(16, 8, red), {-8, 4, 0}); // fills the top-left quarter
    seen.Owner().SetLayer(Other);
    auto& shown = SceneObject::Make("shown").Add<SpriteRenderer>();
    shown.sprite = Sprite::Whole(extra.target, "shown");
    shown.sprite->pixelsPerUnit = 0.5f; // 64 x 32 on the screen
    game.Step(0.1f);
    EXPECT_EQ(At(60, 60), red);
    EXPECT_EQ(At(60, 40), behind); // and clear elsewhere
    EXPECT_EQ(At(100, 60), behind);
    extra.target = nullptr;
    shown.sprite = nullptr;
    game.Step(0.1f);
}

TEST_F(PictureTest, CamerasDrawWhereTheirScreenPointsAreAndTheOverlayLiesOverAll) {
    MakeCamera();
    constexpr int Other = 8;
    Camera& second = MakeCamera(1);
    second.viewport = {0.5f, 0, 0.5f, 1};
    second.orthographic = false;
    second.near = 0.1f;
    second.clearing = Camera::DepthOnly;
    second.mask = 1 << Other;
    second.GetTransform().SetPosition({10, 5, -200});
    second.GetTransform().SetLocalEuler({5, -8, 20});
    auto& point = MakeSprite(Block(5, 5), {-15, 12, 40});
    point.Owner().SetLayer(Other);
    point.color = Color::Green;
    struct Overlay : Board {
        void Draw(Drawing& drawing) override {
            if (drawing.camera) return;
            Piece piece = shapes[0].first;
            piece.mesh = &meshes[0];
            drawing.Add(piece);
        }
    };
    SceneObject::Make("overlay").Add<Overlay>().Shape({0, 0, 3, 100}, Color::Red);
    game.Step(0.1f);
    Vector3 pixel = second.WorldToScreen(point.GetTransform().Position());
    ASSERT_TRUE(pixel.x > 82 && pixel.x < 158 && pixel.y > 2 && pixel.y < 98) << ToText(pixel);
    EXPECT_EQ(At(int(pixel.x), int(pixel.y)), green);
    EXPECT_EQ(At(int(pixel.x) + 6, int(pixel.y)), behind); // the first camera's picture stays
    EXPECT_EQ(At(2, 99), red);
    EXPECT_EQ(At(3, 50), behind);
}

TEST_F(PictureTest, BarsOfAThirdOfAPixelAreNotSeen) {
    MakeCamera().viewport = {0.002f, 0.003f, 0.996f, 0.994f};
    game.Step(0.1f);
    for (int x : {0, 159})
        for (int y : {0, 99}) EXPECT_EQ(At(x, y), behind) << x << ' ' << y;
}

TEST_F(PictureTest, AMovedTextureComesInAgainOnTheOtherSide) {
    MakeCamera();
    std::vector<Color32> pixels(400 * 10, red);
    for (size_t i = 0; i < pixels.size(); ++i)
        if (i % 400 < 200) pixels[i] = green;
    auto& strip = MakeSprite(MakeAsset<Texture>("", 400, 10, pixels), {200, 0, 0}); // its left half begins at pixel 80
    game.Step(0.1f);
    EXPECT_EQ(At(120, 50), green);
    strip.OwnMaterial()->SetMainOffset({0.5f, 0});
    game.Step(0.1f);
    EXPECT_EQ(At(120, 50), red);
    strip.OwnMaterial()->SetMainOffset({1, 0});
    game.Step(0.1f);
    EXPECT_EQ(At(120, 50), green);
}

TEST_F(PictureTest, PiecesShareDrawCallsUnlessSomethingLiesBetween) {
    MakeCamera();
    Board& board = MakeBoard();
    auto gray = MakeAsset<Material>("gray", "UI/Default-GrayScale"), twin = gray->Copy();
    for (int i = 0; i < 6; ++i) { // like the cells of a list: a background with something else on it
        board.Shape({float(i * 20) - 60, 0, 18, 18}, Color::Red);
        board.Shape({float(i * 20) - 58, 2, 10, 10}, Color::Green, {.material = i % 2 ? gray.get() : twin.get()});
    }
    game.Step(0.1f);
    EXPECT_EQ(Graphics::LastFrame().drawCalls, 2);
    EXPECT_EQ(At(27, 57), (Color32{135, 135, 135, 255}));
    board.Shape({-80, 4, 160, 4}, Color::Blue);
    board.Shape({-80, 5, 160, 2}, Color::Green, {.material = gray.get()});
    game.Step(0.1f);
    EXPECT_EQ(Graphics::LastFrame().drawCalls, 4);
    EXPECT_EQ(At(27, 55), (Color32{135, 135, 135, 255}));
    EXPECT_EQ(At(27, 54), blue);
}

TEST_F(PictureTest, AFrameIsDrawnOnlyIfItShowsSomethingNew) {
    Camera &camera = MakeCamera(), &inner = MakeCamera(-1);
    inner.target = MakeAsset<Texture>("", 20, 20);
    inner.mask = 0;
    auto& sprite = MakeSprite(Block(30, 30, red), {-40, 0, 0});
    auto& mirror = MakeSprite(inner.target, {40, 0, 0});
    MakeSprite(Block(5, 5), {1000, 0, 0}); // never sent to the card
    auto gray = MakeAsset<Material>("gray", "UI/Default-GrayScale"), text = MakeAsset<Material>("text", "UI/Text");
    const std::vector<Color32> row(30, blue);

    const std::pair<const char*, std::function<void()>> changes[] = {
        {"the first frame", [] {}},
        {"a place", [&] { sprite.GetTransform().SetPosition({-39, 0, 0}); }},
        {"a tint", [&] { sprite.color = Color::Green; }},
        {"a written texture", [&] { sprite.sprite->texture->Write(0, 3, 30, 1, row.data()); }},
        {"another row of it, sent by a look at it",
         [&] {
             sprite.sprite->texture->Write(0, 4, 30, 1, row.data());
             Graphics::Read(sprite.sprite->texture.get());
         }},
        {"a new texture at the old one's place",
         [&] {
             sprite.sprite = nullptr;
             sprite.sprite = Sprite::Packed(Block(30, 30, green), "sprite");
             sprite.sprite->pixelsPerUnit = 1;
         }},
        {"a texture's edges", [&] { sprite.sprite->texture->smooth = false; }},
        {"a material", [&] { sprite.materials = {gray}; }},
        {"its colour", [&] { gray->SetColor("_Color", Color::Red); }},
        {"its offset", [&] { gray->SetMainOffset({0.5f, 0}); }},
        {"its shader", [&] { gray->SetShader("UI/Text"); }},
        {"its keyword", [&] { gray->SetKeyword("OUTLINE_ON", true); }},
        {"what a camera draws into a texture", [&] { inner.background = Color::Red; }},
        {"the ground", [&] { camera.background = Color::Blue; }},
        {"the view", [&] { camera.size = 40; }},
        {"its part of the screen", [&] { camera.viewport.width = 0.9f; }},
        {"an effect", [&] { camera.effect = text; }},
        {"the effect's value", [&] { text->SetFloat("dilate", 0.1f); }},
        {"an order", [&] { sprite.order = 3; }},
        {"a sprite less", [&] { mirror.SetEnabled(false); }},
        {"the screen's size", [] { Display::SetSize(150, 100); }},
        {"a spoilt picture", [] { Graphics::Spoil(); }},
    };
    for (auto& [what, change] : changes) {
        change();
        EXPECT_TRUE(Graphics::DrawFrame()) << what;
        EXPECT_FALSE(Graphics::DrawFrame()) << "after " << what;
    }
}

TEST_F(PictureTest, OnlyWhatHasChangedIsDrawn) {
    MakeCamera();
    const auto picture = Texture::DrawSvg(card);
    for (int i = 0; i < 8; ++i) MakeSprite(picture, {float(i % 4 * 40 - 60), float(i / 4 * 40 - 20), 0}, i);
    MakeSprite(Block(160, 20, {255, 255, 255, 99}), {}, 9);
    auto& moving = MakeSprite(Block(8, 8, red), {}, 4);
    game.Step(0.1f);
    const int all = Graphics::LastFrame().triangles;
    for (int i = 0; i < 20; ++i) {
        moving.GetTransform().SetPosition({float(i) * 1.7f - 20, float(i), 0});
        game.Step(0.1f);
        const auto shown = Graphics::Read();
        EXPECT_LT(Graphics::LastFrame().triangles, all);
        Graphics::Spoil(), Graphics::DrawFrame();
        EXPECT_TRUE(Graphics::Read() == shown) << i;
    }
}

TEST_F(PictureTest, ARealCardDrawsAllOfAFrameOrNothing) {
    setenv("force_gl_renderer", "a card", true); // the driver then says that it is one
    const bool open = Display::Open(Display::Mode::Offscreen, 160, 100);
    unsetenv("force_gl_renderer");
    ASSERT_TRUE(open);
    MakeCamera();
    for (int i = 0; i < 3; ++i) MakeSprite(Block(20, 20), {float(i * 30 - 60), 20, 0});
    auto& moving = MakeSprite(Block(8, 8, red), {});
    for (int i = 0; i < 3; ++i) {
        moving.GetTransform().SetPosition({float(i), 0, 0});
        EXPECT_TRUE(Graphics::DrawFrame());
        EXPECT_EQ(Graphics::LastFrame().triangles, 8);
        EXPECT_FALSE(Graphics::DrawFrame());
    }
}

TEST_F(PictureTest, AFullScreenShowsASmallerPictureEnlarged) {
    Display::Close();
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen"); // a real window, on a display of 1024 x 768
    ASSERT_TRUE(Display::Open(Display::Mode::Window, 1024, 768));
    Display::SetFullScreen(true);
    EXPECT_EQ(Display::Size(), Vector2(1024, 768));
    Display::SetSize(200, 200);
    // Late events of the previous window, and of the full screen.
    for (auto [width, height] : {std::pair(640, 480), {1024, 768}}) {
        Display::WindowChanged(width, height);
        EXPECT_EQ(Display::Size(), Vector2(200, 200));
    }
    EXPECT_EQ(Display::PointAt({512, 192}), Vector2(100, 150));

    MakeCamera();
    MakeSprite(Block(100, 100, red), {50, 50, 0}); // at the top right
    const auto inWindow = [](int x, int y) {
        Color32 pixel;
        glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
        glReadPixels(x, y, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &pixel);
        return pixel;
    };
    game.Step(0.1f);
    EXPECT_EQ(inWindow(520, 390), red);
    EXPECT_EQ(inWindow(890, 760), red);
    EXPECT_EQ(inWindow(500, 390), behind);
    EXPECT_EQ(inWindow(130, 5), behind);
    for (int x : {0, 120, 900, 1020}) EXPECT_EQ(inWindow(x, 700), (Color32{0, 0, 0, 255})) << x;

    Display::SetSize(1024, 768);
    Display::WindowChanged(800, 600); // another display
    EXPECT_EQ(Display::Size(), Vector2(800, 600));
    Display::SetFullScreen(false);
    EXPECT_EQ(Display::Size(), Vector2(1024, 768));
    game.Step(0.1f);
    EXPECT_EQ(inWindow(5, 5), behind);
}

TEST_F(PictureTest, ALargeDrawingHasItsPixelsAlsoAfterTheCardGotThem) {
    MakeCamera();
    const Held<Texture> drawing = Texture::DrawSvg(R"(<svg xmlns="http://www.w3.org/2000/svg" width="300" height="300">
        <rect width="300" height="150" fill="#ff0000"/><rect y="150" width="300" height="150" fill="#00ff00"/></svg>)");
    const std::vector<Color32> before = drawing->Pixels(), row(300, blue);
    auto& sprite = MakeSprite(drawing, {});
    game.Step(0.1f);
    EXPECT_EQ(At(80, 60), red);
    EXPECT_TRUE(drawing->Pixels() == before);
    drawing->Write(0, 160, 300, 1, row.data());
    game.Step(0.1f);
    EXPECT_EQ(At(80, 60), blue);
    EXPECT_EQ(At(80, 61), red);
    EXPECT_EQ(drawing->Pixels()[160 * 300], blue);
    EXPECT_EQ(drawing->Pixels()[161 * 300], red);
    sprite.sprite = nullptr;
}

TEST_F(PictureTest, DistanceFieldTextIsSharpAtEverySizeWithOutlineAndShadow) {
    MakeCamera();
    constexpr int side = 32, reach = 6; // a ring
    auto field = Block(side, side);
    std::vector<Color32> pixels;
    for (int i = 0; i < side * side; ++i) {
        Vector2 off(float(i % side) - 15.5f, float(i / side) - 15.5f);
        float inside = 2.5f - std::abs(off.Length() - 7);
        pixels.push_back({255, 255, 255, uint8_t(std::clamp(0.5f + inside / (2 * reach), 0.0f, 1.0f) * 255)});
    }
    field->Write(0, 0, side, side, pixels.data());
    auto plain = MakeAsset<Material>("plain", "UI/Text"), rich = plain->Copy();
    rich->SetKeyword("OUTLINE_ON", true), rich->SetKeyword("UNDERLAY_ON", true);
    rich->SetFloat("outlineWidth", 0.15f), rich->SetColor("outlineColor", Color(0.1f, 0.1f, 0.1f));
    rich->SetFloat("underlayX", 0.8f), rich->SetFloat("underlayY", -0.8f),
        rich->SetColor("underlayColor", {1, 0, 0, 0.7f});
    Board& board = MakeBoard();
    board.Shape({-80, -40, 80, 80}, Color::White, {.material = plain.get(), .texture = field.get()});
    board.Shape({0, -40, 80, 80}, Color(1, 0.9f, 0.4f), {.material = rich.get(), .texture = field.get()});
    board.Shape({-10, 30, 20, 20}, Color::White, {.material = plain.get(), .texture = field.get()});
    for (auto& mesh : board.meshes)
        for (auto& vertex : mesh.vertices) vertex.extra = {0.5f / reach, 0};
    game.Step(0.1f);
    ExpectPicture("distance_field");
}

TEST_F(PictureTest, TheDeviceMaySleepWhileTheGameAllowsIt) {
    for (bool sleep : {false, true, false}) {
        Game::SetScreenSleep(sleep);
        WindowEvents::Pump();
        EXPECT_EQ(bool(SDL_IsScreenSaverEnabled()), sleep);
    }
}

// Pictures that keep their pixels, pictures that are drawn again from their SVG, and one that only the card has.
TEST_F(PictureTest, WhatIsNoLongerShownLeavesTheCardAndComesBackAsItWas) {
    MakeCamera();
    const std::vector<Color32> row(300, blue);
    const auto runs = std::make_shared<PixelRuns>(20, [&](int) { return std::span(row); }, PixelRuns::Whole);
    const std::string large = R"(<svg xmlns="http://www.w3.org/2000/svg" width="300" height="20">
        <circle cx="150" cy="10" r="9" fill="#c0392b"/></svg>)";
    Camera& inner = MakeCamera();
    inner.target = MakeAsset<Texture>("", 300, 20);
    inner.background = Color::Red, inner.mask = 0;
    const std::vector<Held<Texture>> pictures{
        Block(300, 20, green), Texture::DrawSvg(large),
        MakeAsset<Patchwork>("", 300, 20, std::vector<Patchwork::Patch>{{runs, 0, 0}}), inner.target,
        Texture::DrawSvg(card)};
    std::vector<SpriteRenderer*> sprites;
    for (auto& picture : pictures) sprites.push_back(&MakeSprite(picture, {0, 40 - 20 * float(sprites.size()), 0}));
    game.Step(0.1f);
    inner.SetEnabled(false);
    game.Step(0.1f);
    const auto shown = Graphics::Read();
    const Color32 rows[] = {At(5, 90), At(80, 70), At(5, 50), At(5, 30), At(80, 10)};
    for (auto& color : rows) EXPECT_EQ(std::ranges::count(rows, color), 1);
    const auto onCard = [] {
        return std::ranges::count_if(graphics::card->textures, [](auto& one) { return one.texture != nullptr; });
    };
    const auto all = onCard();

    for (auto* sprite : sprites) sprite->SetEnabled(false);
    game.Run(2, 0.1f);
    Graphics::MakeRoom(0);
    EXPECT_EQ(onCard(), all); // they may be back soon
    game.Run(20, 0.1f);
    Graphics::MakeRoom(0);
    EXPECT_EQ(onCard(), 2); // the screen and what the other camera drew
    for (auto* sprite : sprites) sprite->SetEnabled(true);
    game.Step(0.1f);
    EXPECT_TRUE(Graphics::Read() == shown);
}

TEST_F(PictureTest, ATextureOutlivesTheScreenAndIsSentAgain) {
    MakeCamera();
    auto& sprite = MakeSprite(Block(300, 20, red), {0, 0, 0});
    game.Step(0.1f);
    EXPECT_EQ(At(80, 50), red);
    Display::Close();
    game.Step(0.1f);
    const std::vector<Color32> row(300, green);
    sprite.sprite->texture->Write(0, 10, 300, 1, row.data());
    Display::Open(Display::Mode::Offscreen, 100, 60); // the same camera now sees fewer pixels
    Camera::Main()->size = 30;
    game.Step(0.1f);
    EXPECT_EQ(At(50, 29), red);
    EXPECT_EQ(At(50, 30), green);
    sprite.sprite->texture->Write(0, 12, 300, 1, row.data());
    game.Step(0.1f);
    EXPECT_EQ(At(50, 31), red);
    EXPECT_EQ(At(50, 32), green);
}

} // namespace
