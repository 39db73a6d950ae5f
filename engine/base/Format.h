// Texts with numbered placeholders: Format("{0}*{1}", id, count). They can have a number pattern: {0:00}, {0:0.#},
// {0:0.00}, {0:#0.#%}. "{{" and "}}" write braces. A placeholder without an argument stays as it is and is logged.
// Without any arguments the pattern is plain text and is returned as it is. Numbers always have a decimal point,
// whatever the device's language; floats are written with at most 7 digits.
#pragma once
#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>

namespace engine {

// One argument, held by value or as a view: it lives only during the call that formats it.
class FormatArg {
public:
    enum class Kind : uint8_t { Signed, Unsigned, Float, Double, Bool, Text };
    FormatArg(bool v) : kind(Kind::Bool), number(v) {}
    template <class T>
        requires(std::integral<T> || std::is_enum_v<T>)
    FormatArg(T v) : kind(std::is_unsigned_v<T> ? Kind::Unsigned : Kind::Signed), number(int64_t(v)) {}
    FormatArg(float v) : kind(Kind::Float), real(v) {}
    FormatArg(double v) : kind(Kind::Double), real(v) {}
    FormatArg(std::string_view v) : kind(Kind::Text), text(v) {}
    FormatArg(const std::string& v) : kind(Kind::Text), text(v) {}
    FormatArg(const char* v) : kind(Kind::Text), text(v ? v : "") {}

    Kind kind;
    int64_t number = 0;
    double real = 0;
    std::string_view text;
};

std::string FormatText(std::string_view pattern, std::initializer_list<FormatArg> args);

template <class... A> std::string Format(std::string_view pattern, const A&... args) {
    return FormatText(pattern, {FormatArg(args)...});
}

// The shortest text that reads back as the same value, with at most 7 digits: "-3", "1.5".
std::string ToText(float value);
std::string ToText(double value);

} // namespace engine
