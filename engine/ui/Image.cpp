#include "engine/ui/Image.h"

#include "engine/object/Class.h"
#include "engine/object/Transform.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace engine {

void Image::SetSprite(Held<Sprite> value) {
    if (value == sprite) return;
    sprite = std::move(value);
    SetAllDirty();
}
void Image::SetMode(ImageMode value) {
    if (value == mode) return;
    mode = value;
    SetAllDirty();
}
void Image::SetFill(float value) {
    value = std::clamp(value, 0.0f, 1.0f);
    if (value == fill) return;
    fill = value;
    SetDirty();
}
void Image::SetNativeSize() {
    if (sprite) Rect().SetSize(sprite->Size());
}

float Image::Preferred(Axis axis) const {
    if (!sprite) return -1;
    const Vector4 border = sprite->border;
    if (mode == ImageMode::Sliced || mode == ImageMode::Tiled)
        return axis == Horizontal ? border.x + border.z : border.y + border.w;
    return axis == Horizontal ? sprite->Size().x : sprite->Size().y;
}

Texture* Image::MainTexture() const { return sprite ? sprite->texture.get() : nullptr; }

// ---- its mesh
namespace {
struct Painter {
    Mesh& mesh;
    Color32 tint;

    void Quad(Rect area, Rect uv) const { mesh.AddQuad(area, uv, tint); }

    // Nine fields; the borders shrink in proportion if there isn't enough space.
    void Sliced(Rect area, Rect uv, const Sprite& sprite, bool center) const {
        const Vector4 border = sprite.border;
        const Vector2 size = sprite.Size();
        auto cut = [](float from, float length, float first, float last, float scale, float* edges) {
            edges[0] = from;
            edges[1] = from + first * scale;
            edges[2] = from + length - last * scale;
            edges[3] = from + length;
        };
        auto shrink = [](float room, float needed) { return needed > room ? room / needed : 1; };
        float x[4], y[4], u[4], v[4];
        cut(area.x, area.width, border.x, border.z, shrink(area.width, border.x + border.z), x);
        cut(area.y, area.height, border.y, border.w, shrink(area.height, border.y + border.w), y);
        cut(uv.x, uv.width, border.x, border.z, size.x > 0 ? uv.width / size.x : 0, u);
        cut(uv.y, uv.height, border.y, border.w, size.y > 0 ? uv.height / size.y : 0, v);
        for (int row = 0; row < 3; ++row)
            for (int column = 0; column < 3; ++column) {
                if ((row == 1 && column == 1 && !center) || x[column + 1] <= x[column] || y[row + 1] <= y[row])
                    continue;
                Quad(Rect::Between({x[column], y[row]}, {x[column + 1], y[row + 1]}),
                     Rect::Between({u[column], v[row]}, {u[column + 1], v[row + 1]}));
            }
    }

    void Tiled(Rect area, Rect uv, Vector2 tile) const {
        constexpr float most = 100; // tiles in each direction; smaller ones are enlarged
        tile = {std::max({tile.x, area.width / most, 1e-3f}), std::max({tile.y, area.height / most, 1e-3f})};
        for (float y = 0; y < area.height; y += tile.y)
            for (float x = 0; x < area.width; x += tile.x) {
                const float width = std::min(tile.x, area.width - x), height = std::min(tile.y, area.height - y);
                Quad({area.x + x, area.y + y, width, height},
                     {uv.x, uv.y, uv.width * width / tile.x, uv.height * height / tile.y});
            }
    }

    // A fan around the centre, from the top to the end of the filled part.
    void Radial(Rect area, Rect uv, float fill, bool reversed) const {
        if (fill >= 1) return Quad(area, uv);
        auto corner = [&](float turn) { // where a clock hand, after this part of a full turn, meets the edge, -1..1
            const float angle = turn * 2 * std::numbers::pi_v<float>;
            Vector2 hand(std::sin(angle), std::cos(angle));
            hand /= std::max(std::abs(hand.x), std::abs(hand.y));
            return reversed ? Vector2(-hand.x, hand.y) : hand;
        };
        auto put = [&](Vector2 at) {
            const Vector2 part = at / 2 + Vector2(0.5f, 0.5f);
            mesh.vertices.push_back({area.Min() + part * area.Size(), uv.Min() + part * uv.Size(), tint});
        };
        const auto center = uint32_t(mesh.vertices.size());
        put({0, 0});
        put(corner(0));
        for (float turn = 0.125f; turn < fill; turn += 0.25f) put(corner(turn));
        put(corner(fill));
        for (uint32_t i = center + 1; i + 1 < mesh.vertices.size(); ++i)
            mesh.indices.insert(mesh.indices.end(), {center, i, i + 1});
    }
};
} // namespace

void Image::BuildMesh(Mesh& mesh) {
    engine::Rect area = Rect().Area(), uv = sprite ? sprite->UV() : engine::Rect(0, 0, 1, 1);
    if (area.width <= 0 || area.height <= 0) return;
    const Painter painter{mesh, color.Bytes()};
    const Vector2 size = sprite ? sprite->Size() : Vector2();
    if (keepAspect && size.x > 0 && size.y > 0) {
        const float scale = std::min(area.width / size.x, area.height / size.y);
        const Vector2 room = area.Size(), pivot = Rect().Pivot(), kept = size * scale;
        area = {area.x + (room.x - kept.x) * pivot.x, area.y + (room.y - kept.y) * pivot.y, kept.x, kept.y};
    }
    if (mode == ImageMode::Sliced && sprite) return painter.Sliced(area, uv, *sprite, fillCenter);
    if (mode == ImageMode::Tiled && sprite) return painter.Tiled(area, uv, size);
    if (mode != ImageMode::Filled) return mesh.AddQuad(area, uv, painter.tint, mirrorAt);

    if (fill <= 0) return;
    if (fillMethod == FillMethod::Radial) return painter.Radial(area, uv, fill, fillReversed);
    const float part = std::min(fill, 1.0f), before = fillReversed ? 1 - part : 0;
    for (engine::Rect* rect : {&area, &uv})
        if (fillMethod == FillMethod::Horizontal) {
            rect->x += rect->width * before;
            rect->width *= part;
        } else {
            rect->y += rect->height * before;
            rect->height *= part;
        }
    painter.Quad(area, uv);
}

CLASS(Image, Base<Graphic>, Implements<Measured>, Member<&Image::sprite>, Member<&Image::mode>,
      Member<&Image::fillMethod>, Member<&Image::fill>, Member<&Image::fillReversed>, Member<&Image::fillCenter>,
      Member<&Image::keepAspect>, Member<&Image::mirrorAt>, Call<&Image::SetNativeSize>, Call<&Image::SetFill>);

} // namespace engine
