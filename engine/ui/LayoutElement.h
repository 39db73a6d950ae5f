// Tells the layout the size of its object, over what its text or image says; -1 says nothing.
#pragma once
#include "engine/object/Component.h"
#include "engine/ui/Measured.h"

namespace engine {

class LayoutElement : public Component, public Measured {
public:
    bool ignoreLayout = false; // the group above leaves it alone
    float minWidth = -1, minHeight = -1;
    float preferredWidth = -1, preferredHeight = -1;
    float flexibleWidth = -1, flexibleHeight = -1;
    int priority = 1;

    void SetPreferredWidth(float value);
    void SetPreferredHeight(float value);
    void SetMinHeight(float value);
    void SetChanged(); // after writing a field directly

    float Minimum(Axis axis) const override { return axis == Horizontal ? minWidth : minHeight; }
    float Preferred(Axis axis) const override { return axis == Horizontal ? preferredWidth : preferredHeight; }
    float Flexible(Axis axis) const override { return axis == Horizontal ? flexibleWidth : flexibleHeight; }
    int Priority() const override { return priority; }

    void OnEnable() override { SetChanged(); }
    void OnDisable() override { SetChanged(); }
    void OnSettings() override { SetChanged(); }
};

} // namespace engine
