#include "game/ui/stack/GUIScreen_Overlay.h"

#include "engine/ui/Group.h"
#include "game/framework/core/LogManager.h"

namespace TolvanEngine {

CLASS(GUIScreen_Overlay, Base<GUIScreen>, engine::Kept<GUIScreen_Overlay::Private>,
      KEEPS(GUIScreen_Overlay, m_CanvasGroup), Call<&GUIScreen_Overlay::FadeIn>, Call<&GUIScreen_Overlay::FadeOut>);

void GUIScreen_Overlay::BlockRaycast(bool isBlock) {
    if (m_CanvasGroup) m_CanvasGroup->SetBlocksTaps(isBlock);
}

void GUIScreen_Overlay::FadeIn() { Fade(1); }
void GUIScreen_Overlay::FadeOut() { Fade(0); }

void GUIScreen_Overlay::Fade(float to) {
    if (m_alphaTo == to || m_CanvasGroup->alpha == to) return;
    m_alphaTo = to;
    alphaTween.Kill();
    alphaTween = engine::Tween::Alpha(*m_CanvasGroup, to, FadeIntime).Ease(engine::Ease::Linear);
}

void GUIScreen_Overlay::OnCreate() {
    m_CanvasGroup = &Owner().GetOrAdd<engine::Group>();
    alphaTween = engine::Tween::Alpha(*m_CanvasGroup, 0, 0);
    GUIScreen::OnCreate();
}

void GUIScreen_Overlay::OnEnable() { logger().Log(logtag, "overlay Enable"); }
void GUIScreen_Overlay::OnDisable() { logger().Log(logtag, "overlay Disable"); }

} // namespace TolvanEngine
