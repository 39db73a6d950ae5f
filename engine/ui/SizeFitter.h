// Gives its rectangle the size its content asks for.
#pragma once
#include "engine/base/Enumeration.h"
#include "engine/object/Component.h"
#include "engine/ui/Measured.h"

namespace engine {

ENUMERATION(Fit, int, Unconstrained, Minimum, Preferred);

class SizeFitter : public Component {
public:
    Fit horizontal = Fit::Unconstrained, vertical = Fit::Unconstrained;

    void SetHorizontal(Fit value);
    void SetVertical(Fit value);
    void ApplyHorizontal(); // now, in this call
    void ApplyVertical();
    void Apply(Axis axis);

    void OnEnable() override;
    void OnSettings() override { OnEnable(); }
};

} // namespace engine
