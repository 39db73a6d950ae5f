// Finds the parts of a picture that have changed since the last frame. Only they are drawn again, and nothing at all if
// the screen stays the same.
//
// The screen is divided into tiles. Each has a digest of all triangles that touch it, in order, with their corners,
// materials, textures and the textures' versions. If it is the same as before, so are the pixels.
#include "engine/picture/GraphicsCard.h"

#include "engine/base/Hash.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Display.h"

#include <bit>

namespace engine {

using namespace graphics;

void Digest::Bytes(const void* data, size_t size) {
    const uint64_t both[] = {value, HashBytes(data, size)};
    value = HashBytes(both, sizeof both);
}

void Graphics::Add(Digest& digest, const Material& material) {
    digest.Text(material.shader_);
    for (auto& [name, value] : material.values_) {
        digest.Text(name);
        digest.Values(value);
    }
    for (auto& keyword : material.keywords_) digest.Text(keyword);
    digest.Values(material.offset_);
}

Tiles::Tiles(Vector2 size, int side)
    : side(side), across((int(size.x) + side - 1) / side), up((int(size.y) + side - 1) / side),
      digests(size_t(across * up)) {}

void Tiles::Touch(const Rect& pixels, uint64_t look) {
    const auto tile = [this](float pixel, int count) {
        return int(std::clamp(pixel / float(side), 0.0f, float(count - 1)));
    };
    constexpr float more = 0.5f; // the card rounds corners
    const int left = tile(pixels.x - more, across), right = tile(pixels.Max().x + more, across);
    const int bottom = tile(pixels.y - more, up), top = tile(pixels.Max().y + more, up);
    for (int y = bottom; y <= top; ++y)
        for (int x = left; x <= right; ++x) {
            uint64_t& digest = digests[size_t(y * across + x)];
            digest = (std::rotl(digest, 23) ^ look) * 0x9E3779B97F4A7C15u;
        }
}

// Adds what a piece shows and how, but not its corners.
void Graphics::Add(Digest& digest, const Piece& piece, const Material& material) {
    Held<Texture> main = material.GetTexture();
    if (Texture* texture = main ? main.get() : piece.texture) {
        const Uploaded& there = card->textures[Bind(*texture, !material.offset_.SameKey({}))];
        digest.Values(there.state, texture->smooth, texture->repeat);
        if (there.framebuffer) digest.Values(card->targets);
    }
    digest.Values(piece.alpha, piece.stencil, piece.role, piece.copies);
    if (piece.world) digest.Values(*piece.world);
    if (!piece.instances) return;
    digest.List(piece.instances->places, piece.copies);
    digest.List(piece.instances->turns, piece.copies);
    digest.List(piece.instances->colors, piece.copies);
}

static void TouchTriangles(Tiles& tiles, const std::vector<uint32_t>& indices, const Rect& seen, uint64_t look) {
    const auto& corners = card->corners;
    for (size_t i = 0; i + 2 < indices.size(); i += 3) {
        const auto &a = corners[indices[i]], &b = corners[indices[i + 1]], &c = corners[indices[i + 2]];
        const Vector2 from(std::min({a.at.x, b.at.x, c.at.x}), std::min({a.at.y, b.at.y, c.at.y}));
        const Vector2 to(std::max({a.at.x, b.at.x, c.at.x}), std::max({a.at.y, b.at.y, c.at.y}));
        const Rect covered = Rect::Between(from, to);
        if (covered.Overlaps(seen)) tiles.Touch(Common(covered, seen), look + a.look + 3 * b.look + 5 * c.look);
    }
}

void Graphics::Touch(Tiles& tiles, const Drawing& drawing) {
    static const Held<Material> usual = Material::DefaultUI();
    const Camera* camera = drawing.camera;
    const Area view = ViewOf(camera);
    const Matrix4 projection = ProjectionOf(camera);
    const bool anywhere = camera && (!camera->orthographic || camera->effect); // these change what a triangle covers
    const Rect all{float(view.left), float(view.bottom), float(view.width), float(view.height)};
    const Vector2 half = all.Size() / 2;
    Digest eye, look, everyMask;
    eye.Values(view, projection);
    if (camera) {
        eye.Values(camera->clearing, camera->background);
        if (camera->effect) Add(eye, *camera->effect);
        if (camera->target) eye.Values(card->textures[Bind(*camera->target)].state);
    }
    tiles.Touch(all, eye.value);
    std::vector<Rect> masks;         // the area visible through each open one and those around it
    const Material* known = nullptr; // many pieces in a row have the same
    bool asks = false;               // whether it depends on the last mask, see SetStencil
    for (const Piece& piece : drawing.pieces) {
        const Material& material = piece.material ? *piece.material : *usual;
        if (&material != known) {
            known = &material;
            look = eye;
            asks = AsksForMask(material);
            Add(look, material);
        }
        const bool moved = anywhere || piece.instances;
        const bool asOne = moved || tiles.digests.size() == 1; // its triangles needn't be told apart
        const Matrix4 place = piece.world ? projection * *piece.world : projection;
        auto& corners = card->corners;
        corners.clear();
        Vector2 low(1e9f, 1e9f), high(-1e9f, -1e9f);
        for (const Vertex& vertex : piece.mesh->vertices) {
            const Vector3 p = vertex.position;
            const float x = place(0, 0) * p.x + place(0, 1) * p.y + place(0, 2) * p.z + place(0, 3);
            const float y = place(1, 0) * p.x + place(1, 1) * p.y + place(1, 2) * p.z + place(1, 3);
            const Vector2 at = all.Center() + half * Vector2(x, y);
            low = {std::min(low.x, at.x), std::min(low.y, at.y)};
            high = {std::max(high.x, at.x), std::max(high.y, at.y)};
            if (!asOne) corners.push_back({at, HashBytes(&vertex, sizeof vertex)});
        }
        const Rect bounds = moved ? all : Rect::Between(low, high), seen = masks.empty() ? all : masks.back();
        if (piece.role == Piece::ClosesMask && !masks.empty()) masks.pop_back();
        if (piece.role == Piece::OpensMask) masks.push_back(Common(seen, bounds));
        if (piece.role == Piece::Draws && !bounds.Overlaps(seen)) continue;

        Digest own = look;
        Add(own, piece, material);
        if (piece.role != Piece::Draws) {
            everyMask.Values(own);
            everyMask.List(piece.mesh->vertices);
        } else if (piece.stencil ? piece.stencil != int(masks.size()) : asks)
            own.Values(everyMask);

        if (!asOne) {
            TouchTriangles(tiles, piece.mesh->indices, seen, own.value);
            continue;
        }
        own.List(piece.mesh->vertices);
        own.List(piece.mesh->indices);
        tiles.Touch(seen, own.value);
    }
}

// A few rectangles that cover all changed tiles and don't overlap. A larger one is drawn faster than one more.
std::vector<Area> Tiles::ChangesSince(const Tiles& before) const {
    constexpr int worth = 4; // tiles that one more area costs
    const Area screen{0, 0, across * side, up * side};
    if (before.digests.size() != digests.size() || before.across != across) return {screen};
    const auto size = [](const Area& a) { return a.width * a.height; };
    std::vector<Area> areas;
    for (int y = 0; y < up; ++y)
        for (int x = 0; x < across; ++x) {
            const auto at = size_t(y * across + x);
            if (digests[at] == before.digests[at]) continue;
            Area area{x, y, 1, 1};
            for (size_t i = 0; i < areas.size();) {
                const Area& other = areas[i];
                const int left = std::min(area.left, other.left), bottom = std::min(area.bottom, other.bottom);
                const Area both{left, bottom, std::max(area.left + area.width, other.left + other.width) - left,
                                std::max(area.bottom + area.height, other.bottom + other.height) - bottom};
                const Area common = Common(area, other);
                if (size(common) == 0 && size(both) > size(area) + size(other) + worth) {
                    ++i;
                    continue;
                }
                area = both;
                areas.erase(areas.begin() + long(i));
                i = 0;
            }
            areas.push_back(area);
        }
    int sum = 0;
    for (Area& area : areas) {
        sum += size(area);
        area = {area.left * side, area.bottom * side, area.width * side, area.height * side};
    }
    return sum * 10 > across * up * 6 ? std::vector{screen} : areas;
}

} // namespace engine
