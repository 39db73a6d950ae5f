// An interface for components that ask for a size: texts, images, layout groups, layout elements. Layout groups and
// fitters ask all of them on an object; the largest value of the highest priority counts.
#pragma once

namespace engine {

class UIRect;

enum Axis { Horizontal, Vertical };

class Measured {
public:
    virtual ~Measured() = default;
    // Negative values are ignored. Widths are set before heights are asked for, so texts can wrap at theirs.
    virtual float Minimum(Axis) const { return -1; }
    virtual float Preferred(Axis) const { return -1; }
    virtual float Flexible(Axis) const { return -1; } // its share of the space left over
    virtual int Priority() const { return 0; }
};

float MinimumSize(const UIRect& rect, Axis axis); // 0 if nothing asks for one
float PreferredSize(const UIRect& rect, Axis axis);
float FlexibleSize(const UIRect& rect, Axis axis);

} // namespace engine
