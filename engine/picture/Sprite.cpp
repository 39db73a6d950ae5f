#include "engine/picture/Sprite.h"

#include "engine/base/Hash.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/SharedTexture.h"

#include <algorithm>
#include <future>
#include <map>
#include <tuple>

namespace engine {

Rect Sprite::UV() const {
    if (!texture) return {0, 0, 1, 1};
    float x = 1.0f / float(texture->Width()), y = 1.0f / float(texture->Height());
    return {area.x * x, area.y * y, area.width * x, area.height * y};
}

Held<Sprite> Sprite::Whole(Held<Texture> texture, std::string name) {
    auto sprite = MakeAsset<Sprite>(std::move(name));
    if (texture) sprite->area = {0, 0, float(texture->Width()), float(texture->Height())};
    sprite->texture = std::move(texture);
    return sprite;
}

namespace {
// Fills one shared texture after the other, row by row. A full one stays as long as a sprite uses it.
struct Packer {
    static constexpr int side = 1024;
    std::weak_ptr<SharedTexture> page;
    int x = 0, y = 0, rowHeight = 0;

    struct Spot {
        std::weak_ptr<Texture> page;
        Vector2 corner;
    };
    std::map<std::tuple<int, int, uint64_t>, Spot> spots; // by the size of a picture and the hash of its pixels

    // A picture that was unloaded and is loaded again gets its old place, if that still exists. Otherwise each
    // unloading could leave another texture that a single sprite keeps alive.
    Held<Texture> Put(int width, int height, const std::vector<Color32>& pixels, const std::string& svg,
                      Vector2& corner) {
        const std::tuple key{width, height, HashBytes(pixels.data(), pixels.size() * sizeof(Color32))};
        if (const auto known = spots.find(key); known != spots.end())
            if (Held<Texture> texture = known->second.page.lock()) {
                corner = known->second.corner;
                return texture;
            }
        const Held<SharedTexture> texture = Place(width, height, corner);
        texture->Write(int(corner.x), int(corner.y), width, height, pixels.data());
        texture->placed.push_back({svg, int(corner.x), int(corner.y), width, height});
        spots[key] = {texture.Share(), corner};
        return texture;
    }

    // The memory for the next page is prepared on another thread: touching that much for the first time takes longer
    // than filling it with pictures.
    std::future<std::vector<Color32>> room;

    std::vector<Color32> Room() {
        std::vector<Color32> ready;
        if (room.valid() && room.wait_for(std::chrono::seconds(0)) == std::future_status::ready) ready = room.get();
        if (Graphics::Ready() && !room.valid())
            room = std::async(std::launch::async, [] {
                std::vector<Color32> pixels(size_t(side) * side);
                pixels.clear();
                return pixels;
            });
        return ready;
    }

    Held<SharedTexture> Place(int width, int height, Vector2& corner) {
        Held<SharedTexture> texture = page.lock();
        if (texture && x + width > side) {
            x = 0;
            y += rowHeight;
            rowHeight = 0;
        }
        if (!texture || y + height > side) {
            texture = MakeAsset<SharedTexture>("shared", side, side, Room());
            page = texture.Share();
            std::erase_if(spots, [](auto& spot) { return spot.second.page.expired(); });
            x = y = rowHeight = 0;
        }
        corner = {float(x), float(y)};
        x += width;
        rowHeight = std::max(rowHeight, height);
        return texture;
    }
};
} // namespace

std::vector<Color32> SharedTexture::WithMargin(const Texture& picture) {
    const int width = picture.Width(), height = picture.Height(), fullWidth = width + 2, fullHeight = height + 2;
    std::vector<Color32> pixels(size_t(fullWidth) * size_t(fullHeight));
    for (int y = 0; y < fullHeight; ++y) {
        const Color32* from = &picture.Pixels()[size_t(std::clamp(y - 1, 0, height - 1) * width)];
        Color32* to = &pixels[size_t(y * fullWidth)];
        to[0] = from[0];
        to[width + 1] = from[width - 1];
        std::copy_n(from, width, to + 1);
    }
    return pixels;
}

Held<Sprite> Sprite::Packed(Held<Texture> picture, std::string name) {
    const int width = picture ? picture->Width() : 0, height = picture ? picture->Height() : 0;
    if (!picture || !SharedTexture::Takes(width, height) || picture->Pixels().empty() || picture->repeat ||
        !picture->smooth)
        return Whole(std::move(picture), std::move(name));

    static auto* packer = new Packer;
    Vector2 corner;
    auto sprite = MakeAsset<Sprite>(std::move(name));
    sprite->texture =
        packer->Put(width + 2, height + 2, SharedTexture::WithMargin(*picture), picture->Drawing(), corner);
    sprite->area = {corner.x + 1, corner.y + 1, float(width), float(height)};
    return sprite;
}

} // namespace engine
