// Helpers for texts: bytes, hex digits and streams, the length of rich text, the next version, readable JSON.
#pragma once
#include "engine/base/Scan.h"
#include "game/Common.h"

#include <iosfwd>

namespace TolvanEngine::Utils {

struct StringUtils {
    // What counts as a tag. engine::FindTags finds exactly these, and needs no pattern for it.
    static constexpr const char* REGEX_TAGS =
        "<b>|</b>|<i>|</i>|<size=.*?>|</size>|<color=.*?>|</color>|<material=.*?>|</material>";
    static constexpr const char* INDENT_STRING = "    ";

    // The tags of rich text, left to right, and how many UTF-16 units the text has without them.
    static std::vector<engine::TextPart> GetRegexMatchedTags(std::string_view text, int& lengthWithoutTags);

    static std::string FromBytes(std::string_view bytes); // UTF-8, unless a mark at the start says UTF-16 or UTF-32
    static std::string ToHexStringFromBytes(std::string_view bytes); // "AB01"
    static std::istringstream ToMemoryStream(std::string_view text); // with a byte-order mark before the text
    static std::string Concat(const std::vector<std::string>& texts);
    static std::string StripUnicodeSurrogates(std::string_view text); // without emoji and all else that takes two units

    static std::string
    RollVerionNumber(std::string_view version); // "1.0.9": "1.0.10"; throws if it doesn't end in a number
    // Each character once, in order of their codes and without line breaks: what a font has to contain. Accents and the
    // like stay with their letter.
    static std::string GetUniqueString(std::string_view text);
    static std::string GetUniqueStringFromFile(const std::vector<std::string>& paths);
    static std::string FormatJson(std::string_view json); // on several lines; brackets inside strings break them too
};

} // namespace TolvanEngine::Utils
