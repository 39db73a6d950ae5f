// Helpers for texts. All texts are UTF-8; positions and lengths that players can notice (typewriters, name lengths)
// count UTF-16 units: characters outside the basic plane, such as emoji, count two. Nothing depends on the device's
// language.
#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Numbers may have a sign and white space around them, and floats an exponent. Nothing else may follow. On failure
// TryParse leaves the result untouched, and the short forms return 0.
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

// For names, codes and addresses: only the letters a to z have a case here.
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
bool EqualNoCase(std::string_view a, std::string_view b);

// Steps through characters: returns the one that begins at `at` and moves `at` past it. An invalid byte reads as
// U+FFFD.
char32_t NextCharacter(std::string_view text, size_t& at);
void AddCharacter(std::string& text, char32_t character);

size_t Utf16Length(std::string_view text);
// The byte offset at which the first `units` UTF-16 units end. Half a character doesn't count.
size_t Utf16Offset(std::string_view text, size_t units);
std::string Utf16Part(std::string_view text, size_t from, size_t count = std::string_view::npos);
std::u16string ToUtf16(std::string_view text);
std::string FromUtf16(std::u16string_view text);

} // namespace engine
