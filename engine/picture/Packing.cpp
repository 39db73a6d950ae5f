#include "engine/picture/Packing.h"

#include <numeric>

namespace engine {

namespace {
struct Tile {
    int x, y, width, height;
};

Tile PixelsOf(const TexturePart& part) {
    auto whole = [](float share, int side) { return std::clamp(int(std::lround(share * float(side))), 0, side); };
    const int width = part.texture->Width(), height = part.texture->Height();
    const int x = whole(part.uv.x, width), y = whole(part.uv.y, height);
    return {x, y, whole(part.uv.Max().x, width) - x, whole(part.uv.Max().y, height) - y};
}

// Places the boxes in rows, the tallest first. False if they don't fit.
bool Shelve(std::vector<Tile>& boxes, int gap, int side) {
    std::vector<size_t> order(boxes.size());
    std::iota(order.begin(), order.end(), 0);
    std::ranges::stable_sort(order, std::greater(), [&](size_t i) { return boxes[i].height; });
    int x = 0, y = 0, shelf = 0;
    for (const size_t i : order) {
        Tile& box = boxes[i];
        if (x + box.width > side) {
            x = 0;
            y += std::exchange(shelf, 0) + gap;
        }
        if (box.width > side || y + box.height > side) return false;
        box.x = x;
        box.y = y;
        x += box.width + gap;
        shelf = std::max(shelf, box.height);
    }
    return true;
}
} // namespace

Packing Pack(const std::vector<TexturePart>& parts, int gap, int smallest, int largest) {
    std::vector<Tile> from;
    for (auto& part : parts) from.push_back(PixelsOf(part));
    std::vector<Tile> to = from;
    int side = smallest;
    while (side <= largest && !Shelve(to, gap, side)) side *= 2;
    if (side > largest) return {};

    Packing packing;
    std::vector<Color32> pixels(size_t(side) * size_t(side), Color32{0, 0, 0, 0});
    for (size_t i = 0; i < parts.size(); ++i) {
        const Texture& source = *parts[i].texture;
        for (int row = 0; row < to[i].height && !source.Pixels().empty(); ++row)
            std::copy_n(source.Pixels().begin() + (from[i].y + row) * source.Width() + from[i].x, to[i].width,
                        pixels.begin() + (to[i].y + row) * side + to[i].x);
        const float pixel = 1 / float(side);
        packing.uvs.push_back(
            {float(to[i].x) * pixel, float(to[i].y) * pixel, float(to[i].width) * pixel, float(to[i].height) * pixel});
    }
    packing.texture = MakeAsset<Texture>("packed", side, side, std::move(pixels));
    return packing;
}

} // namespace engine
