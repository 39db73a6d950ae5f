#include "engine/text/RichText.h"

#include "engine/base/Scan.h"
#include "engine/base/Strings.h"

namespace engine {

namespace {

constexpr float largestSize = 500;

struct Tag {
    enum Kind : uint8_t { None, Color, Size, Bold, Italic, Material, Count };
    Kind kind = None;
    bool closes = false;
    size_t length = 0;
    Color32 color;
    float size = 0;
};
constexpr std::string_view names[Tag::Count] = {"", "color", "size", "b", "i", "material"};

Tag TagAt(std::string_view text) { // text begins with '<'
    Tag tag;
    size_t end = text.substr(0, 64).find('>');
    if (end == text.npos) return tag;
    std::string_view inside = text.substr(1, end - 1);
    tag.closes = inside.starts_with('/');
    if (tag.closes) inside.remove_prefix(1);
    size_t equals = tag.closes ? inside.npos : inside.find('=');
    std::string_view name = inside.substr(0, equals), value = equals == inside.npos ? "" : inside.substr(equals + 1);
    bool valued = equals != inside.npos;

    bool fits = false;
    for (int kind = Tag::Color; kind < Tag::Count; ++kind)
        if (name == names[kind]) tag.kind = Tag::Kind(kind);
    switch (tag.kind) {
    case Tag::Color: fits = TryParse(value, tag.color); break;
    case Tag::Size: fits = TryParse(value, tag.size) && tag.size > 0 && tag.size <= largestSize; break;
    case Tag::Bold:
    case Tag::Italic: fits = !valued; break;
    case Tag::Material: fits = valued; break;
    default: return {};
    }
    if (!fits && !tag.closes) return {};
    tag.length = end + 1;
    return tag;
}

} // namespace

RichText RichText::Read(std::string_view text, float size, bool tags, bool boxes) {
    RichText result;
    result.styles.push_back({.size = size});
    std::vector<QuadTag> quads;
    if (boxes && tags) quads = FindQuads(text);
    size_t quad = 0;

    // The open tags of each kind; the last one applies.
    std::vector<Color32> colors;
    std::vector<float> sizes;
    int bold = 0, italic = 0;
    auto takeStyle = [&] {
        TextStyle style{.size = sizes.empty() ? size : sizes.back(), .bold = bold > 0, .italic = italic > 0};
        if (!colors.empty()) {
            style.colored = true;
            style.color = colors.back();
        }
        if (!(style == result.styles.back())) result.styles.push_back(style);
    };

    result.characters.reserve(text.size());
    for (size_t at = 0; at < text.size();) {
        if (tags && text[at] == '<') {
            while (quad < quads.size() && quads[quad].at < at) ++quad;
            if (quad < quads.size() && quads[quad].at == at) {
                const QuadTag& box = quads[quad];
                float height = std::min(box.size, largestSize);
                result.styles.push_back({.size = height});
                result.characters.push_back({U'\ufffc', result.units, uint32_t(result.styles.size() - 1),
                                             std::max(std::min(box.width, 100.0f), 0.0001f)});
                takeStyle();
                result.units += uint32_t(Utf16Length(box.text));
                at += box.text.size();
                continue;
            }
            if (Tag tag = TagAt(text.substr(at)); tag.kind) {
                auto change = [&](auto& open, auto value) {
                    if (!tag.closes)
                        open.push_back(value);
                    else if (!open.empty())
                        open.pop_back();
                };
                if (tag.kind == Tag::Color) change(colors, tag.color);
                if (tag.kind == Tag::Size) change(sizes, tag.size);
                if (tag.kind == Tag::Bold) bold = std::max(bold + (tag.closes ? -1 : 1), 0);
                if (tag.kind == Tag::Italic) italic = std::max(italic + (tag.closes ? -1 : 1), 0);
                takeStyle();
                result.units += uint32_t(Utf16Length(text.substr(at, tag.length)));
                at += tag.length;
                continue;
            }
        }
        char32_t code = NextCharacter(text, at);
        result.characters.push_back({code, result.units, uint32_t(result.styles.size() - 1)});
        result.units += code > 0xffff ? 2 : 1;
    }
    return result;
}

std::string WithoutMarkup(std::string_view text) {
    return Replace(text, "<", "<\u200b"); // takes no space, and no tag begins like that
}

std::string VisiblePart(std::string_view text, size_t count) {
    std::string result;
    std::vector<Tag::Kind> open;
    size_t at = 0;
    while (at < text.size()) {
        if (text[at] == '<') {
            if (Tag tag = TagAt(text.substr(at)); tag.kind) {
                if (!count && !tag.closes) break;
                if (!tag.closes)
                    open.push_back(tag.kind);
                else if (auto last = std::find(open.rbegin(), open.rend(), tag.kind); last != open.rend())
                    open.erase(std::next(last).base());
                result += text.substr(at, tag.length);
                at += tag.length;
                continue;
            }
        }
        size_t from = at;
        size_t units = NextCharacter(text, at) > 0xffff ? 2 : 1;
        if (units > count) break;
        count -= units;
        result += text.substr(from, at - from);
    }
    while (!open.empty()) {
        result += "</" + std::string(names[open.back()]) + ">";
        open.pop_back();
    }
    return result;
}

} // namespace engine
