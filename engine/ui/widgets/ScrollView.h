// Shows a part of its content, which can be dragged. Other drag handlers on its object get the drags as well.
#pragma once
#include "engine/base/Enumeration.h"
#include "engine/base/Vector.h"
#include "engine/input/Handlers.h"
#include "engine/object/Component.h"

namespace engine {

class UIRect;

// At its edges the content stops (clamped), gives way and springs back (elastic), or moves on without limit.
ENUMERATION(ScrollMovement, int, Unrestricted, Elastic, Clamped);

class ScrollView : public Component, public DragHandler {
public:
    Ref<UIRect> viewport; // null: its own rectangle
    Ref<UIRect> content;  // below the viewport in the tree; its position can be set at any time
    bool horizontal = true, vertical = true;
    ScrollMovement movement = ScrollMovement::Elastic;
    bool inertia = true;         // keeps moving after the drag
    float deceleration = 0.135f; // the fraction of its speed left after a second
    Vector2 velocity;            // of the content, in units per second; zero stops it

    UIRect& Viewport() const;
    bool Dragging() const { return dragging_; }
    bool Wheel(float notches); // scrolls along its direction, never past an edge; false if it doesn't move

    void OnMayDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnCreate() override;
    void OnEnable() override { settled_ = false; }
    void OnDisable() override;
    void LateUpdate() override;

private:
    Vector2 Missing(Vector2 move) const; // how far the content must move back after `move` to fill the viewport
    void Glide(float seconds);

    Vector2 grip_, start_, last_; // where the drag began: the pointer, the content; the content a frame ago
    bool dragging_ = false, settled_ = false;
};

} // namespace engine
