// Sets sizes for its object in the layout, in place of those that its text or image asks for; -1 sets none.
#pragma once
#include "engine/object/Component.h"
#include "engine/ui/Measured.h"

namespace engine {

class LayoutElement : public Component, public Measured {
public:
    bool ignoreLayout = false; // the layout group above skips it
    float minWidth = -1, minHeight = -1;
    float preferredWidth = -1, preferredHeight = -1;
    float flexibleWidth = -1, flexibleHeight = -1;
    int priority = 1;

    void SetPreferredWidth(float value);
    void SetPreferredHeight(float value);
    void SetMinHeight(float value);
    void SetChanged(); // call it after writing a field directly

    float Minimum(Axis axis) const override { return axis == Horizontal ? minWidth : minHeight; }
    float Preferred(Axis axis) const override { return axis == Horizontal ? preferredWidth : preferredHeight; }
    float Flexible(Axis axis) const override { return axis == Horizontal ? flexibleWidth : flexibleHeight; }
    int Priority() const override { return priority; }

    void OnEnable() override { SetChanged(); }
    void OnDisable() override { SetChanged(); }
    void OnSettings() override { SetChanged(); }
};

} // namespace engine
