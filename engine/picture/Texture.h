// A picture in memory, and on the graphics card once it has been drawn there. Without a card only the pixels exist.
#pragma once
#include "engine/base/Color.h"
#include "engine/content/Asset.h"
#include "engine/picture/DrawnAside.h"

#include <string>
#include <vector>

namespace engine {

class Texture : public Asset {
public:
    static constexpr int largest = 4096; // on each side; every card can hold that

    Texture() = default;
    Texture(int width, int height, std::vector<Color32> pixels = {}); // rows from the bottom up; empty for a target
    ~Texture() override;

    // PNG or JPEG; null if it is neither or too large. Safe for downloaded data.
    static Held<Texture> Decode(std::string_view bytes);
    // Draws an SVG at its own size times `scale`. Only for our own art: the library hangs or crashes on malicious
    // input. Bundles have such art as PNG.
    static Held<Texture> DrawSvg(std::string_view text, float scale = 1);
    // Like DrawSvg, but only draws when the pixels are first needed: a game without graphics never spends the time.
    static Held<Texture> DrawSvgLater(std::string_view text);
    std::string EncodePng() const;
    Held<Texture> Halved() const; // at half its size, each pixel the mean of four

    int Width() const { return width_; }
    int Height() const { return height_; }
    const std::vector<Color32>& Pixels() const;
    std::vector<Color32> RowsFromTop() const;                               // the pixels as other libraries want them
    void Write(int x, int y, int width, int height, const Color32* pixels); // a part of it, such as a new glyph
    const std::string& Drawing() const { return drawing_; } // the SVG that it shows; empty for other pictures

    bool smooth = true, repeat = false; // a material that shifts it repeats it anyway

private:
    friend class Graphics;
    std::shared_ptr<const PixelRuns> Drawn() const; // null if no other thread has drawn it

    int width_ = 0, height_ = 0;
    mutable std::vector<Color32> pixels_;
    std::string drawing_;                 // the SVG that its pixels can be drawn from, so that they needn't be kept
    DrawnAside aside_;                    // its pixels from other threads, until the card has them
    int changedFrom_ = 0, changedTo_ = 0; // rows written since they were last sent to the card
    uint32_t card_ = 0;                   // its index there, or 0
};

} // namespace engine
