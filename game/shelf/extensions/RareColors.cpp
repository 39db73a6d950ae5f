#include "game/shelf/extensions/RareColors.h"

#include "engine/base/Maths.h"
#include "engine/base/Strings.h"
#include "engine/io/Codec.h"

#include <algorithm>
#include <charconv>
#include <limits>

namespace TolvanEngine::Extensions {

static constexpr float least = std::numeric_limits<float>::denorm_min();

bool IsApproximatelyBlack(Color c) { return c.r + c.g + c.b <= least; }
bool IsApproximatelyWhite(Color c) { return c.r + c.g + c.b >= 1 - least; }

Color WithBrightness(Color c, float brightness) {
    if (IsApproximatelyBlack(c)) return {brightness, brightness, brightness, c.a};
    const float factor = brightness / Brightness(c);
    return {c.r * factor, c.g * factor, c.b * factor, c.a};
}

// ---- numbers and texts

Color ToColor(uint32_t value) {
    return engine::Color32{uint8_t(value), uint8_t(value >> 8), uint8_t(value >> 16), uint8_t(value >> 24)};
}

static uint32_t Byte(float part) { return uint32_t(engine::Clamp01(part) * MUL_255); }
uint32_t ToUInt(Color c) { return Byte(c.r) | Byte(c.g) << 8 | Byte(c.b) << 16 | Byte(c.a) << 24; }

static std::string Capitals(std::initializer_list<uint32_t> bytes) {
    return engine::ToUpper(engine::Hex(std::string(bytes.begin(), bytes.end())));
}
std::string ToHex(Color c) {
    char digits[8];
    return engine::ToUpper({digits, std::to_chars(digits, std::end(digits), ToUInt(c), 16).ptr});
}
std::string ToHex(Color c, bool includeAlpha) {
    return Capitals({Byte(c.r), Byte(c.g), Byte(c.b), Byte(c.a)}).substr(0, includeAlpha ? 8 : 6);
}
std::string ColorToHex(engine::Color32 c) { return Capitals({c.r, c.g, c.b}); }

std::string AsColorTextBlock(Color c, int length) {
    std::string bar;
    for (int i = 0; i < length; ++i) bar += c.a * float(length) > float(i) ? "\u2588" : "\u2593";
    return bar;
}

// ---- mixing

Vector4 ToHSB(Color c) {
    const float max = std::max({c.r, c.g, c.b}), min = std::min({c.r, c.g, c.b}), d = max - min;
    const float lightness = (max + min) / 2;
    if (!(lightness > 0 && d > 0)) return {};
    const float saturation = d / (lightness <= 0.5f ? max + min : 2 - max - min);
    const float dr = (max - c.r) / d, dg = (max - c.g) / d, db = (max - c.b) / d;
    float sixths = 0;
    if (c.r == max)
        sixths = c.g == min ? 5 + db : 1 - dg;
    else if (c.g == max)
        sixths = c.b == min ? 1 + dr : 3 - db;
    else
        sixths = c.r == min ? 3 + dg : 5 - dr;
    return {sixths / 6, saturation, lightness, c.a};
}

Color FromHSB(float hue, float saturation, float brightness, float alpha) {
    const float high =
        brightness <= 0.5f ? brightness * (1 + saturation) : brightness + saturation - brightness * saturation;
    const float low = 2 * brightness - high;
    auto part = [&](float sixths) { // up, along the top, down, along the bottom
        sixths -= std::floor(sixths / 6) * 6;
        return low + (high - low) * engine::Clamp01(sixths < 3 ? sixths : 4 - sixths);
    };
    return {part(hue * 6 + 2), part(hue * 6), part(hue * 6 - 2), alpha};
}

Color FromTemperature(float value) {
    if (value <= 0.25f) return FromRange(Cold, Mild, value * 4);
    if (value <= 0.5f) return FromRange(Warm, Mild, (0.5f - value) * 4);
    if (value <= 0.75f) return FromRange(Tepid, Warm, (0.75f - value) * 4);
    if (value > 0.75f) return FromRange(Hot, Tepid, (1 - value) * 4);
    return Color::White; // not a number
}

} // namespace TolvanEngine::Extensions
