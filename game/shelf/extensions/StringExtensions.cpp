#include "game/shelf/extensions/StringExtensions.h"

#include "engine/base/Strings.h"
#include "game/assets/files/WWWRequest.h"

#include <algorithm>
#include <clocale>
#include <cwctype>
#include <numeric>

namespace TolvanEngine::Extensions {

static bool IsLower(char32_t c) { return c >= 'a' && c <= 'z'; }
static bool IsLetterOrDigit(char c) { return IsLower(c | 0x20) || (c >= '0' && c <= '9'); }

// ---- joining

std::string FastConcat(std::string_view a, std::string_view b, std::string_view c, std::string_view d,
                       std::string_view e) {
    std::string all;
    all.reserve(a.size() + b.size() + c.size() + d.size() + e.size());
    return all.append(a).append(b).append(c).append(d).append(e);
}

std::string FastJoin(const std::vector<std::string>& texts, std::string_view tail) {
    return engine::Join(texts, "").append(tail);
}

// ---- cutting

std::string StripPrefix(std::string_view text, std::string_view prefix) {
    return std::string(text.substr(text.starts_with(prefix) ? prefix.size() : 0));
}

static std::string Before(std::string_view text, size_t at) {
    return at == text.npos ? "" : std::string(text.substr(0, at));
}
static std::string Behind(std::string_view text, size_t at, size_t size) {
    return at == text.npos ? "" : std::string(text.substr(at + size));
}
std::string AfterFirst(std::string_view text, std::string_view part) {
    return Behind(text, text.find(part), part.size());
}
std::string BeforeFirst(std::string_view text, std::string_view part) { return Before(text, text.find(part)); }
std::string AfterLast(std::string_view text, std::string_view part) {
    return Behind(text, text.rfind(part), part.size());
}
std::string BeforeLast(std::string_view text, std::string_view part) { return Before(text, text.rfind(part)); }

// ---- comparing

int PrefixMatch(std::string_view text, std::string_view prefix) {
    std::u16string a = engine::ToUtf16(text), b = engine::ToUtf16(prefix);
    return int(std::ranges::mismatch(a, b).in1 - a.begin());
}

int Distance(std::string_view source, std::string_view target) {
    std::u16string a = engine::ToUtf16(source), b = engine::ToUtf16(target);
    std::vector<int> row(b.size() + 1); // the distances from the part of `a` so far to each beginning of `b`
    std::iota(row.begin(), row.end(), 0);
    for (size_t i = 1; i <= a.size(); ++i) {
        int corner = std::exchange(row[0], int(i));
        for (size_t j = 1; j <= b.size(); ++j) {
            int above = row[j];
            row[j] = std::min({above + 1, row[j - 1] + 1, corner + (a[i - 1] != b[j - 1])});
            corner = above;
        }
    }
    return row.back();
}

bool IsEmailValid(std::string_view text) {
    size_t at = text.find('@');
    if (at == text.npos) return false;
    for (auto& word : engine::Split(text.substr(0, at), ".")) {
        auto allowed = [](char c) {
            return IsLetterOrDigit(c) || std::string_view("!#$%&'*+/=?^_`{|}~-").find(c) != std::string_view::npos;
        };
        if (word.empty() || !std::ranges::all_of(word, allowed)) return false;
    }
    auto domain = engine::Split(text.substr(at + 1), ".");
    return domain.size() > 1 && std::ranges::all_of(domain, [](const std::string& label) {
               return !label.empty() && IsLetterOrDigit(label.front()) && IsLetterOrDigit(label.back()) &&
                      std::ranges::all_of(label, [](char c) { return c == '-' || IsLetterOrDigit(c); });
           });
}

// ---- lists in one line

std::string ToCSV(const std::vector<std::string>& texts) {
    std::vector<std::string> parts;
    for (auto& text : texts)
        if (!text.empty()) parts.push_back(engine::Trim(text));
    return engine::Join(parts, ", ");
}

std::vector<std::string> ArrayFromCSV(std::string_view text) {
    auto parts = engine::Split(text, ",", true);
    for (auto& part : parts) part = engine::Trim(part);
    return parts;
}

// ---- letters

static locale_t AnyScript() {
    static const locale_t all = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    static const locale_t letters = all ? all : newlocale(LC_CTYPE_MASK, "C", nullptr);
    return letters;
}

static std::string ChangeFirst(std::string_view text, wint_t (*change)(wint_t, locale_t)) {
    if (text.empty()) throw std::out_of_range("an empty text has no first letter");
    size_t rest = 0;
    std::string changed;
    engine::AddCharacter(changed, change(engine::NextCharacter(text, rest), AnyScript()));
    return changed.append(text.substr(rest));
}

std::string UppercaseFirst(std::string text) { return ChangeFirst(text, towupper_l); }
std::string LowercaseFirst(std::string text) { return ChangeFirst(text, towlower_l); }

// Puts a space after the first character wherever the pattern matches, and continues after the characters that matched.
// In the pattern, true stands for a lower-case letter of any alphabet, false for any other character.
static std::u32string Spaced(const std::u32string& text, std::initializer_list<bool> pattern) {
    const auto fits = [](char32_t c, bool small) { return bool(iswlower_l(wint_t(c), AnyScript())) == small; };
    std::u32string spaced;
    for (size_t at = 0; at < text.size();) {
        const std::u32string_view here = std::u32string_view(text).substr(at, pattern.size());
        const bool found = std::ranges::equal(here, pattern, fits);
        spaced += text[at++];
        if (!found) continue;
        spaced.append(U" ").append(here.substr(1));
        at += here.size() - 1;
    }
    return spaced;
}

std::string SplitCamelCase(std::string_view text) {
    std::u32string letters;
    for (size_t at = 0; at < text.size();) letters += engine::NextCharacter(text, at);
    std::string split;
    for (char32_t c : Spaced(Spaced(letters, {false, false, true}), {true, false})) engine::AddCharacter(split, c);
    return split;
}

std::string SeparateCamelCase(std::string_view text, std::string_view separator) {
    std::string separated;
    for (size_t i = 0; i < text.size(); ++i) {
        if (i && text[i] >= 'A' && text[i] <= 'Z' && text[i - 1] >= 'a' && text[i - 1] <= 'z') separated += separator;
        separated += text[i];
    }
    return engine::Trim(separated);
}

std::string ToSpacedCamelCase(std::string_view text) {
    std::string spaced;
    for (size_t at = 0; at < text.size();) {
        const char32_t character = engine::NextCharacter(text, at);
        if (!spaced.empty() && spaced.back() != ' ' && iswupper_l(character, AnyScript())) spaced += ' ';
        engine::AddCharacter(spaced, character);
    }
    return UppercaseFirst(spaced);
}

std::string ToUnixLineEndings(std::string_view text) {
    return engine::Replace(engine::Replace(text, "\r\n", "\n"), "\r", "\n");
}

// ---- paths, addresses and traces

std::string WWWURI(std::string_view path) { return WWWCacheHelp::GetWWWURI(std::string(path)); }
bool IsUnderDirectory(std::string_view fullPath, std::string_view directory) {
    return engine::Replace(fullPath, "\\", "/").find(engine::Replace(directory, "\\", "/") + "/") != std::string::npos;
}

static std::string Shorter(std::string_view trace, int skip, int maximum, auto edit) {
    std::vector<std::string> kept;
    for (std::string& line : engine::Split(trace, "\n")) {
        if (skip-- > 0) continue;
        if (int(kept.size()) >= maximum) break;
        line = engine::Trim(line);
        if (edit(line)) kept.push_back(std::move(line));
    }
    return engine::Join(kept, "\n");
}

std::string MakeStackTraceShorter(std::string_view trace, int skip, int maximum) {
    return Shorter(trace, skip, maximum, [](std::string&) { return true; });
}

std::string MakeStackTraceShorter(std::string_view trace, std::string_view removedPrefix, int skip, int maximum) {
    return Shorter(trace, skip, maximum, [&](std::string& line) {
        line = engine::Replace(line, "at ", "");
        if (line.starts_with(removedPrefix)) return false;
        line = line.substr(0, line.find(" in "));
        return true;
    });
}

engine::DateTime ToDateTime(std::string_view text) {
    constexpr std::string_view form = "0000-00-00 00:00:00 +00:00";
    engine::DateTime result;
    bool fits = std::ranges::equal(text, form, [](char c, char wanted) {
        return wanted == '0' ? c >= '0' && c <= '9' : c == wanted || (wanted == '+' && c == '-');
    });
    if (fits) engine::DateTime::Parse(text, result);
    return result;
}

} // namespace TolvanEngine::Extensions
