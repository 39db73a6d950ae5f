// Tags in texts: <color=#RRGGBB>, <color=#RRGGBBAA>, <color=red>, <size=30>, <b>, <i> and <material=1>, each with its
// closing tag. They can be nested, and apply until the end of the text if they aren't closed. Anything else is shown as
// it is.
#pragma once
#include "engine/base/Color.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct TextStyle {
    float size = 0;
    bool colored = false, bold = false, italic = false;
    Color32 color; // if coloured
    bool operator==(const TextStyle&) const = default;
};

struct RichText {
    struct Character {
        char32_t code;
        uint32_t unit;      // where it begins in the text, in UTF-16 units, tags counted
        uint32_t style;     // its index in `styles`
        float boxWidth = 0; // the width of a picture, relative to its height, which is the style's size
    };
    std::vector<Character> characters;
    std::vector<TextStyle> styles;
    uint32_t units = 0; // of the whole text

    // With `boxes`, a tag like <quad name=star size=30 width=1.5 /> leaves space for a picture.
    static RichText Read(std::string_view text, float size, bool tags = true, bool boxes = false);
};

// Returns a text that shows its tags as plain characters, for names that players have typed.
std::string WithoutMarkup(std::string_view text);

// A text that shows only the first `count` visible UTF-16 units, for typewriters. Tags stay complete, and open ones are
// closed.
std::string VisiblePart(std::string_view text, size_t count);

} // namespace engine
