#include "game/battle/effects/TargetInfo.h"

#include "game/battle/ai/PositionTargetHelper.h"
#include "game/battle/units/RoleNews.h"

CLASS(TargetInfo, KEEPS(TargetInfo, m_roleNews, PositionTargets_InRange), Member<&TargetInfo::m_HasTarget>,
      Member<&TargetInfo::m_isHasCal>, Call<&TargetInfo::Cal>, Call<&TargetInfo::HasTargetInRange>);

void TargetInfo::Cal() {
    HOOK(this);
    m_HasTarget = PositionTargetHelper::HasTargetInList(PositionTargets_InRange);
    m_isHasCal = true;
}

bool TargetInfo::HasTargetInRange() const {
    HOOK_RETURN(this);
    return m_HasTarget;
}
