#include "game/battle/effects/SkillEffStatistics.h"

#include "game/Common.h"

int SkillEffStatistics::Overlying() const {
    HOOK_RETURN(this);
    return m_overlying;
}

void SkillEffStatistics::SetOverlying(int value) {
    HOOK(this, value);
    m_overlying = std::max(m_overlying, value);
}
