// A canvas that tests touch, and a diary of what the widgets reported.
#pragma once
#include "engine/input/Input.h"
#include "tests/engine/ui/Widgets.h"

struct Touched : UITest {
    engine::SceneObject& canvas = MakeCanvas();
    std::string diary;

    std::string Read() { return std::exchange(diary, ""); }
    void Click(engine::Vector2 at, bool second = false) { // of a double click
        engine::Input::Press(at, engine::PointerButton::Primary, second);
        game.Step(0.02f);
        engine::Input::Release();
        game.Step(0.02f);
    }
};
