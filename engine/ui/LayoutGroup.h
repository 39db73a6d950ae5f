// Puts the active children of its rectangle in order. Switching it off leaves them where they are.
#pragma once
#include "engine/base/Enumeration.h"
#include "engine/base/Vector.h"
#include "engine/object/Component.h"
#include "engine/ui/Measured.h"

#include <vector>

namespace engine {

ENUMERATION(Alignment, int, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft,
            LowerCenter, LowerRight);

class LayoutGroup : public Component, public Measured {
public:
    Vector4 padding; // left, bottom, right, top
    Alignment alignment = Alignment::UpperLeft;

    void SetPadding(Vector4 value);
    void SetAlignment(Alignment value);
    void SetChanged(); // after writing a field directly

    float Minimum(Axis axis) const override { return Sums(axis).minimum; }
    float Preferred(Axis axis) const override { return Sums(axis).preferred; }
    float Flexible(Axis axis) const override { return Sums(axis).flexible; }

    virtual void Arrange(Axis axis) = 0; // sets the children's place and size along this axis

    void OnEnable() override;
    void OnDisable() override;
    void OnSettings() override { SetChanged(); }

protected:
    struct Sizes {
        float minimum = 0, preferred = 0, flexible = 0;
    };
    virtual Sizes Measure(Axis axis) const = 0;
    const std::vector<UIRect*>& Items() const; // the children that take part
    float PaddingOf(Axis axis) const;
    float Aligned(Axis axis) const; // 0 left or top, 0.5 centre, 1 right or bottom
    float FirstAt(Axis axis, float needed) const;
    // `from` is the distance from the left or the top edge.
    static void Put(UIRect& child, Axis axis, float from, float size);
    static void Put(UIRect& child, Axis axis, float from);

private:
    friend class LayoutBook;
    const Sizes& Sums(Axis axis) const;
    mutable Sizes sums_[2];
    mutable uint32_t measuredIn_[2] = {0, 0}, listedIn_ = 0; // the pass in which they were found
    mutable std::vector<UIRect*> items_;
    std::vector<Vector2> seen_; // its own size and its children's after the last layout
};

// Children side by side, or one below the other.
class LineLayout : public LayoutGroup {
public:
    float spacing = 0;
    bool controlWidth = false, controlHeight = false; // gives the children their preferred size
    bool expandWidth = true, expandHeight = true;     // spreads them over all the room there is
    bool reversed = false;                            // the last child comes first

    void SetSpacing(float value);
    void Arrange(Axis axis) override;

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

    void SetCellSize(Vector2 value);
    void SetSpacing(Vector2 value);
    void SetConstraint(GridConstraint value, int count);
    void Arrange(Axis axis) override;

protected:
    Sizes Measure(Axis axis) const override;

private:
    int Columns(float width, int items) const;
};

} // namespace engine
