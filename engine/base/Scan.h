// Finds the few fixed patterns that the game's texts contain, always in linear time. The parts found point into the
// text that was searched; positions are in bytes.
#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct TextPart {
    size_t at = 0;
    std::string_view text;
};
// Markup tags that show nothing themselves: <b>, <i>, <size=..>, <color=..>, <material=..> and their closing tags.
std::vector<TextPart> FindTags(std::string_view text);

struct LinkTag { // <a href=target>label</a>; the label may span lines
    size_t at = 0;
    std::string_view text, target, label;
};
std::vector<LinkTag> FindLinks(std::string_view text);

struct QuadTag { // <quad name=star size=30 width=1.5 />, a picture in the text; width is its ratio to the height
    size_t at = 0;
    std::string_view text, name;
    float size = 0, width = 0; // a percent sign behind them is allowed and has no effect
};
std::vector<QuadTag> FindQuads(std::string_view text);

} // namespace engine
