// Places each character of a text. Results are cached, so asking again for an unchanged text costs only a comparison.
// Sizes are in the text's own units; y grows downwards from its top edge.
#pragma once
#include "engine/base/Vector.h"
#include "engine/text/Font.h"
#include "engine/text/RichText.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

class TextLayout {
public:
    struct Look {
        Held<Font> font; // null shows nothing and takes no space
        float size = 0;
        float lineSpacing = 1; // relative to the font's own
        bool tags = true, boxes = false;
        bool typed = false;      // being typed by a player, so only a word that no longer fits moves
        bool evenDigits = false; // all digits are as wide as a 0
        bool operator==(const Look&) const = default;
    };
    struct Place {
        float x = 0, advance = 0; // from the line's beginning
        const Font::Letter* letter = nullptr;
    };
    struct Line {
        uint32_t first = 0, end = 0; // characters
        float width = 0;             // without the spaces at which it was broken
        float base = 0;              // y of the baseline
    };

    void Set(std::string_view text, const Look& look);
    Vector2 Size() const { return size_; }       // with explicit line breaks only
    float Height(float width);                   // broken at that width
    const std::vector<Line>& Break(float width); // pass `nowhere` for explicit line breaks only
    static constexpr float nowhere = 1e30f;

    const RichText& Text() const { return rich_; }
    const std::vector<Place>& Places() const { return places_; } // as last broken

private:
    class Breaker;
    void Measure();
    std::string text_;
    Look look_;
    RichText rich_;
    std::vector<Place> places_;
    std::vector<Line> lines_;
    Vector2 size_;
    float height_ = 0;
    float width_ = -1; // the width that it was last broken for
};

} // namespace engine
