#include "engine/ui/widgets/Scrollbar.h"

#include "engine/input/PointerEvent.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/widgets/ScrollView.h"
#include "engine/ui/widgets/Touchable.h"

#include <algorithm>

namespace engine {

CLASS(Scrollbar, Base<Component>, Implements<PressHandler>, Implements<DragHandler>, Member<&Scrollbar::view>,
      Member<&Scrollbar::handle>, Member<&Scrollbar::horizontal>, Member<&Scrollbar::shortest>);

void Scrollbar::OnCreate() {
    MakeTouchable(Owner());
    Group& group = Owner().GetOrAdd<Group>(); // hidden until the content has been measured
    group.SetAlpha(0);
    group.SetBlocksTaps(false);
}

UIRect& Scrollbar::Way() const { return *Checked(handle->Parent()->Owner().Rect()); }

float Scrollbar::Extent::HandleStart() const { return (way - handle) * std::clamp(scrolled / hidden, 0.0f, 1.0f); }

Scrollbar::Extent Scrollbar::Measure() {
    if (!view) view = Owner().GetInParents<ScrollView>();
    if (!view || !view->content || !handle) return {};
    const UIRect &viewport = view->Viewport(), &content = *view->content;
    auto inViewport = [&](Vector2 point) { return viewport.ToLocal(content.ToWorld(Vector3(point.x, point.y, 0))); };
    const Vector3 min = inViewport(content.Area().Min()), max = inViewport(content.Area().Max());
    const Rect area = viewport.Area();
    const float all = horizontal ? max.x - min.x : max.y - min.y, seen = horizontal ? area.width : area.height;
    const float way = horizontal ? Way().Size().x : Way().Size().y;
    if (!(all - seen >= 1) || way <= 0) return {};
    return {.hidden = all - seen,
            .scrolled = horizontal ? area.x - min.x : max.y - area.Max().y,
            .way = way,
            .handle = std::clamp(way * seen / all, std::min(shortest, way / 2), way)};
}

void Scrollbar::LateUpdate() {
    const Extent extent = Measure();
    const bool needed = extent.hidden > 0;
    Group& group = Owner().GetOrAdd<Group>();
    group.SetAlpha(needed ? 1 : 0);
    group.SetBlocksTaps(needed);
    if (!needed) return;
    const float from = extent.HandleStart() / extent.way, to = from + extent.handle / extent.way;
    if (horizontal)
        handle->SetAnchors({from, 0}, {to, 1});
    else
        handle->SetAnchors({0, 1 - to}, {1, 1 - from});
}

bool Scrollbar::PlaceOf(const PointerEvent& event, float& place) const {
    Vector2 at;
    if (event.button != PointerButton::Primary || !Canvas::ScreenToLocal(Way(), event.position, at)) return false;
    place = horizontal ? at.x - Way().Area().x : Way().Area().Max().y - at.y;
    return true;
}

void Scrollbar::OnPointerDown(PointerEvent& event) {
    const Extent extent = Measure();
    float place = 0;
    if (extent.hidden <= 0 || !PlaceOf(event, place)) return;
    grip_ = place - extent.HandleStart();
    if (grip_ < 0 || grip_ > extent.handle) grip_ = extent.handle / 2;
    OnDrag(event);
}

void Scrollbar::OnDrag(PointerEvent& event) {
    const Extent extent = Measure();
    float place = 0;
    if (extent.way <= extent.handle || !PlaceOf(event, place)) return;
    const float part = std::clamp((place - grip_) / (extent.way - extent.handle), 0.0f, 1.0f);
    const float further = part * extent.hidden - extent.scrolled;
    view->velocity = {};
    view->content->SetAnchoredPosition(view->content->AnchoredPosition() +
                                       (horizontal ? Vector2(-further, 0) : Vector2(0, further)));
}

} // namespace engine
