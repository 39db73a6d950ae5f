// Keeps its rectangle's ratio of width to height.
#pragma once
#include "engine/base/Enumeration.h"
#include "engine/ui/Layout.h"

namespace engine {

ENUMERATION(AspectMode, int, None, WidthControlsHeight, HeightControlsWidth, FitInParent, EnvelopeParent);

class AspectFitter : public LayoutPart {
public:
    AspectMode mode = AspectMode::None;
    float ratio = 1; // width / height

    void SetRatio(float value);
    void SetMode(AspectMode value);
    void Apply(); // at once
    void Apply(Axis) override { Apply(); }

protected:
    void Watch(Axis axis, std::vector<Seen>& sizes) const override;
};

} // namespace engine
