// The cells that an effect reaches, as offsets from its user, for both facings. The back range is what lies behind the
// user, who turns round for it.
#pragma once
#include "game/Common.h"

struct SkilleffData;

struct SkillRanges {
    void ReadRanges(const SkilleffData& row); // throws if they can't be read

    OrderedSet<Vector2> toRightRange, toLeftRange; // front and back together
    OrderedSet<Vector2> toRightFrontRange, toRightBackRange, toLeftFrontRange, toLeftBackRange;
    bool IsTurnTo = false; // the facing makes a difference
};
