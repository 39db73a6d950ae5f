// What a battle asks about its units, and where their skills reach.
#include "game/framework/base/TolvanExtensions.h"

#include "engine/script/HookKept.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/effects/SkillEffCache.h"
#include "game/battle/units/RoleNews.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/SkillRows.h"

using Range = TolvanExtensions::Range;

bool TolvanExtensions::IsHaveMono(const RoleNews* roleNews) {
    HOOK_RETURN(roleNews);
    return roleNews && roleNews->m_roleMono;
}

bool TolvanExtensions::HaveSkillShow(const RoleNews* roleNews, Ptr<FashionData>& fashion) {
    HOOK_RETURN(roleNews, engine::hook::Out(fashion));
    const bool isHero = IsHaveMono(roleNews) && roleNews->actor && roleNews->actorShow && roleNews->actor->IsHero();
    fashion = isHero ? roleNews->fashion : nullptr;
    return fashion && (fashion->skillSpineID != 0 || !fashion->skillShow.empty());
}

const Range& TolvanExtensions::SkillEffRangeV2(const SkilleffData& effect, bool _currentToRight) {
    HOOK_RETURN_KEPT(Range, effect, _currentToRight);
    const SkillEffCache& cache = *BattleCache::Inst().GetSkillEffCache(effect.id);
    return _currentToRight ? cache.toRightRange : cache.toLeftRange;
}
const Range& TolvanExtensions::SkillEffRangeV2_noex(const SkilleffData& effect, bool _currentToRight) {
    HOOK_RETURN_KEPT(Range, effect, _currentToRight);
    return SkillEffRangeV2(effect, _currentToRight);
}
