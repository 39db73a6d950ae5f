// Gives its rectangle the size that its content asks for.
#pragma once
#include "engine/base/Enumeration.h"
#include "engine/ui/Layout.h"

namespace engine {

ENUMERATION(Fit, int, Unconstrained, Minimum, Preferred);

class SizeFitter : public LayoutPart {
public:
    Fit horizontal = Fit::Unconstrained, vertical = Fit::Unconstrained;

    void SetHorizontal(Fit value);
    void SetVertical(Fit value);
    void ApplyHorizontal(); // at once
    void ApplyVertical();
    void Apply(Axis axis) override;
};

} // namespace engine
