// What the layout of texts must know of characters.
#pragma once
#include <string>
#include <string_view>

namespace engine {

bool IsInvisible(char32_t c);    // takes no room: controls, joiners, byte-order marks, variation selectors
bool IsBlank(char32_t c);        // takes room and shows nothing; the wide one of Japanese is one too
bool IsIdeographic(char32_t c);  // Chinese, Japanese, Korean: as wide as high
bool BreaksAnywhere(char32_t c); // Chinese and Japanese: a line may break on both sides; Korean has spaces for that
bool IsHiragana(char32_t c);     // in Japanese the endings of words, and the small words between them
bool MayBeginLine(char32_t c);   // not closing punctuation
bool MayEndLine(char32_t c);     // not opening punctuation
bool EndsPhrase(char32_t c);     // a pause of Chinese or Japanese

// How much room a text takes without a font at hand: 2 for each wide character, 1 for any other that is seen.
int Columns(std::string_view text);
std::string WithoutInvisible(std::string_view text);
// What tells a name from others that look much the same: its letters without blanks, all of them small.
std::string BareLetters(std::string_view name);

} // namespace engine
