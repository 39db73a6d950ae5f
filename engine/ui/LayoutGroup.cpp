#include "engine/ui/LayoutGroup.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/ui/LayoutBook.h"
#include "engine/ui/LayoutElement.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {
float Part(Vector2 v, Axis axis) { return axis == Horizontal ? v.x : v.y; }

bool TakesPart(Transform& child) {
    if (!child.Owner().Active() || !As<UIRect>(&child)) return false;
    for (Component* component : child.Owner().Components())
        if (LayoutElement* element = As<LayoutElement>(component);
            element && element->ignoreLayout && element->Enabled())
            return false;
    return true;
}
} // namespace

// ---- every group
void LayoutGroup::SetAlignment(Alignment value) {
    alignment = value;
    SetChanged();
}

std::vector<UIRect*> LayoutGroup::Items() const {
    std::vector<UIRect*> items;
    for (Transform* child : GetTransform().Children())
        if (TakesPart(*child)) items.push_back(As<UIRect>(child));
    return items;
}

void LayoutGroup::Watch(Axis axis, std::vector<Seen>& sizes) const {
    LayoutPart::Watch(axis, sizes);
    for (Transform* child : GetTransform().Children())
        if (TakesPart(*child)) sizes.push_back(See(*As<UIRect>(child), axis));
}

// Nested groups ask each other many times; within one pass, or one call from outside, each measures only once.
const LayoutGroup::Sizes& LayoutGroup::Sums(Axis axis) const {
    LayoutBook& book = LayoutBook::Inst();
    const bool outermost = !std::exchange(book.measuring, true);
    if (outermost && !book.running) ++book.pass;
    try {
        if (measuredIn_[axis] != book.pass) {
            sums_[axis] = Measure(axis);
            measuredIn_[axis] = book.pass;
        }
    } catch (...) {
        if (outermost) book.measuring = false;
        throw;
    }
    if (outermost) book.measuring = false;
    return sums_[axis];
}

float LayoutGroup::PaddingOf(Axis axis) const {
    return axis == Horizontal ? padding.x + padding.z : padding.y + padding.w;
}
float LayoutGroup::PaddingBefore(Axis axis) const { return axis == Horizontal ? padding.x : padding.w; }
float LayoutGroup::Aligned(Axis axis) const {
    return float(axis == Horizontal ? int(alignment) % 3 : int(alignment) / 3) / 2;
}

void LayoutGroup::Put(UIRect& child, Axis axis, float from, float size) {
    Vector2 whole = child.Size();
    if (constexpr Vector2 corner(0, 1); !child.AnchorMin().SameKey(corner) || !child.AnchorMax().SameKey(corner))
        child.SetAnchors(corner, corner); // its place is measured from there
    (axis == Horizontal ? whole.x : whole.y) = size;
    child.SetSizeDelta(whole);
    Vector2 place = child.AnchoredPosition();
    if (axis == Horizontal)
        place.x = from + size * child.Pivot().x;
    else
        place.y = -from - size * (1 - child.Pivot().y);
    child.SetAnchoredPosition(place);
}
void LayoutGroup::Put(UIRect& child, Axis axis, float from) { Put(child, axis, from, Part(child.Size(), axis)); }

// ---- lines
void LineLayout::SetSpacing(float value) {
    spacing = value;
    SetChanged();
}

LayoutGroup::Sizes LineLayout::ItemSizes(const UIRect& child, Axis axis) const {
    Sizes sizes;
    if (axis == Horizontal ? controlWidth : controlHeight)
        sizes = {MinimumSize(child, axis), PreferredSize(child, axis), FlexibleSize(child, axis)};
    else
        sizes.minimum = sizes.preferred = Part(child.Size(), axis);
    if (axis == Horizontal ? expandWidth : expandHeight) sizes.flexible = std::max(sizes.flexible, 1.0f);
    return sizes;
}

LayoutGroup::Sizes LineLayout::Measure(Axis axis) const {
    Sizes all;
    auto items = Items();
    for (UIRect* item : items) {
        Sizes one = ItemSizes(*item, axis);
        if (axis == along_) {
            all.minimum += one.minimum;
            all.preferred += one.preferred;
            all.flexible += one.flexible;
        } else {
            all.minimum = std::max(all.minimum, one.minimum);
            all.preferred = std::max(all.preferred, one.preferred);
            all.flexible = std::max(all.flexible, one.flexible);
        }
    }
    float around = PaddingOf(axis);
    if (axis == along_ && !items.empty()) around += spacing * float(items.size() - 1);
    all.minimum += around;
    all.preferred += around;
    return all;
}

