// Puts parts of textures side by side on a new one.
#pragma once
#include "engine/base/Rect.h"
#include "engine/picture/Texture.h"

namespace engine {

struct TexturePart {
    Held<Texture> texture;
    Rect uv{0, 0, 1, 1};
};

struct Packing {
    Held<Texture> texture; // none if they don't fit
    std::vector<Rect> uvs; // where each part lies on it, in their order
};

// The texture is the smallest square that takes them, with a side between the two sizes that is a power of two.
Packing Pack(const std::vector<TexturePart>& parts, int gap, int smallest, int largest);

} // namespace engine
