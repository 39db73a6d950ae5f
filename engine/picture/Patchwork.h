// A texture of packed pictures on a transparent background, such as a figure's sheet. They are sent to the card band by
// band, so its pixels take no memory unless something reads them.
#pragma once
#include "engine/picture/PixelRuns.h"
#include "engine/picture/Texture.h"

#include <memory>

namespace engine {

class Patchwork : public Texture {
public:
    struct Patch {
        std::shared_ptr<const PixelRuns> runs;
        int left = 0, bottom = 0; // it is completely within the texture
    };
    Patchwork(int width, int height, std::vector<Patch> patches)
        : Texture(width, height), patches(std::move(patches)) {}

    const std::vector<Patch> patches;
};

} // namespace engine
