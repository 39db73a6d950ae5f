// The guide's mark on the widget that a step points at. A tap calls "GuideClick" on all components there: the widget
// does what it always does, and this moves the guide on. If the widget goes away untapped, the step is skipped.
#pragma once
#include "game/framework/base/BaseMono.h"

class HighLightShowMono : public BaseMono {
public:
    static constexpr const char* Ring = "ui_eff_rookie";

    int m_currentGuideId = 0;
    Ref<SceneObject> m_eff;
    bool m_click = false;

    void Start() override;
    void GuideClick();
    void OnDestroy() override;
};
