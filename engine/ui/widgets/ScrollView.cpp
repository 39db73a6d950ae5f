#include "engine/ui/widgets/ScrollView.h"

#include "engine/input/PointerEvent.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Time.h"
#include "engine/object/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/widgets/Touchable.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace engine {

CLASS(ScrollView, Base<Component>, Implements<DragHandler>, Member<&ScrollView::viewport>, Member<&ScrollView::content>,
      Member<&ScrollView::horizontal>, Member<&ScrollView::vertical>, Member<&ScrollView::movement>,
      Member<&ScrollView::inertia>, Member<&ScrollView::deceleration>, Member<&ScrollView::velocity>);

namespace {
constexpr float stiffness = 12; // of the pull back to the edge
constexpr float notch = 80;     // how far the wheel moves the content

// How far the content moves when pulled `over` past its edge: less and less, and never a full viewport.
float Yield(float over, float viewport) {
    if (viewport <= 0) return 0;
    return std::copysign((1 - 1 / (std::abs(over) * 0.55f / viewport + 1)) * viewport, over);
}
} // namespace

UIRect& ScrollView::Viewport() const { return viewport ? *viewport : *Checked(Owner().Rect()); }

void ScrollView::OnCreate() { MakeTouchable(Owner()); } // so that gaps in the content can be dragged, too
void ScrollView::OnDisable() {
    dragging_ = false;
    velocity = {};
}

Vector2 ScrollView::Missing(Vector2 move) const {
    const UIRect& view = Viewport();
    const Rect area = view.Area();
    const Matrix4 toView = view.WorldToLocal();
    Vector3 corners[4];
    content->WorldCorners(corners);
    constexpr float endless = std::numeric_limits<float>::infinity();
    Vector2 min(endless, endless), max = -min;
    for (Vector3& corner : corners) {
        const Vector2 at = toView.Point(corner).XY();
        min = {std::min(min.x, at.x), std::min(min.y, at.y)};
        max = {std::max(max.x, at.x), std::max(max.y, at.y)};
    }
    auto along = [](float min, float max, float pivot, float from, float to, float move) {
        const float spare = (to - from) - (max - min);
        if (spare > 0) { // small content rests at its pivot's side
            min -= spare * pivot;
            max += spare * (1 - pivot);
        }
        min += move;
        max += move;
        const float back = min > from ? from - min : max < to ? to - max : 0;
        return std::abs(back) < 0.001f ? 0 : back;
    };
    const Vector2 pivot = content->Pivot();
    return {horizontal ? along(min.x, max.x, pivot.x, area.x, area.x + area.width, move.x) : 0,
            vertical ? along(min.y, max.y, pivot.y, area.y, area.y + area.height, move.y) : 0};
}

void ScrollView::OnMayDrag(PointerEvent&) { velocity = {}; } // a touch stops it

void ScrollView::OnBeginDrag(PointerEvent& event) {
    if (event.button != PointerButton::Primary || !content) return;
    dragging_ = Canvas::ScreenToLocal(Viewport(), event.pressPosition, grip_); // it follows the finger exactly
    start_ = last_ = content->AnchoredPosition();
}

void ScrollView::OnDrag(PointerEvent& event) {
    Vector2 at;
    if (!dragging_ || !content || !Canvas::ScreenToLocal(Viewport(), event.position, at)) return;
    const Vector2 now = content->AnchoredPosition();
    Vector2 to = start_ + at - grip_;
    if (!horizontal) to.x = now.x;
    if (!vertical) to.y = now.y;
    if (movement != ScrollMovement::Unrestricted) {
        const Vector2 back = Missing(to - now), size = Viewport().Size();
        to += back;
        if (movement == ScrollMovement::Elastic) to -= Vector2(Yield(back.x, size.x), Yield(back.y, size.y));
    }
    content->SetAnchoredPosition(to);
}

void ScrollView::OnEndDrag(PointerEvent& event) {
    if (event.button == PointerButton::Primary) dragging_ = false;
}

bool ScrollView::Wheel(float notches) {
    // Another drag handler on the object, such as one that snaps to pages, wouldn't notice the wheel.
    const auto follows = [this](Component* other) { return other != this && As<DragHandler>(other); };
    if (!content || dragging_ || std::ranges::any_of(Owner().Components(), follows)) return false;
    Vector2 move = vertical ? Vector2(0, -notches * notch) : Vector2(horizontal ? notches * notch : 0, 0);
    if (movement != ScrollMovement::Unrestricted) move += Missing(move);
    if (std::abs(move.x) + std::abs(move.y) < 0.01f) return false;
    velocity = {};
    content->SetAnchoredPosition(content->AnchoredPosition() + move);
    return true;
}

void ScrollView::LateUpdate() {
    const float seconds = Time::RealDelta();
    // In its first frame the content may not have its size yet.
    if (!content || seconds <= 0 || !std::exchange(settled_, true)) return;
    if (!dragging_) return Glide(seconds);
    const Vector2 now = content->AnchoredPosition();
    if (inertia) velocity += ((now - last_) / seconds - velocity) * std::min(1.0f, seconds * 10);
    last_ = now;
}

void ScrollView::Glide(float seconds) {
    const Vector2 back = movement == ScrollMovement::Unrestricted ? Vector2() : Missing({});
    if (back.SameKey({}) && velocity.SameKey({})) return;
    const float slower = std::pow(std::clamp(deceleration, 0.0f, 1.0f), seconds);
    auto along = [&](float back, float& speed) {
        if (back != 0 && movement == ScrollMovement::Elastic) { // a spring that never overshoots
            const float pull = speed - stiffness * back, fade = std::exp(-stiffness * seconds);
            const float left = (-back + pull * seconds) * fade;
            speed = (speed - stiffness * pull * seconds) * fade;
            if (std::abs(left) < 0.05f && std::abs(speed) < 1) {
                speed = 0;
                return back;
            }
            return left + back;
        }
        speed = inertia ? speed * slower : 0;
        if (std::abs(speed) < 1) speed = 0;
        return speed * seconds;
    };
    Vector2 move(along(back.x, velocity.x), along(back.y, velocity.y));
    if (!horizontal) move.x = velocity.x = 0;
    if (!vertical) move.y = velocity.y = 0;
    if (movement == ScrollMovement::Clamped) {
        const Vector2 edge = Missing(move);
        if (edge.x != 0) velocity.x = 0;
        if (edge.y != 0) velocity.y = 0;
        move += edge;
    }
    content->SetAnchoredPosition(content->AnchoredPosition() + move);
}

} // namespace engine
