#include "game/battle/effects/SkillRanges.h"

#include "game/battle/effects/SkillTexts.h"
#include "game/config/rows/SkillRows.h"

static OrderedSet<Vector2> Joined(OrderedSet<Vector2> front, const OrderedSet<Vector2>& back) {
    for (Vector2 offset : back) front.insert(offset);
    return front;
}

void SkillRanges::ReadRanges(const SkilleffData& row) {
    toRightFrontRange = Extension::ToHashRangeV2(row.frontRange, true);
    toRightBackRange = Extension::ToHashRangeV2(row.backRange, true);
    toLeftFrontRange = Extension::ToHashRangeV2(row.frontRange, false);
    toLeftBackRange = Extension::ToHashRangeV2(row.backRange, false);
    toRightRange = Joined(toRightFrontRange, toRightBackRange);
    toLeftRange = Joined(toLeftFrontRange, toLeftBackRange);
    IsTurnTo = std::ranges::any_of(toRightRange, [&](Vector2 offset) { return !toLeftRange.contains(offset); });
}
