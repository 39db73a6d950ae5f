// Shows how much of a scroll view's content is visible, and where. Its handle can be dragged, and a press beside the
// handle moves it there. While all of the content is visible, the bar is hidden and lets taps through.
#pragma once
#include "engine/base/Vector.h"
#include "engine/input/Handlers.h"
#include "engine/object/Component.h"

namespace engine {

class ScrollView;
class UIRect;

class Scrollbar : public Component, public PressHandler, public DragHandler {
public:
    Ref<ScrollView> view; // null: the nearest one above the bar
    Ref<UIRect> handle;   // moves within its parent's rectangle
    bool horizontal = false;
    float shortest = 36; // the handle of a very long list stays large enough to grab

    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnCreate() override;
    void LateUpdate() override;

private:
    // Lengths along the bar. It begins at the top, or at the left.
    struct Extent {
        float hidden = 0;   // the content's length outside the viewport
        float scrolled = 0; // the part of that before the viewport
        float way = 0, handle = 0;

        float HandleStart() const;
    };
    Extent Measure();
    UIRect& Way() const;
    bool PlaceOf(const PointerEvent& event, float& place) const;

    float grip_ = 0; // where the handle is held, from its start
};

} // namespace engine
