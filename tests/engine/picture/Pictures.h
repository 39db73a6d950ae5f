// Draws in memory and compares with stored pictures, which people can look at.
#pragma once
#include "engine/object/Game.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Display.h"
#include "engine/picture/Graphics.h"

#include <gtest/gtest.h>

namespace engine {

struct PictureTest : testing::Test {
    Game game;
    PictureTest() { EXPECT_TRUE(Display::Open(Display::Mode::Offscreen, 160, 100)); }
    ~PictureTest() override { Display::Close(); }

    // One unit is a pixel, and 0, 0 is in the middle of the screen.
    Camera& MakeCamera(float depth = 0);
    Color32 At(int x, int y); // what the last frame shows, from the bottom-left corner
    // Compares the current picture with tests/engine/picture/NAME.png. Other machines may draw edges a little
    // differently, so what counts is the average difference and how many pixels are plainly wrong.
    void ExpectPicture(const std::string& name);
};

} // namespace engine
