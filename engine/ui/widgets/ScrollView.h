// Shows a part of its content, which a drag moves. Everything on its object that handles drags gets them as well.
#pragma once
#include "engine/base/Enumeration.h"
#include "engine/base/Vector.h"
#include "engine/input/Handlers.h"
#include "engine/object/Component.h"

namespace engine {

class UIRect;

// Past its edges the content stops (clamped), gives way and comes back (elastic), or goes on for ever.
ENUMERATION(ScrollMovement, int, Unrestricted, Elastic, Clamped);

class ScrollView : public Component, public DragHandler {
public:
    Ref<UIRect> viewport; // none: its own rectangle
    Ref<UIRect> content;  // lies below the viewport; its position can be set at any time
    bool horizontal = true, vertical = true;
    ScrollMovement movement = ScrollMovement::Elastic;
    bool inertia = true;         // goes on after the drag
    float deceleration = 0.135f; // the part of its speed that is left after a second
    Vector2 velocity;            // of the content, in units a second; zero stops it

    UIRect& Viewport() const;
    bool Dragging() const { return dragging_; }
    bool Wheel(float notches); // moves it along its direction, never past an edge; false if it stays

    void OnMayDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnCreate() override;
    void OnEnable() override { settled_ = false; }
    void OnDisable() override;
    void LateUpdate() override;

private:
    Vector2 Missing(Vector2 move) const; // how far the content must go back after such a move to fill the viewport
    void Glide(float seconds);

    Vector2 grip_, start_, last_; // the pointer in the viewport, and the content's place, at the drag's beginning
    bool dragging_ = false, settled_ = false;
};

} // namespace engine