void LineLayout::Apply(Axis axis) {
    auto items = Items();
    const bool control = axis == Horizontal ? controlWidth : controlHeight;
    const float size = Part(Rect().Size(), axis), before = PaddingBefore(axis), aligned = Aligned(axis);
    // An item gets `room`; if it keeps its own size, it is aligned within that.
    auto put = [&](UIRect& item, float from, float room) {
        if (control) return Put(item, axis, from, room);
        Put(item, axis, from + (room - Part(item.Size(), axis)) * aligned);
    };

    if (axis != along_) {
        const float room = size - PaddingOf(axis);
        for (UIRect* item : items) {
            Sizes one = ItemSizes(*item, axis);
            float length = std::max(one.minimum, one.flexible > 0 ? room : std::min(room, one.preferred));
            put(*item, before + (room - length) * aligned, length);
        }
        return;
    }

    const Sizes all = Sums(axis);
    const float left = size - all.preferred; // the space left over, or missing if negative
    const float missing = left < 0 && all.preferred > all.minimum
                              ? std::min(1.0f, -left / (all.preferred - all.minimum)) // 1: all get their minimum
                              : 0;
    float at = before + (left > 0 && all.flexible == 0 ? left * aligned : 0);
    if (reversed) std::ranges::reverse(items);
    for (UIRect* item : items) {
        Sizes one = ItemSizes(*item, axis);
        float room = one.preferred - (one.preferred - one.minimum) * missing;
        if (left > 0 && all.flexible > 0) room += left * one.flexible / all.flexible;
        put(*item, at, room);
        at += room + spacing;
    }
}

// ---- grids
void GridLayout::SetConstraint(GridConstraint value, int count) {
    constraint = value;
    constraintCount = count;
    SetChanged();
}

int GridLayout::Columns(int items) const {
    const int fixed = std::max(1, constraintCount);
    if (constraint == GridConstraint::FixedColumnCount) return fixed;
    if (constraint == GridConstraint::FixedRowCount) return std::max(1, (items + fixed - 1) / fixed);
    const float room = Rect().Size().x - PaddingOf(Horizontal), step = cellSize.x + spacing.x;
    const float fitting = step > 0 ? std::floor((room + spacing.x + 0.001f) / step) : float(items);
    return int(std::clamp(fitting, 1.0f, float(std::max(1, items))));
}

LayoutGroup::Sizes GridLayout::Measure(Axis axis) const {
    const int items = int(Items().size());
    auto length = [&](int cells) {
        return PaddingOf(axis) + float(cells) * Part(cellSize + spacing, axis) - (cells ? Part(spacing, axis) : 0);
    };
    int columns = Columns(items), rows = (items + columns - 1) / columns;
    if (axis == Vertical) return {length(rows), length(rows), 0};
    if (constraint != GridConstraint::Flexible) return {length(columns), length(columns), 0};
    return {length(std::min(items, 1)), length(int(std::ceil(std::sqrt(float(items))))), 0};
}

void GridLayout::Apply(Axis axis) {
    auto items = Items();
    const int count = int(items.size()), columns = Columns(count), rows = (count + columns - 1) / columns;
    const int lines = axis == Horizontal ? std::min(columns, count) : rows;
    const float cell = Part(cellSize, axis), step = cell + Part(spacing, axis);
    const float needed = float(lines) * step - Part(spacing, axis);
    const float room = Part(Rect().Size(), axis) - PaddingOf(axis);
    const float first = PaddingBefore(axis) + (room - needed) * Aligned(axis);
    const bool fromEnd = axis == Horizontal ? int(startCorner) % 2 : int(startCorner) / 2;
    for (int i = 0; i < count; ++i) {
        const int column = byColumns ? i / rows : i % columns, row = byColumns ? i % rows : i / columns;
        int line = axis == Horizontal ? column : row;
        if (fromEnd) line = lines - 1 - line;
        Put(*items[size_t(i)], axis, first + float(line) * step, cell);
    }
}

CLASS(LayoutGroup, Base<LayoutPart>, Implements<Measured>, Member<&LayoutGroup::padding>,
      Member<&LayoutGroup::alignment>);
CLASS(LineLayout, Base<LayoutGroup>, Member<&LineLayout::spacing>, Member<&LineLayout::controlWidth>,
      Member<&LineLayout::controlHeight>, Member<&LineLayout::expandWidth>, Member<&LineLayout::expandHeight>,
      Member<&LineLayout::reversed>);
CLASS(HorizontalLayout, Base<LineLayout>);
CLASS(VerticalLayout, Base<LineLayout>);
CLASS(GridLayout, Base<LayoutGroup>, Member<&GridLayout::cellSize>, Member<&GridLayout::spacing>,
      Member<&GridLayout::constraint>, Member<&GridLayout::constraintCount>, Member<&GridLayout::startCorner>,
      Member<&GridLayout::byColumns>);

} // namespace engine
