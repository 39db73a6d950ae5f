#include "tests/engine/picture/Pictures.h"

#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/picture/SpriteRenderer.h"

using namespace engine;

namespace {

const char* const card = R"(<svg xmlns="http://www.w3.org/2000/svg" width="60" height="40">
    <rect x="2" y="2" width="56" height="36" rx="9" fill="#f2b632" stroke="#5b3a1e" stroke-width="3"/>
    <circle cx="17" cy="14" r="7" fill="#c0392b"/></svg>)";

SpriteRenderer& MakeSprite(const char* svg, Vector3 place) {
    auto& object = SceneObject::Make("sprite");
    object.GetTransform().SetPosition(place);
    auto& renderer = object.Add<SpriteRenderer>();
    renderer.sprite = Sprite::Packed(Texture::Decode(svg), "sprite");
    renderer.sprite->pixelsPerUnit = 1;
    return renderer;
}

TEST_F(PictureTest, SpritesAreTurnedTintedAndFadedWithoutFringes) {
    MakeCamera();
    MakeSprite(card, {-40, 20, 0});
    MakeSprite(card, {40, 20, 0}).GetTransform().SetLocalEuler({0, 0, 30});
    MakeSprite(card, {-40, -25, 0}).color = {0.5f, 1, 0.5f, 1};
    MakeSprite(card, {40, -25, 0}).color = {1, 1, 1, 0.4f};
    game.Step(0.1f);
    EXPECT_EQ(Graphics::LastFrame().drawCalls, 1);
    ExpectPicture("sprites");
}

} // namespace
