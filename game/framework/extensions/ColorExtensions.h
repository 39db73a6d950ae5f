// Lighter and darker colours, which aren't clamped, and colours from texts.
#pragma once
#include "game/Common.h"

namespace TolvanEngine::Extensions {

inline constexpr float LightOffset = 0.0625f;

inline Color Lighter(Color c, float offset = LightOffset) { return {c.r + offset, c.g + offset, c.b + offset, c.a}; }
inline Color Darker(Color c, float offset = LightOffset) { return Lighter(c, -offset); }

// "ff8000" or "#FF8000C0". Magenta for a text that is too short; throws for other characters.
Color HexToColor(std::string_view hex);

} // namespace TolvanEngine::Extensions
