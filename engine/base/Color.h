// Colours as four floats, normally 0 to 1 and never clamped unless asked, and as four bytes.
#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

struct Color32 {
    uint8_t r = 0, g = 0, b = 0, a = 0;
    bool operator==(const Color32&) const = default;
};

struct Color {
    float r = 0, g = 0, b = 0, a = 0;

    constexpr Color() = default;
    constexpr Color(float r, float g, float b, float a = 1) : r(r), g(g), b(b), a(a) {}
    constexpr Color(Color32 c) : r(c.r / 255.0f), g(c.g / 255.0f), b(c.b / 255.0f), a(c.a / 255.0f) {}

    static const Color White, Black, Clear, Red, Green, Blue;

    Color32 Bytes() const; // clamped and rounded
    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }

    friend constexpr Color operator+(Color a, Color b) { return {a.r + b.r, a.g + b.g, a.b + b.b, a.a + b.a}; }
    friend constexpr Color operator-(Color a, Color b) { return {a.r - b.r, a.g - b.g, a.b - b.b, a.a - b.a}; }
    friend constexpr Color operator*(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }
    friend constexpr Color operator*(Color c, float f) { return {c.r * f, c.g * f, c.b * f, c.a * f}; }
    friend constexpr bool operator==(Color a, Color b) { // less than 0.00001 apart
        Color d = a - b;
        return d.r * d.r + d.g * d.g + d.b * d.b + d.a * d.a < 1e-10f;
    }
};

inline constexpr Color Color::White{1, 1, 1}, Color::Black{0, 0, 0}, Color::Clear{0, 0, 0, 0}, Color::Red{1, 0, 0},
    Color::Green{0, 1, 0}, Color::Blue{0, 0, 1};

Color Lerp(Color a, Color b, float t); // t is clamped to 0 to 1

// Reads "#ff8000", "ff8000", "#ff8000c0" or a rich text name such as "blue". On failure the result stays untouched.
bool TryParse(std::string_view text, Color32& result);

} // namespace engine
