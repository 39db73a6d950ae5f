// One step of a path over the board. A cell is a Vector2 of whole numbers: column 0 to 7, row 0 to 3.
#pragma once
#include "engine/base/Vector.h"

#include <vector>

struct Point {
    // Leads the way to this point through `lastPoint`, the search's entry `lastIndex`, if that makes it shorter.
    void Compute(const Point& lastPoint, int lastIndex);

    engine::Vector2 place;
    int step = 0;         // from the start
    int parentPoint = -1; // index in the search's list of the point before it; -1 for the start
};

using Path = std::vector<Point>; // from the first step to the target, without the start
