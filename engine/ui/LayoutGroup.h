// Arranges the active children of its rectangle. Disabling it leaves them where they are.
#pragma once
#include "engine/base/Enumeration.h"
#include "engine/base/Vector.h"
#include "engine/ui/Layout.h"

#include <vector>

namespace engine {

ENUMERATION(Alignment, int, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft,
            LowerCenter, LowerRight);

class LayoutGroup : public LayoutPart, public Measured {
public:
    Vector4 padding; // left, bottom, right, top
    Alignment alignment = Alignment::UpperLeft;

    void SetAlignment(Alignment value);

    float Minimum(Axis axis) const override { return Sums(axis).minimum; }
    float Preferred(Axis axis) const override { return Sums(axis).preferred; }
    float Flexible(Axis axis) const override { return Sums(axis).flexible; }
    virtual bool AsksChildren() const { return true; } // for their preferred size, not just the current one

protected:
    struct Sizes {
        float minimum = 0, preferred = 0, flexible = 0;
    };
    virtual Sizes Measure(Axis axis) const = 0;
    const Sizes& Sums(Axis axis) const; // measured once per layout
    std::vector<UIRect*> Items() const; // the children that take part
    float PaddingOf(Axis axis) const;   // both sides together
    float PaddingBefore(Axis axis) const;
    float Aligned(Axis axis) const; // 0 left or top, 0.5 centre, 1 right or bottom
    // `from` is the distance from the left or the top edge. Without a size the child keeps its own.
    static void Put(UIRect& child, Axis axis, float from, float size);
    static void Put(UIRect& child, Axis axis, float from);
    void Watch(Axis axis, std::vector<Seen>& sizes) const override;

private:
    mutable Sizes sums_[2];
    mutable uint32_t measuredIn_[2] = {0, 0}; // the layout pass in which sums_ were measured
};

// Children side by side, or one below the other.
class LineLayout : public LayoutGroup {
public:
    float spacing = 0;
    bool controlWidth = false, controlHeight = false; // sets the children to their preferred size
    bool expandWidth = false, expandHeight = false;   // spreads them over all available space
    bool reversed = false;                            // the last child comes first

    void SetSpacing(float value);
    bool AsksChildren() const override { return controlWidth || controlHeight; }
    void Apply(Axis axis) override;

protected:
    explicit LineLayout(Axis along) : along_(along) {}
    Sizes Measure(Axis axis) const override;

private:
    Sizes ItemSizes(const UIRect& child, Axis axis) const;
    Axis along_;
};

class HorizontalLayout : public LineLayout {
public:
    HorizontalLayout() : LineLayout(Horizontal) {}
};

class VerticalLayout : public LineLayout {
public:
    VerticalLayout() : LineLayout(Vertical) {}
};

ENUMERATION(GridConstraint, int, Flexible, FixedColumnCount, FixedRowCount);
ENUMERATION(GridCorner, int, UpperLeft, UpperRight, LowerLeft, LowerRight);

// Children in cells of one size.
class GridLayout : public LayoutGroup {
public:
    Vector2 cellSize{100, 100};
    Vector2 spacing;
    GridConstraint constraint = GridConstraint::Flexible; // as many columns as fit
    int constraintCount = 2;                              // columns or rows
    GridCorner startCorner = GridCorner::UpperLeft;
    bool byColumns = false; // fills a column before it starts the next

    void SetConstraint(GridConstraint value, int count);
    bool AsksChildren() const override { return false; }
    void Apply(Axis axis) override;

protected:
    Sizes Measure(Axis axis) const override;

private:
    int Columns(int items) const;
};

} // namespace engine
