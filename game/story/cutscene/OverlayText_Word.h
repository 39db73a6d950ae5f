// A clip that fades a word of the tables in and out over the whole picture.
#pragma once
#include "engine/cutscene/CutscenePart.h"
#include "engine/text/TextGraphic.h"
#include "game/framework/utils/Easing.h"

class OverlayText_Word : public engine::CutsceneClip {
public:
    OverlayText_Word() {
        length = 2;
        blendIn = blendOut = 0.25f;
    }

    int wordID = 0;
    std::string text = "none";
    engine::TextAlignment anchor = engine::TextAlignment::Center;
    TolvanEngine::Easing::EasingTypes interpolation = TolvanEngine::Easing::EasingTypes::QuadraticInOut;
    engine::Color color{1, 1, 1, 1};
    float size = 26;
    Vector2 position;

    std::string info() const;
    bool isValid() const;
    bool OnInitialise() override;
    void OnUpdate(float time, float previous) override;
};
