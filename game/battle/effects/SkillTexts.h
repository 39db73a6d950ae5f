// Reads the texts in the rows of skill effects and of their shows.
#pragma once
#include "game/Common.h"
#include "game/battle/effects/SkillShowEvent.h"

namespace SkillExtension {

class Extension {
public:
    // "frame*kind*parameter|...", in the order of the text. Logs the show's id and raises if it can't be read.
    static std::vector<SkillShowEvent> ToSkillShowEvents(int _id, const std::string& _str);
    static float FloatParse(const std::string& _tryNum); // 0 for what is no number
    static int IntParse(const std::string& _tryNum);     // 0 for what is no whole number
    // "1*0|2*0" as a unit that faces that way sees it. Raises if it can't be read.
    static OrderedSet<Vector2> ToHashRangeV2(const std::string& _range, bool _currentToRight);
    static OrderedSet<Vector2> ToHashRangeV2_NoExt(const std::string& _range, bool _currentToRight);
};

// These raise where the text is no such number.
int StrictInt(std::string_view text);
float StrictFloat(std::string_view text);
std::vector<int> StrictInts(std::string_view text, std::string_view separator = "|"); // none of an empty text
// The parts of a text; raises if there are fewer than `least`.
std::vector<std::string> FieldsOf(std::string_view text, size_t least, std::string_view separator = "|");

} // namespace SkillExtension

using SkillExtension::Extension;
