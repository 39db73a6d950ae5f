// Keeps the ratio of width to height of its rectangle.
#pragma once
#include "engine/base/Enumeration.h"
#include "engine/object/Component.h"

namespace engine {

ENUMERATION(AspectMode, int, None, WidthControlsHeight, HeightControlsWidth, FitInParent, EnvelopeParent);

class AspectFitter : public Component {
public:
    AspectMode mode = AspectMode::None;
    float ratio = 1; // width / height

    void SetRatio(float value);
    void SetMode(AspectMode value);
    void Apply(); // now, in this call

    void OnEnable() override;
    void OnSettings() override { OnEnable(); }
};

} // namespace engine
