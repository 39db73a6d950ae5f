// Reads the texts in the rows of skill effects and of their shows.
#pragma once
#include "game/Common.h"
#include "game/battle/effects/SkillShowEvent.h"
#include "game/config/TextList.h"

namespace SkillExtension {

class Extension {
public:
    // "frame*kind*parameter|...", in the order of the text. Logs the show's id and throws if it can't be read.
    static std::vector<SkillShowEvent> ToSkillShowEvents(int _id, const std::string& _str);
    static float FloatParse(std::string_view _tryNum); // 0 if it isn't a number
    static int IntParse(std::string_view _tryNum);     // 0 if it isn't a whole number
    // "1*0|2*0", mirrored for a unit that faces left. Throws if it can't be read.
    static OrderedSet<Vector2> ToHashRangeV2(const std::string& _range, bool _currentToRight);
    static OrderedSet<Vector2> ToHashRangeV2_NoExt(const std::string& _range, bool _currentToRight);
};

} // namespace SkillExtension

using SkillExtension::Extension;
