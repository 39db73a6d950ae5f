#include "game/framework/utils/StringUtils.h"

#include "engine/base/Strings.h"
#include "engine/io/Codec.h"
#include "engine/io/Files.h"

#include <algorithm>
#include <set>
#include <sstream>

namespace TolvanEngine::Utils {

std::vector<engine::TextPart> StringUtils::GetRegexMatchedTags(std::string_view text, int& lengthWithoutTags) {
    auto tags = engine::FindTags(text);
    lengthWithoutTags = int(engine::Utf16Length(text));
    for (auto& tag : tags) lengthWithoutTags -= int(engine::Utf16Length(tag.text));
    return tags;
}

// ---- bytes

// Text in units of two or four bytes.
static std::string Decode(std::string_view bytes, size_t size, bool bigEnd) {
    std::u32string units;
    for (size_t at = 0; at + size <= bytes.size(); at += size) {
        char32_t unit = 0;
        for (size_t i = 0; i < size; ++i) unit = unit << 8 | uint8_t(bytes[at + (bigEnd ? i : size - 1 - i)]);
        units += unit;
    }
    if (size == 2) return engine::FromUtf16(std::u16string(units.begin(), units.end()));
    std::string text;
    for (char32_t character : units) engine::AddCharacter(text, character);
    return text;
}

std::string StringUtils::FromBytes(std::string_view bytes) {
    using namespace std::string_view_literals;
    struct {
        std::string_view mark;
        size_t size;
        bool bigEnd;
    } const forms[] = {{"\xEF\xBB\xBF"sv, 1, false},
                       {"\xFF\xFE\0\0"sv, 4, false}, // before the shorter mark that it starts with
                       {"\0\0\xFE\xFF"sv, 4, true},
                       {"\xFF\xFE"sv, 2, false},
                       {"\xFE\xFF"sv, 2, true}};
    for (auto& form : forms) {
        if (!bytes.starts_with(form.mark)) continue;
        bytes.remove_prefix(form.mark.size());
        return form.size == 1 ? std::string(bytes) : Decode(bytes, form.size, form.bigEnd);
    }
    return std::string(bytes);
}

std::string StringUtils::ToHexStringFromBytes(std::string_view bytes) { return engine::ToUpper(engine::Hex(bytes)); }

std::istringstream StringUtils::ToMemoryStream(std::string_view text) {
    return std::istringstream("\xEF\xBB\xBF" + std::string(text));
}

std::string StringUtils::Concat(const std::vector<std::string>& texts) { return engine::Join(texts, ""); }

std::string StringUtils::StripUnicodeSurrogates(std::string_view text) {
    std::string kept;
    for (size_t at = 0; at < text.size();)
        if (char32_t character = engine::NextCharacter(text, at); character < 0x10000)
            engine::AddCharacter(kept, character);
    return kept;
}

// ---- versions, fonts, JSON

std::string StringUtils::RollVerionNumber(std::string_view version) {
    size_t point = version.rfind('.');
    int number = 0;
    if (point == version.npos || !engine::TryParse(version.substr(point + 1), number))
        throw std::invalid_argument("\"" + std::string(version) + "\" is not a version that can be counted up");
    int64_t next = int64_t(number) + 1;
    engine::LogInfo("Incremented number to: {0}", next);
    return Format("{0}.{1}", version.substr(0, point), next);
}

static bool JoinsTheLast(char32_t c) { // accents, the voicing marks of kana, variation selectors
    constexpr std::pair<char32_t, char32_t> marks[] = {{0x300, 0x36F},   {0x1AB0, 0x1AFF}, {0x1DC0, 0x1DFF},
                                                       {0x20D0, 0x20FF}, {0x3099, 0x309A}, {0xFE00, 0xFE0F},
                                                       {0xFE20, 0xFE2F}};
    return std::ranges::any_of(marks, [c](auto& range) { return c >= range.first && c <= range.second; });
}

std::string StringUtils::GetUniqueString(std::string_view text) {
    std::set<std::string> elements; // sorted as bytes, which is the order of codes
    std::string element;
    for (size_t at = 0; at < text.size();) {
        char32_t character = engine::NextCharacter(text, at);
        if (!JoinsTheLast(character)) elements.insert(std::exchange(element, ""));
        if (character != '\n' && character != '\r') engine::AddCharacter(element, character);
    }
    elements.insert(element);
    return Concat({elements.begin(), elements.end()});
}

std::string StringUtils::GetUniqueStringFromFile(const std::vector<std::string>& paths) {
    std::string all, one;
    for (auto& path : paths) {
        if (!engine::ReadFile(path, one)) throw std::runtime_error("Cannot read " + path);
        all += FromBytes(one);
    }
    return GetUniqueString(all);
}

std::string StringUtils::FormatJson(std::string_view json) {
    std::string result;
    size_t depth = 0;
    bool inText = false;
    auto newLine = [&] {
        result += '\n';
        for (size_t level = 0; level < depth; ++level) result += INDENT_STRING;
    };
    for (char c : json) {
        if (c == '}' || c == ']') {
            depth -= depth > 0;
            newLine();
        }
        result += c;
        if (c == '"') inText = !inText;
        if (c == '{' || c == '[') {
            ++depth;
            newLine();
        }
        if (c == ',' && !inText) newLine();
    }
    return result;
}

} // namespace TolvanEngine::Utils
