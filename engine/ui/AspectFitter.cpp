#include "engine/ui/AspectFitter.h"

#include "engine/object/Class.h"
#include "engine/object/Transform.h"

namespace engine {

void AspectFitter::SetRatio(float value) {
    ratio = value;
    SetChanged();
}
void AspectFitter::SetMode(AspectMode value) {
    mode = value;
    SetChanged();
}

void AspectFitter::Apply() {
    if (mode == AspectMode::None || !(ratio > 0)) return;
    UIRect& rect = Rect();
    Vector2 size = rect.Size();
    if (mode == AspectMode::WidthControlsHeight) return rect.SetSize({size.x, size.x / ratio});
    if (mode == AspectMode::HeightControlsWidth) return rect.SetSize({size.y * ratio, size.y});

    const UIRect* parent = rect.Parent() ? As<UIRect>(rect.Parent()) : nullptr;
    if (!parent) return;
    const Vector2 room = parent->Size(), middle(0.5f, 0.5f);
    const bool wide = room.x > room.y * ratio; // the parent's shape is wider than `ratio`
    const float height = wide == (mode == AspectMode::FitInParent) ? room.y : room.x / ratio;
    rect.SetAnchors(middle, middle);
    rect.SetSizeDelta({height * ratio, height});
    rect.SetAnchoredPosition((rect.Pivot() - middle) * rect.SizeDelta());
}

void AspectFitter::Watch(Axis axis, std::vector<Seen>& sizes) const {
    LayoutPart::Watch(axis, sizes);
    if (const UIRect* parent = GetTransform().Parent() ? As<UIRect>(GetTransform().Parent()) : nullptr)
        sizes.push_back(See(*parent, axis));
}

CLASS(AspectFitter, Base<LayoutPart>, Member<&AspectFitter::mode>, Member<&AspectFitter::ratio>);

} // namespace engine
