#include "engine/base/FormatValues.h"

#include "engine/base/Log.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <span>

namespace engine {

namespace {

// A number as decimal digits: 0.d1d2d3... x 10^point. A float has 7 digits, a double 15, an integer all of its own.
struct Digits {
    char digits[24];
    int count = 0, point = 0;
    bool negative = false;

    int At(int i) const { return i >= 0 && i < count ? digits[i] - '0' : 0; }
    void Trim() {
        while (count > 0 && digits[count - 1] == '0') --count;
        if (count == 0) {
            point = 0;
            negative = false;
        }
    }
    void Round(int decimals) { // halves away from zero
        int keep = point + decimals;
        if (keep >= count) return;
        bool up = At(keep) >= 5;
        count = keep < 0 ? 0 : keep;
        if (up && keep >= 0) {
            int i = count - 1;
            while (i >= 0 && digits[i] == '9') digits[i--] = '0';
            if (i >= 0)
                ++digits[i];
            else {
                std::memmove(digits + 1, digits, size_t(count));
                digits[0] = '1';
                ++count;
                ++point;
            }
        }
        Trim();
    }
};

Digits Split(double value, int precision) { // `value` must be finite
    Digits result;
    char text[40];
    auto end =
        std::to_chars(text, text + sizeof text, std::fabs(value), std::chars_format::scientific, precision - 1).ptr;
    const char* at = text;
    for (; at < end && *at != 'e'; ++at)
        if (*at != '.') result.digits[result.count++] = *at;
    int exponent = 0;
    at += at[1] == '+' ? 2 : 1;
    std::from_chars(at, end, exponent);
    result.point = exponent + 1;
    result.negative = value < 0;
    result.Trim();
    return result;
}

Digits Split(const FormatArg& arg) {
    if (arg.kind == FormatArg::Kind::Float) return Split(arg.real, 7);
    if (arg.kind == FormatArg::Kind::Double) return Split(arg.real, 15);
    Digits result;
    bool negative = arg.kind == FormatArg::Kind::Signed && arg.number < 0;
    uint64_t size = negative ? 0 - uint64_t(arg.number) : uint64_t(arg.number);
    result.count = int(std::to_chars(result.digits, result.digits + sizeof result.digits, size).ptr - result.digits);
    result.point = result.count;
    result.negative = negative;
    result.Trim();
    return result;
}

bool SpecialText(double value, std::string& out) {
    if (std::isfinite(value)) return false;
    out += std::isnan(value) ? "NaN" : value < 0 ? "-Infinity" : "Infinity";
    return true;
}

void AddPlain(std::string& out, const Digits& number) { // without needless zeros
    if (number.negative) out += '-';
    if (number.point <= 0) out += '0';
    for (int i = 0; i < number.point; ++i) out += char('0' + number.At(i));
    if (number.count > number.point) out += '.';
    for (int i = number.point; i < number.count; ++i) out += char('0' + number.At(i));
}

std::string RealText(double value, int precision) {
    std::string out;
    if (SpecialText(value, out)) return out;
    Digits number = Split(value, precision);
    if (number.point >= -4 && number.point <= 16) {
        AddPlain(out, number);
        return out;
    }
    int exponent = number.point - 1;
    number.point = 1;
    AddPlain(out, number);
    out += exponent < 0 ? "E-" : "E+";
    if (std::abs(exponent) < 10) out += '0';
    out += std::to_string(std::abs(exponent));
    return out;
}

void AddText(std::string& out, const FormatArg& arg) {
    char number[24];
    switch (arg.kind) {
    case FormatArg::Kind::Text: out += arg.text; return;
    case FormatArg::Kind::Bool: out += arg.number ? "True" : "False"; return;
    case FormatArg::Kind::Float: out += RealText(arg.real, 7); return;
    case FormatArg::Kind::Double: out += RealText(arg.real, 15); return;
    case FormatArg::Kind::Signed: out.append(number, std::to_chars(number, number + 24, arg.number).ptr); return;
    case FormatArg::Kind::Unsigned: out.append(number, std::to_chars(number, number + 24, uint64_t(arg.number)).ptr);
    }
}

// "0" is a digit that is always written, "#" one that is written if needed, "%" writes a percentage. Anything else is
// copied as it is.
void AddPattern(std::string& out, const FormatArg& arg, std::string_view pattern) {
    bool real = arg.kind == FormatArg::Kind::Float || arg.kind == FormatArg::Kind::Double;
    if (arg.kind == FormatArg::Kind::Text || arg.kind == FormatArg::Kind::Bool) return AddText(out, arg);
    if (real && SpecialText(arg.real, out)) return;

    size_t first = pattern.find_first_of("0#."), last = pattern.find_last_of("0#.");
    if (first == pattern.npos)
        first = last = pattern.size();
    else
        ++last;
    int whole = 0;                // the fewest digits before the point
    int decimals = 0, always = 0; // the most and the fewest digits after the point
    bool point = false;
    for (char c : pattern.substr(first, last - first)) {
        if (c == '.')
            point = true;
        else if (c != '0' && c != '#')
            continue;
        else if (point) {
            ++decimals;
            if (c == '0') always = decimals;
        } else if (c == '0' || whole)
            ++whole;
    }

    Digits number = Split(arg);
    if (pattern.find('%') != pattern.npos && number.count) number.point += 2;
    number.Round(decimals);
    if (number.negative) out += '-';
    out += pattern.substr(0, first);
    for (int i = std::min(0, number.point - whole); i < number.point; ++i) out += char('0' + number.At(i));
    int written = std::max(always, number.count - number.point);
    if (number.count == 0) written = always;
    if (written > 0) out += '.';
    for (int i = 0; i < written; ++i) out += char('0' + number.At(number.point + i));
    out += pattern.substr(last);
}

void Complain(std::string_view what, std::string_view pattern) {
    WriteLog({LogLevel::Error, std::string(what) + " in the text \"" + std::string(pattern) + "\""});
}

} // namespace

static std::string Fill(std::string_view pattern, std::span<const FormatArg> args) {
    std::string out;
    if (args.size() == 0) return std::string(pattern);
    out.reserve(pattern.size() + 16 * args.size());
    for (size_t i = 0; i < pattern.size();) {
        size_t brace = std::min(pattern.find_first_of("{}", i), pattern.size());
        out += pattern.substr(i, brace - i);
        i = brace;
        if (i == pattern.size()) break;
        if (i + 1 < pattern.size() && pattern[i + 1] == pattern[i]) {
            out += pattern[i];
            i += 2;
            continue;
        }
        size_t close = pattern[i] == '{' ? pattern.find('}', i) : pattern.npos;
        std::string_view place = close == pattern.npos ? "" : pattern.substr(i + 1, close - i - 1);
        size_t index = 0;
        auto end = std::from_chars(place.data(), place.data() + place.size(), index);
        std::string_view rest = place.substr(size_t(end.ptr - place.data()));
        if (end.ec != std::errc() || (!rest.empty() && rest[0] != ':')) {
            Complain("Stray brace", pattern);
            out += pattern[i++];
        } else if (index >= args.size()) {
            Complain("Place without an argument", pattern);
            out += pattern.substr(i, close + 1 - i);
            i = close + 1;
        } else {
            const FormatArg& arg = args[index];
            if (rest.size() < 2)
                AddText(out, arg);
            else
                AddPattern(out, arg, rest.substr(1));
            i = close + 1;
        }
    }
    return out;
}

std::string FormatText(std::string_view pattern, std::initializer_list<FormatArg> args) {
    return Fill(pattern, {args.begin(), args.size()});
}

std::string FormatValues(std::string_view pattern, const Value::List& arguments) {
    std::vector<std::string> texts(arguments.size());
    std::vector<FormatArg> args;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const Value& value = arguments[i];
        switch (value.GetKind()) {
        case Value::Bool: args.emplace_back(value.To<bool>()); break;
        case Value::Int: args.emplace_back(value.To<int64_t>()); break;
        case Value::Real: args.emplace_back(value.To<float>()); break; // the game computes with floats
        case Value::None: args.emplace_back(""); break;
        default:
            texts[i] = value.GetKind() == Value::Text ? value.To<std::string>() : value.Describe();
            args.emplace_back(texts[i]);
        }
    }
    return Fill(pattern, args);
}

std::string ToText(float value) { return RealText(value, 7); }
std::string ToText(double value) { return RealText(value, 15); }

} // namespace engine
