// Helpers for texts.
#pragma once
#include "engine/base/DateTime.h"
#include "game/Common.h"

namespace TolvanEngine::Extensions {

template <class T> std::string TextOf(const T& value) { // as in log lines
    if constexpr (requires { value.ToString(); })
        return value.ToString();
    else if constexpr (requires { value->ToString(); })
        return value->ToString();
    else if constexpr (requires { value->Name(); })
        return value->Name();
    else
        return engine::Format("{0}", value);
}

// ---- joining
std::string FastConcat(std::string_view a, std::string_view b, std::string_view c = {}, std::string_view d = {},
                       std::string_view e = {});
template <class T>
    requires(!std::convertible_to<const T&, std::string_view>)
std::string FastConcat(std::string_view text, const T& value) {
    return FastConcat(text, std::string_view(TextOf(value)));
}
std::string FastJoin(const std::vector<std::string>& texts, std::string_view tail = {}); // the tail once, at the end

// ---- cutting; "" if the part doesn't occur
std::string StripPrefix(std::string_view text, std::string_view prefix); // the whole text if it has no such prefix
std::string AfterFirst(std::string_view text, std::string_view part);
std::string BeforeFirst(std::string_view text, std::string_view part);
std::string AfterLast(std::string_view text, std::string_view part);
std::string BeforeLast(std::string_view text, std::string_view part);

// ---- comparing, in UTF-16 units
int PrefixMatch(std::string_view text, std::string_view prefix); // the length of their common start
int Distance(std::string_view source, std::string_view target);  // insertions, deletions and substitutions between them
bool IsEmailValid(std::string_view text);

// ---- lists in one line
std::string ToCSV(const std::vector<std::string>& texts); // "a, b"; empty ones are left out
std::vector<std::string> ArrayFromCSV(std::string_view text);

// ---- letters
std::string UppercaseFirst(std::string text);                                     // throws for an empty text
std::string LowercaseFirst(std::string text);                                     // throws for an empty text
std::string SplitCamelCase(std::string_view text);                                // "HTMLParser": "HTML Parser"
std::string SeparateCamelCase(std::string_view text, std::string_view separator); // "playerName", "_": "player_Name"
std::string ToSpacedCamelCase(std::string_view text);                             // "maxHp": "Max Hp"
std::string ToUnixLineEndings(std::string_view text);

// ---- paths, addresses and traces
std::string WWWURI(std::string_view path); // the address of a local file
bool IsUnderDirectory(std::string_view fullPath, std::string_view directory);
std::string MakeStackTraceShorter(std::string_view trace, int skip, int maximum);
// Drops the lines that begin with `removedPrefix`, and the source locations.
std::string MakeStackTraceShorter(std::string_view trace, std::string_view removedPrefix, int skip, int maximum);
// Exactly "2024-01-31 18:05:00 +08:00", as the same instant on the local clock; anything else is the earliest date.
engine::DateTime ToDateTime(std::string_view text);

} // namespace TolvanEngine::Extensions
