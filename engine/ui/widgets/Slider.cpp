#include "engine/ui/widgets/Slider.h"

#include "engine/input/PointerEvent.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/widgets/Touchable.h"

#include <algorithm>

namespace engine {

CLASS(Slider, Base<Component>, Implements<PressHandler>, Implements<DragHandler>, Member<&Slider::minimum>,
      Member<&Slider::maximum>, Member<&Slider::value>, Member<&Slider::handle>, Member<&Slider::fill>,
      Call<&Slider::SetValue>);

void Slider::OnCreate() {
    MakeTouchable(Owner());
    Show();
}

void Slider::SetValue(float to) {
    to = std::max(minimum, std::min(maximum, to));
    if (to == value) return;
    value = to;
    Show();
    onChanged.Guarded("a listener of a slider", value);
}
void Slider::SetMinimum(float to) {
    minimum = to;
    SetValue(value);
    Show();
}
void Slider::SetMaximum(float to) {
    maximum = to;
    SetValue(value);
    Show();
}

void Slider::Show() {
    const float part = maximum > minimum ? std::clamp((value - minimum) / (maximum - minimum), 0.0f, 1.0f) : 0;
    if (handle) handle->SetAnchors({part, handle->AnchorMin().y}, {part, handle->AnchorMax().y});
    if (fill) fill->SetAnchors({0, fill->AnchorMin().y}, {part, fill->AnchorMax().y});
}

void Slider::OnPointerDown(PointerEvent& event) {
    UIRect* way = handle && handle->Parent() ? handle->Parent()->Owner().Rect() : Owner().Rect();
    Vector2 at;
    if (event.button != PointerButton::Primary || !way || !Canvas::ScreenToLocal(*way, event.position, at)) return;
    const Rect area = way->Area();
    if (area.width > 0) SetValue(minimum + (maximum - minimum) * (at.x - area.x) / area.width);
}

} // namespace engine
