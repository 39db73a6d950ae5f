// Triangles to draw.
#pragma once
#include "engine/base/Color.h"
#include "engine/base/Enumeration.h"
#include "engine/base/Rect.h"
#include "engine/base/Vector.h"

#include <cstdint>
#include <vector>

namespace engine {

struct Vertex {
    Vector3 position;
    Vector2 uv;
    Color32 color{255, 255, 255, 255};
    // For distance-field text: how much the field changes from one texel to the next (0.5 / its reach in texels), and
    // what to add to the field to make the letter bolder. For pictures both are 0, but the second is 1 if they add
    // their light to what is behind.
    Vector2 extra;
};

// If the screen is wider than a picture, the picture is continued as a mirror image beyond these sides.
FLAGS(MirrorSide, int, None = 0, Left = 1, Right = 2, Both = 3);

struct Mesh {
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;

    void Clear() {
        vertices.clear();
        indices.clear();
    }
    bool Empty() const { return indices.empty(); }
    // Corners in the order bottom-left, top-left, top-right, bottom-right; triangles 0, 1, 2 and 2, 3, 0.
    void AddQuad(const Vertex& a, const Vertex& b, const Vertex& c, const Vertex& d) {
        auto first = uint32_t(vertices.size());
        vertices.insert(vertices.end(), {a, b, c, d});
        indices.insert(indices.end(), {first, first + 1, first + 2, first + 2, first + 3, first});
    }
    // A part of a texture in an upright rectangle.
    void AddQuad(const Rect& area, const Rect& uv, Color32 tint) {
        const Vector2 a = area.Min(), b = area.Max(), u = uv.Min(), v = uv.Max();
        AddQuad({{a.x, a.y}, u, tint}, {{a.x, b.y}, {u.x, v.y}, tint}, {{b.x, b.y}, v, tint},
                {{b.x, a.y}, {v.x, u.y}, tint});
    }
    void AddQuad(const Rect& area, const Rect& uv, Color32 tint, MirrorSide mirrorAt) {
        AddQuad(area, uv, tint);
        const Rect back(uv.x + uv.width, uv.y, -uv.width, uv.height);
        if (int(mirrorAt) & int(MirrorSide::Left))
            AddQuad({area.x - area.width, area.y, area.width, area.height}, back, tint);
        if (int(mirrorAt) & int(MirrorSide::Right))
            AddQuad({area.x + area.width, area.y, area.width, area.height}, back, tint);
    }
};

} // namespace engine
