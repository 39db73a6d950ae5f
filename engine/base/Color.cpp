#include "engine/base/Color.h"

#include "engine/base/Maths.h"

#include <charconv>

namespace engine {

Color32 Color::Bytes() const {
    auto byte = [](float part) { return uint8_t(Clamp01(part) * 255 + 0.5f); };
    return {byte(r), byte(g), byte(b), byte(a)};
}

Color Lerp(Color a, Color b, float t) { return a + (b - a) * Clamp01(t); }

bool TryParse(std::string_view text, Color32& result) {
    static constexpr struct {
        std::string_view name;
        uint32_t rgb;
    } names[] = {
        {"aqua", 0x00ffff},    {"black", 0x000000},    {"blue", 0x0000ff},      {"brown", 0xa52a2a},
        {"cyan", 0x00ffff},    {"darkblue", 0x0000a0}, {"fuchsia", 0xff00ff},   {"green", 0x008000},
        {"grey", 0x808080},    {"gray", 0x808080},     {"lightblue", 0xadd8e6}, {"lime", 0x00ff00},
        {"magenta", 0xff00ff}, {"maroon", 0x800000},   {"navy", 0x000080},      {"olive", 0x808000},
        {"orange", 0xffa500},  {"purple", 0x800080},   {"red", 0xff0000},       {"silver", 0xc0c0c0},
        {"teal", 0x008080},    {"white", 0xffffff},    {"yellow", 0xffff00},
    };
    uint32_t value = 0;
    for (auto& known : names)
        if (known.name == text) {
            value = known.rgb;
            result = {uint8_t(value >> 16), uint8_t(value >> 8), uint8_t(value), 255};
            return true;
        }
    if (text.starts_with('#')) text.remove_prefix(1);
    if (text.size() != 6 && text.size() != 8) return false;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
    if (error != std::errc() || end != text.data() + text.size()) return false;
    if (text.size() == 6) value = value << 8 | 255;
    result = {uint8_t(value >> 24), uint8_t(value >> 16), uint8_t(value >> 8), uint8_t(value)};
    return true;
}

} // namespace engine
