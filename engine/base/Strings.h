// Helpers for texts. All texts are UTF-8; positions and lengths that players can notice (typewriters, name lengths)
// count UTF-16 units: characters outside the basic plane, such as emoji, count two. Nothing depends on the device's
// language.
#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Numbers with white space around them and a sign are read, and floats with an exponent. Nothing else may follow.
// TryParse leaves the result untouched when it fails; the short forms answer 0.
bool TryParse(std::string_view text, int& result);
bool TryParse(std::string_view text, int64_t& result);
bool TryParse(std::string_view text, float& result);
bool TryParse(std::string_view text, double& result);
bool TryParse(std::string_view text, bool& result); // "true" and "false", in any case
int ToInt(std::string_view text);
int64_t ToInt64(std::string_view text);
float ToFloat(std::string_view text);

std::vector<std::string> Split(std::string_view text, std::string_view separator, bool dropEmpty = false);
std::string Join(const std::vector<std::string>& parts, std::string_view separator);
std::string Trim(std::string_view text); // without white space at both ends
std::string Replace(std::string_view text, std::string_view from, std::string_view to);

// For names, codes and addresses: these three know the letters a to z alone, and leave all others as they are.
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
bool EqualNoCase(std::string_view a, std::string_view b);

// Walks characters: answers the one that begins at `at` and moves `at` behind it. A byte that is no part of a character
// reads as U+FFFD.
char32_t NextCharacter(std::string_view text, size_t& at);
void AddCharacter(std::string& text, char32_t character);

size_t Utf16Length(std::string_view text);
// The byte at which the first `units` units end. Half a character does not count.
size_t Utf16Offset(std::string_view text, size_t units);
std::string Utf16Part(std::string_view text, size_t from, size_t count = std::string_view::npos);
std::u16string ToUtf16(std::string_view text);
std::string FromUtf16(std::u16string_view text);

} // namespace engine
