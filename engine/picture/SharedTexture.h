// A texture that holds small pictures side by side, see Sprite::Packed.
#pragma once
#include "engine/picture/Texture.h"

namespace engine {

class SharedTexture : public Texture {
public:
    using Texture::Texture;
    static bool Takes(int width, int height) { return width <= 256 && height <= 256; }
    // A picture with its outermost pixels repeated around it, so that scaling never mixes in a neighbour.
    static std::vector<Color32> WithMargin(const Texture& picture);

    struct Placed {
        std::string svg;                                 // empty for one that isn't an SVG
        int left = 0, bottom = 0, width = 0, height = 0; // with its margin
    };
    std::vector<Placed> placed; // in the order added
};

} // namespace engine
