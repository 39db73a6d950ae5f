#include "game/shelf/TV_Old_Movie.h"

#include "engine/object/Game.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Display.h"
#include "engine/picture/Graphics.h"

#include <gtest/gtest.h>

TEST(OldFilm, TurnsTheCamerasPictureBrownWhileItIsOn) {
    engine::Game game;
    ASSERT_TRUE(engine::Display::Open(engine::Display::Mode::Offscreen, 64, 64));
    auto& camera = SceneObject::Make("camera").Add<engine::Camera>();
    camera.background = {0.2f, 0.6f, 1, 1};
    const auto at = [&](size_t x, size_t y) {
        game.Step(1 / 60.0f);
        return engine::Graphics::Read()[y * 64 + x];
    };
    auto& film = camera.Owner().Add<TV_Old_Movie>();
    const auto middle = at(32, 32), corner = at(1, 1);
    EXPECT_GT(middle.r, middle.b + 20);
    EXPECT_LT(corner.r, middle.r);
    film.SetEnabled(false);
    EXPECT_EQ(at(32, 32).b, 255);
    engine::Display::Close();
}
