#include "engine/text/Characters.h"

#include "engine/base/Strings.h"

#include <cwctype>
#include <locale.h>

namespace engine {

bool IsInvisible(char32_t c) {
    return c < 0x20 || (c >= 0x7f && c < 0xa0) || c == 0xad || c == 0x34f || (c >= 0x200b && c <= 0x200f) ||
           (c >= 0x2028 && c <= 0x202e) || (c >= 0x2060 && c <= 0x206f) || (c >= 0xfe00 && c <= 0xfe0f) ||
           c == 0xfeff || (c >= 0xfff9 && c <= 0xfffb) || (c >= 0xe0000 && c <= 0xe01ef);
}

bool IsBlank(char32_t c) {
    constexpr std::u32string_view others = U" \u00a0\u1680\u202f\u205f\u2800\u3000\u3164";
    return others.find(c) != others.npos || (c >= 0x2000 && c <= 0x200a);
}

bool IsIdeographic(char32_t c) {
    return (c >= 0x1100 && c <= 0x11ff) || (c >= 0x2e80 && c <= 0xa4cf) || (c >= 0xac00 && c <= 0xd7ff) ||
           (c >= 0xf900 && c <= 0xfaff) || (c >= 0xfe30 && c <= 0xfe4f) || (c >= 0xff00 && c <= 0xffef) ||
           (c >= 0x1f300 && c <= 0x1faff) || (c >= 0x20000 && c <= 0x3ffff);
}

bool BreaksAnywhere(char32_t c) {
    const bool hangul = (c >= 0x1100 && c <= 0x11ff) || (c >= 0x3130 && c <= 0x318f) || (c >= 0xa960 && c <= 0xd7ff);
    return IsIdeographic(c) && !hangul;
}

bool IsHiragana(char32_t c) { return c >= 0x3041 && c <= 0x309f; }

bool MayBeginLine(char32_t c) {
    return std::u32string_view(
               U"!%),.:;?]}¢°·’”†‡›℃∶、。〃〆〉》」』】〕〗〞﹐﹑﹒﹔﹕﹖﹗﹚﹜！＂％＇），．：；？］｀｜｝～｡｣､･"
               U"ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶーゝゞヽヾ々…—")
               .find(c) == std::u32string_view::npos;
}

bool MayEndLine(char32_t c) {
    return std::u32string_view(U"([{£¥‘“‹«〈《「『【〔〖〝﹙﹛（［｛｢＄￥").find(c) == std::u32string_view::npos;
}

bool EndsPhrase(char32_t c) { return std::u32string_view(U"、。，．！？：；").find(c) != std::u32string_view::npos; }

int Columns(std::string_view text) {
    int columns = 0;
    for (size_t at = 0; at < text.size();) {
        const char32_t c = NextCharacter(text, at);
        columns += IsInvisible(c) ? 0 : IsIdeographic(c) ? 2 : 1;
    }
    return columns;
}

std::string WithoutInvisible(std::string_view text) {
    std::string rest;
    for (size_t at = 0, from = 0; at < text.size(); from = at)
        if (!IsInvisible(NextCharacter(text, at))) rest += text.substr(from, at - from);
    return rest;
}

std::string BareLetters(std::string_view name) {
    static const locale_t anyScript = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    std::string letters;
    for (size_t at = 0; at < name.size();)
        if (const char32_t c = NextCharacter(name, at); !IsInvisible(c) && !IsBlank(c))
            AddCharacter(letters, anyScript ? char32_t(towlower_l(wint_t(c), anyScript)) : c);
    return letters;
}

} // namespace engine
