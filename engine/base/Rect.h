// Axis-parallel rectangles and boxes. Their edges count as inside.
#pragma once
#include "engine/base/Vector.h"
#include <algorithm>

namespace engine {

struct Rect {
    float x = 0, y = 0, width = 0, height = 0; // x and y are the corner with the lowest coordinates

    static constexpr Rect Between(Vector2 min, Vector2 max) { return {min.x, min.y, max.x - min.x, max.y - min.y}; }

    constexpr Vector2 Min() const { return {x, y}; }
    constexpr Vector2 Max() const { return {x + width, y + height}; }
    constexpr Vector2 Size() const { return {width, height}; }
    constexpr Vector2 Center() const { return {x + width / 2, y + height / 2}; }
    constexpr bool Contains(Vector2 p) const { return p.x >= x && p.x <= x + width && p.y >= y && p.y <= y + height; }
    constexpr bool Overlaps(Rect o) const { // touching edges do not overlap
        return o.x < x + width && x < o.x + o.width && o.y < y + height && y < o.y + o.height;
    }
    bool operator==(const Rect&) const = default;
};

struct Box {
    Vector3 center, size;

    static constexpr Box Between(Vector3 min, Vector3 max) { return {(min + max) / 2, max - min}; }

    constexpr Vector3 Min() const { return center - size / 2; }
    constexpr Vector3 Max() const { return center + size / 2; }
    constexpr bool Contains(Vector3 p) const {
        Vector3 a = Min(), b = Max();
        return p.x >= a.x && p.x <= b.x && p.y >= a.y && p.y <= b.y && p.z >= a.z && p.z <= b.z;
    }
    // The smallest box around both; a point is a box without size.
    constexpr Box Merged(const Box& o) const {
        Vector3 a = Min(), b = Max(), c = o.Min(), d = o.Max();
        return Between({std::min(a.x, c.x), std::min(a.y, c.y), std::min(a.z, c.z)},
                       {std::max(b.x, d.x), std::max(b.y, d.y), std::max(b.z, d.z)});
    }
    bool operator==(const Box&) const = default;
};

} // namespace engine
