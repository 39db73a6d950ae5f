// A texture of packed pictures on a clear ground, such as a figure's sheet. The card is fed from them band by band, so
// its pixels take memory only once somebody asks for them.
#pragma once
#include "engine/picture/PixelRuns.h"
#include "engine/picture/Texture.h"

#include <memory>

namespace engine {

class Patchwork : public Texture {
public:
    struct Patch {
        std::shared_ptr<const PixelRuns> runs;
        int left = 0, bottom = 0; // it lies wholly on the texture
    };
    Patchwork(int width, int height, std::vector<Patch> patches)
        : Texture(width, height), patches(std::move(patches)) {}

    const std::vector<Patch> patches;
};

} // namespace engine
