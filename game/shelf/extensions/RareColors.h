// More helpers for colours: their brightness, colours as numbers and as texts, from cold blue to hot red. Nothing is
// clamped unless noted.
#pragma once
#include "game/framework/extensions/ColorExtensions.h"

namespace TolvanEngine::Extensions {

inline constexpr float MUL_255 = 255, DIV_255 = 1 / 255.0f; // from a fraction to a byte, and back

inline float Brightness(Color c) { return (c.r + c.g + c.b) / 3; }
Color WithBrightness(Color c, float brightness);
bool IsApproximatelyBlack(Color c);
bool IsApproximatelyWhite(Color c); // if the brightness is about a third or more
inline Color Opaque(Color c) { return c.WithAlpha(1); }
inline Color AlphaAsOne(Color c) { return c.WithAlpha(1); }
inline Color AlphaAsZero(Color c) { return c.WithAlpha(0); }

// ---- as one number: red in the lowest byte, alpha in the highest
Color ToColor(uint32_t value);
inline Color ToColor(int value) { return ToColor(uint32_t(value)); }
inline void FromInt(Color& c, int value) { c = ToColor(value); }
uint32_t ToUInt(Color c); // clamped
inline int ToInt(Color c) { return int(ToUInt(c)); }
inline Color FromRGB(int red, int green, int blue, int alpha = 255) { // 0 to 255 each
    return Color(float(red), float(green), float(blue), float(alpha)) * DIV_255;
}

// ---- as text, always in capitals and without "#"
std::string ToHex(Color c);                    // the same number: opaque red is "FF0000FF", opaque blue "FFFF0000"
std::string ToHex(Color c, bool includeAlpha); // red, green and blue, then alpha: "FF8000"
std::string ColorToHex(engine::Color32 c);     // "FF8000"
inline void FromHex(Color& c, std::string_view hex) { c = HexToColor(hex); }
std::string AsColorTextBlock(Color c, int length = 10); // the alpha as a bar for log lines

// ---- mixing
Vector4 ToHSB(Color c); // hue, saturation, lightness and alpha; all zero for greys. Pure red has the hue 1
Color FromHSB(float hue, float saturation, float brightness, float alpha = 1);
inline Color FromRange(Color start, Color end, float ratio) { return Lerp(start, end, ratio); }

inline constexpr Color Cold{0, 0, 1}, Mild{0, 1, 1}, Warm{0, 1, 0}, Tepid{1, 235 / 255.0f, 4 / 255.0f}, Hot{1, 0, 0};
Color FromTemperature(float value); // from Cold at 0 to Hot at 1

} // namespace TolvanEngine::Extensions
