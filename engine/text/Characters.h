// What text layout needs to know about characters.
#pragma once
#include <string>
#include <string_view>

namespace engine {

bool IsInvisible(char32_t c);    // takes no space: controls, joiners, byte-order marks, variation selectors
bool IsBlank(char32_t c);        // takes space but shows nothing; includes the wide Japanese space
bool IsIdeographic(char32_t c);  // Chinese, Japanese, Korean: as wide as high
bool BreaksAnywhere(char32_t c); // Chinese and Japanese: a line may break on both sides; Korean has spaces for that
bool IsHiragana(char32_t c);     // in Japanese, word endings and the small words in between
bool MayBeginLine(char32_t c);   // not closing punctuation
bool MayEndLine(char32_t c);     // not opening punctuation
bool EndsPhrase(char32_t c);     // a Chinese or Japanese comma, full stop or the like

// How much space a text takes, estimated without a font: 2 for each wide character, 1 for any other visible one.
int Columns(std::string_view text);
std::string WithoutInvisible(std::string_view text);
// For comparing names that look alike: the letters without blanks, all lower-case.
std::string BareLetters(std::string_view name);

} // namespace engine
