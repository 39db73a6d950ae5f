// An invisible sheet in front of all screens that blocks their taps. It is never on the stack.
#pragma once
#include "game/ui/stack/GUIScreen.h"

#include "engine/tween/Tween.h"

namespace engine {
class Group;
}

namespace TolvanEngine {

class GUIScreen_Overlay : public GUIScreen {
public:
    static constexpr float FadeIntime = 0.5f;

    void BlockRaycast(bool isBlock);
    void FadeIn();
    void FadeOut();

    GUILayerType LayerType() const override { return GUILayerType::Overlay; }
    void OnKeyBack() override {}
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

    Ref<engine::Group> m_CanvasGroup;

private:
    void Fade(float to);

    engine::Tween alphaTween;
    float m_alphaTo = 0;

public:
    using Private = MEMBERS(GUIScreen_Overlay, alphaTween, m_alphaTo);
};

} // namespace TolvanEngine
