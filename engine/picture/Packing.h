// Packs parts of textures side by side into a new one.
#pragma once
#include "engine/base/Rect.h"
#include "engine/picture/Texture.h"

namespace engine {

struct TexturePart {
    Held<Texture> texture;
    Rect uv{0, 0, 1, 1};
};

struct Packing {
    Held<Texture> texture; // null if they don't fit
    std::vector<Rect> uvs; // where each part is on it, in their order
};

// The texture is the smallest square that holds them; its side is a power of two between the two sizes.
Packing Pack(const std::vector<TexturePart>& parts, int gap, int smallest, int largest);

} // namespace engine
