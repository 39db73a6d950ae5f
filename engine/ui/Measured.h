// What knows how large it would like to be: texts, images, layout groups, layout elements. Layout groups and fitters
// ask every one beside a rectangle; the largest answer of the highest priority counts.
#pragma once

namespace engine {

class UIRect;

enum Axis { Horizontal, Vertical };

class Measured {
public:
    virtual ~Measured() = default;
    // Negative answers say nothing. Widths settle before heights are asked, so a text may wrap at its present width.
    virtual float Minimum(Axis) const { return -1; }
    virtual float Preferred(Axis) const { return -1; }
    virtual float Flexible(Axis) const { return -1; } // its share of the room that is left over
    virtual int Priority() const { return 0; }
};

float MinimumSize(const UIRect& rect, Axis axis); // 0 when nobody answers
float PreferredSize(const UIRect& rect, Axis axis);
float FlexibleSize(const UIRect& rect, Axis axis);

} // namespace engine
