#include "engine/ui/SizeFitter.h"

#include "engine/object/Class.h"
#include "engine/object/Transform.h"

namespace engine {

void SizeFitter::SetHorizontal(Fit value) {
    horizontal = value;
    SetChanged();
}
void SizeFitter::SetVertical(Fit value) {
    vertical = value;
    SetChanged();
}
void SizeFitter::ApplyHorizontal() { Apply(Horizontal); }
void SizeFitter::ApplyVertical() { Apply(Vertical); }

void SizeFitter::Apply(Axis axis) {
    const Fit fit = axis == Horizontal ? horizontal : vertical;
    if (fit == Fit::Unconstrained) return;
    UIRect& rect = Rect();
    Vector2 size = rect.Size();
    (axis == Horizontal ? size.x : size.y) = fit == Fit::Minimum ? MinimumSize(rect, axis) : PreferredSize(rect, axis);
    rect.SetSize(size);
}

CLASS(SizeFitter, Base<LayoutPart>, Member<&SizeFitter::horizontal>, Member<&SizeFitter::vertical>,
      Call<&SizeFitter::ApplyHorizontal>, Call<&SizeFitter::ApplyVertical>);

} // namespace engine
