#include "game/battle/effects/SkillEffCache.h"

#include "game/config/rows/SkillRows.h"
#include "game/facade/Tol.h"

CLASS(SkillEffCache, KEEPS(SkillEffCache, m_skillEff), Call<&SkillEffCache::InitRange>);

SkillEffCache::SkillEffCache(int _skillEffID) : m_skillEff(Tol::inst().GetExcelData<SkilleffData>(_skillEffID)) {
    InitRange();
}

void SkillEffCache::InitRange() {
    HOOK(this);
    if (!m_skillEff) return;
    try {
        ReadRanges(*m_skillEff);
    } catch (...) { engine::LogException(Format("the range of the effect {0}", m_skillEff->id)); }
}
