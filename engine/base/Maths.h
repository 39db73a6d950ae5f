// Rounding by name, and small helpers for numbers. A result that does not fit is the nearest number that does.
#pragma once
#include <cmath>
#include <cstdint>

namespace engine {

int ToNearestInt(double whole); // for a value that is already whole; NaN gives 0

inline int RoundHalfEven(double value) { return ToNearestInt(std::nearbyint(value)); } // 2.5 -> 2, 3.5 -> 4
inline int Floor(double value) { return ToNearestInt(std::floor(value)); }             // 2.9 -> 2, -2.9 -> -3

// The remainder of a division, with the sign of `value`, like % for integers.
inline float Remainder(float value, float by) { return std::fmod(value, by); }

constexpr float Clamp01(float t) { return t > 0 ? t < 1 ? t : 1 : 0; }
constexpr float Lerp(float a, float b, float t) { return a + (b - a) * Clamp01(t); }

constexpr float DegreesToRadians = 0.017453292f, RadiansToDegrees = 57.29578f;

} // namespace engine
