// Shows how much of a scroll view's content is seen, and where. Its handle can be dragged, and a press beside the
// handle brings it there. While all of the content is seen, the bar is invisible and lets taps through.
#pragma once
#include "engine/base/Vector.h"
#include "engine/input/Handlers.h"
#include "engine/object/Component.h"

namespace engine {

class ScrollView;
class UIRect;

class Scrollbar : public Component, public PressHandler, public DragHandler {
public:
    Ref<ScrollView> view; // none: the nearest one above the bar
    Ref<UIRect> handle;   // its parent's rectangle is the way it goes
    bool horizontal = false;
    float shortest = 36; // the handle of a very long list stays large enough to be gripped

    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnCreate() override;
    void LateUpdate() override;

private:
    // Lengths along the bar. It begins at the top, or at the left.
    struct Extent {
        float hidden = 0;   // of the content, outside the viewport
        float scrolled = 0; // of the hidden part, before the viewport
        float way = 0, handle = 0;

        float HandleStart() const;
    };
    Extent Measure();
    UIRect& Way() const;
    bool PlaceOf(const PointerEvent& event, float& place) const;

    float grip_ = 0; // where the handle is held, from its start
};

} // namespace engine
