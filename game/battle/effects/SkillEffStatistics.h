// How often a unit has received one buff, and how high its stacks have been. The stars ask for both.
#pragma once
#include "engine/base/Fields.h"

class SkillEffStatistics {
public:
    int Overlying() const;
    void SetOverlying(int value); // keeps the highest

    int m_skillEffId = 0; // the buff
    int m_overlying = 0;
    int m_totalCount = 0;

    using Members = MEMBERS(SkillEffStatistics, m_skillEffId, m_overlying, m_totalCount);
};
