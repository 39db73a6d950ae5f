// A picture in memory, and on the graphics card once it has been drawn there. Without a card only the pixels exist.
#pragma once
#include "engine/base/Color.h"
#include "engine/content/Asset.h"

#include <vector>

namespace engine {

class Texture : public Asset {
public:
    Texture() = default;
    Texture(int width, int height, std::vector<Color32> pixels = {}); // rows from the bottom up; empty for a target
    ~Texture() override;

    // PNG, JPEG or SVG text; none if it is no picture. An SVG is drawn at its own size times `scale`.
    static Held<Texture> Decode(std::string_view bytes, float scale = 1);

    int Width() const { return width_; }
    int Height() const { return height_; }
    const std::vector<Color32>& Pixels() const { return pixels_; }
    void Write(int x, int y, int width, int height, const Color32* pixels); // a part of it, such as a new glyph

    bool smooth = true, repeat = false;

private:
    friend class Graphics;
    int width_ = 0, height_ = 0;
    std::vector<Color32> pixels_;
    uint32_t card_ = 0;    // its name on the card
    uint32_t changed_ = 1; // grows with every write
    uint32_t sent_ = 0;
};

} // namespace engine
