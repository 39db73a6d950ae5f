// The flashing marker under the selected unit: one piece for a unit of one cell, four corners for a larger one.
#pragma once
#include "engine/tween/Tween.h"
#include "game/framework/base/BaseMono.h"

#include <array>

class RoleNews;

class CurrentDownMono : public BaseMono {
public:
    void Start() override;
    void ShowCurrent(RoleNews* news);
    void Hide();

    struct Piece {
        Ref<SceneObject> object;
        engine::Tween flashing; // runs only while it is shown
        void Show(bool shown) const;
    };
    Piece downTip;
    std::array<Piece, 4> corners; // "downTip0" to "downTip3"
};
