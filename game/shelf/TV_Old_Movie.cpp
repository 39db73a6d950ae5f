#include "game/shelf/TV_Old_Movie.h"

#include "engine/object/Time.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Shaders.h"

using engine::Camera;

CLASS(TV_Old_Movie, Base<Component>, Member<&TV_Old_Movie::FramePerSecond>, Member<&TV_Old_Movie::Contrast>,
      Member<&TV_Old_Movie::Burn>, Member<&TV_Old_Movie::SceneCut>, Member<&TV_Old_Movie::Fade>);

Held<engine::Material> TV_Old_Movie::material() {
    if (!material_ && engine::ShaderInfo::Find(ShaderName)) material_ = std::make_shared<engine::Material>(ShaderName);
    return material_;
}

void TV_Old_Movie::Start() {
    if (!Owner().Get<Camera>()) SetEnabled(false);
}

void TV_Old_Movie::LateUpdate() {
    auto* camera = Owner().Get<Camera>();
    if (!camera || !material()) return;
    TimeX += engine::Time::Delta();
    if (TimeX > 100) TimeX = 0;
    for (auto [name, value] : {std::pair("_TimeX", TimeX),
                               {"_FramePerSecond", FramePerSecond},
                               {"_Contrast", Contrast},
                               {"_Burn", Burn},
                               {"_SceneCut", SceneCut},
                               {"_Fade", Fade}})
        material_->SetFloat(name, value);
    material_->SetColor("_ScreenResolution", {camera->PixelSize().x, camera->PixelSize().y, 0, 0});
    camera->effect = material_;
}

void TV_Old_Movie::OnDisable() {
    if (auto* camera = Owner().Get<Camera>(); camera && camera->effect == material_) camera->effect = nullptr;
    material_ = nullptr;
}
