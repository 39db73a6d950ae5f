#include "engine/base/Strings.h"

#include <algorithm>
#include <charconv>

namespace engine {

namespace {

constexpr std::string_view Spaces = " \t\n\r\v\f";

std::string_view Trimmed(std::string_view text) {
    size_t first = text.find_first_not_of(Spaces);
    return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(Spaces) + 1 - first);
}

template <class T> bool Parse(std::string_view text, T& result) {
    text = Trimmed(text);
    if (text.starts_with('+')) {
        text.remove_prefix(1);
        if (text.starts_with('-')) return false;
    }
    size_t digit = text.starts_with('-');
    if (digit >= text.size() || !(text[digit] == '.' || (text[digit] >= '0' && text[digit] <= '9'))) return false;
    T value;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size()) return false;
    result = value;
    return true;
}

char Lower(char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; }
char Upper(char c) { return c >= 'a' && c <= 'z' ? char(c - 32) : c; }

} // namespace

bool TryParse(std::string_view text, int& result) { return Parse(text, result); }
bool TryParse(std::string_view text, int64_t& result) { return Parse(text, result); }
bool TryParse(std::string_view text, float& result) { return Parse(text, result); }
bool TryParse(std::string_view text, double& result) { return Parse(text, result); }
bool TryParse(std::string_view text, bool& result) {
    text = Trimmed(text);
    bool yes = EqualNoCase(text, "true");
    if (!yes && !EqualNoCase(text, "false")) return false;
    result = yes;
    return true;
}

int ToInt(std::string_view text) {
    int value = 0;
    Parse(text, value);
    return value;
}
int64_t ToInt64(std::string_view text) {
    int64_t value = 0;
    Parse(text, value);
    return value;
}
float ToFloat(std::string_view text) {
    float value = 0;
    Parse(text, value);
    return value;
}

std::vector<std::string> Split(std::string_view text, std::string_view separator, bool dropEmpty) {
    std::vector<std::string> parts;
    for (size_t from = 0;;) {
        size_t end = separator.empty() ? text.npos : text.find(separator, from);
        std::string_view part = text.substr(from, end - from);
        if (!part.empty() || !dropEmpty) parts.emplace_back(part);
        if (end == text.npos) return parts;
        from = end + separator.size();
    }
}

std::string Join(const std::vector<std::string>& parts, std::string_view separator) {
    std::string text;
    for (size_t i = 0; i < parts.size(); ++i) {
        if (i) text += separator;
        text += parts[i];
    }
    return text;
}

std::string Trim(std::string_view text) { return std::string(Trimmed(text)); }

std::string Replace(std::string_view text, std::string_view from, std::string_view to) {
    if (from.empty()) return std::string(text);
    std::string result;
    size_t at = 0;
    for (size_t found; (found = text.find(from, at)) != text.npos; at = found + from.size())
        result.append(text.substr(at, found - at)).append(to);
    return result.append(text.substr(at));
}

std::string ToLower(std::string_view text) {
    std::string result(text);
    std::transform(result.begin(), result.end(), result.begin(), Lower);
    return result;
}
std::string ToUpper(std::string_view text) {
    std::string result(text);
    std::transform(result.begin(), result.end(), result.begin(), Upper);
    return result;
}
bool EqualNoCase(std::string_view a, std::string_view b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [](char x, char y) { return Lower(x) == Lower(y); });
}

// How many bytes a character with this first byte has; 0 if none begins with it.
static size_t LengthOf(char32_t first) {
    if (first < 0x80) return 1;
    if (first < 0xC2 || first >= 0xF5) return 0;
    return first < 0xE0 ? 2 : first < 0xF0 ? 3 : 4;
}

char32_t NextCharacter(std::string_view text, size_t& at) {
    auto byte = [&](size_t i) { return i < text.size() ? static_cast<unsigned char>(text[i]) : 0u; };
    const char32_t first = byte(at);
    const size_t length = LengthOf(first);
    if (length <= 1) {
        ++at;
        return length ? first : 0xFFFD;
    }
    char32_t value = first & (0x7F >> length);
    for (size_t i = 1; i < length; ++i) {
        if ((byte(at + i) & 0xC0) != 0x80) {
            ++at;
            return 0xFFFD;
        }
        value = value << 6 | (byte(at + i) & 0x3F);
    }
    bool wrong = (length == 3 && value < 0x800) || (length == 4 && value < 0x10000) || value > 0x10FFFF ||
                 (value >= 0xD800 && value < 0xE000);
    at += wrong ? 1 : length;
    return wrong ? 0xFFFD : value;
}

void AddCharacter(std::string& text, char32_t c) {
    if (c > 0x10FFFF || (c >= 0xD800 && c < 0xE000)) c = 0xFFFD;
    if (c < 0x80) {
        text += char(c);
        return;
    }
    int more = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
    text += char((0xFF00 >> (more + 1) & 0xFF) | c >> 6 * more);
    while (more--) text += char(0x80 | (c >> 6 * more & 0x3F));
}

size_t Utf16Length(std::string_view text) {
    size_t units = 0;
    for (size_t at = 0; at < text.size();) units += NextCharacter(text, at) > 0xFFFF ? 2 : 1;
    return units;
}

size_t Utf16Offset(std::string_view text, size_t units) {
    size_t at = 0;
    for (size_t next = 0; at < text.size() && units; at = next) {
        size_t width = NextCharacter(text, next) > 0xFFFF ? 2 : 1;
        if (width > units) break;
        units -= width;
    }
    return at;
}

std::string Utf16Part(std::string_view text, size_t from, size_t count) {
    size_t start = Utf16Offset(text, from);
    size_t end = count > text.size() ? text.size() : Utf16Offset(text, from + count);
    return std::string(text.substr(start, end - start));
}

std::u16string ToUtf16(std::string_view text) {
    std::u16string result;
    for (size_t at = 0; at < text.size();) {
        char32_t c = NextCharacter(text, at);
        if (c <= 0xFFFF)
            result += char16_t(c);
        else
            result += {char16_t(0xD7C0 + (c >> 10)), char16_t(0xDC00 + (c & 0x3FF))};
    }
    return result;
}

std::string FromUtf16(std::u16string_view text) {
    std::string result;
    for (size_t i = 0; i < text.size(); ++i) {
        char32_t c = text[i];
        if (c >= 0xD800 && c < 0xDC00 && i + 1 < text.size() && text[i + 1] >= 0xDC00 && text[i + 1] < 0xE000)
            c = 0x10000 + ((c - 0xD800) << 10) + (text[++i] - 0xDC00);
        AddCharacter(result, c);
    }
    return result;
}

} // namespace engine
