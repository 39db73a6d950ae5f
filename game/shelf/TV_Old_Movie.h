// Makes the picture of the camera on the same object look like an old film: brown, flickering and scratched.
#pragma once
#include "engine/picture/Material.h"
#include "game/Common.h"

class TV_Old_Movie : public Component {
public:
    static constexpr const char* ShaderName = "Custom/TV_Old_Movie";

    float FramePerSecond = 15, Contrast = 1, Burn = 0;
    float SceneCut = 1, Fade = 1; // how much it shakes; how strong the whole effect is
    float TimeX = 1;

    Held<engine::Material> material(); // created on first use; null without the shader

    void Start() override;
    void LateUpdate() override;
    void OnDisable() override;

private:
    Held<engine::Material> material_;
};
