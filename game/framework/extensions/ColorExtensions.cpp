#include "game/framework/extensions/ColorExtensions.h"

#include "engine/base/Strings.h"

#include <charconv>

namespace TolvanEngine::Extensions {

static uint8_t ByteAt(const std::string& hex, size_t at) {
    const std::string digits = at + 2 <= hex.size() ? engine::Trim(hex.substr(at, 2)) : "";
    uint8_t byte = 0;
    const char* end = digits.data() + digits.size();
    if (digits.empty() || std::from_chars(digits.data(), end, byte, 16).ptr != end)
        throw std::invalid_argument("\"" + hex + "\" is not a colour");
    return byte;
}

Color HexToColor(std::string_view hex) {
    if (hex.size() < 6) return {1, 0, 1};
    const std::string digits = engine::Replace(hex, "#", "");
    const uint8_t alpha = digits.size() == 8 ? ByteAt(digits, 6) : 255;
    return engine::Color32{ByteAt(digits, 0), ByteAt(digits, 2), ByteAt(digits, 4), alpha};
}

} // namespace TolvanEngine::Extensions
