// A texture on which small pictures lie side by side, see Sprite::Packed.
#pragma once
#include "engine/picture/Texture.h"

namespace engine {

class SharedTexture : public Texture {
public:
    using Texture::Texture;
    // A picture with its outermost pixels doubled around it, so that stretching never lets a neighbour shine in.
    static std::vector<Color32> WithMargin(const Texture& picture);

    struct Placed {
        std::string svg;
        int left = 0, bottom = 0; // of its margin
    };
    std::vector<Placed> drawings; // in the order in which they came; empty if it holds other pictures
};

} // namespace engine
