// The ranges of one effect's row without a user, for previews and for the computer player. BattleCache keeps them.
#pragma once
#include "game/battle/effects/SkillRanges.h"

class SkillEffCache : public engine::Object, public SkillRanges {
public:
    explicit SkillEffCache(int _skillEffID);
    void InitRange(); // ranges that can't be read are logged and stay empty

    Ptr<SkilleffData> m_skillEff; // null if there is no such row
};
