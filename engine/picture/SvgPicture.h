// An SVG drawn into memory, on any thread, for callers that read its pixels without copying them all. Only for our own
// art, see Texture.h.
#pragma once
#include "engine/picture/PixelRuns.h"

#include <span>
#include <string_view>
#include <utility>

struct SDL_Surface;

namespace engine {

class SvgPicture {
public:
    explicit SvgPicture(std::string_view text, float scale = 1);
    ~SvgPicture();
    SvgPicture(const SvgPicture&) = delete;

    static std::pair<int, int> SizeOf(std::string_view text, float scale = 1); // zeros if no texture can hold it

    explicit operator bool() const { return surface_; } // whether it could be drawn; if not, it has no rows
    int Width() const;
    int Height() const;
    std::span<const Color32> Row(int y) const; // from the bottom up
    PixelRuns Runs(PixelRuns::Part part) const;

private:
    SDL_Surface* surface_ = nullptr;
};

} // namespace engine
