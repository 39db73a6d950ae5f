// Sets a number by the place of its handle, from left to right.
#pragma once
#include "engine/input/Handlers.h"
#include "engine/object/Component.h"

namespace engine {

class UIRect;

class Slider : public Component, public PressHandler, public DragHandler {
public:
    float minimum = 0, maximum = 1, value = 0;
    Ref<UIRect> handle; // moves within its parent's rectangle
    Ref<UIRect> fill;   // reaches from the left edge of its parent to the value
    Signal<float> onChanged;

    void SetValue(float to);
    void SetMinimum(float to); // a new bound may change the value, which calls onChanged
    void SetMaximum(float to);

    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override { OnPointerDown(event); }
    void OnCreate() override;
    void OnSettings() override { Show(); }

private:
    void Show();
};

} // namespace engine
