// What a battle asks about its units.
#include "game/framework/base/TolvanExtensions.h"

#include "game/battle/units/RoleNews.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"

bool TolvanExtensions::IsHaveMono(const RoleNews* roleNews) {
    HOOK_RETURN(roleNews);
    return roleNews && roleNews->m_roleMono;
}

bool TolvanExtensions::HaveSkillShow(const RoleNews* roleNews, Ptr<FashionData>& fashion) {
    HOOK_RETURN(roleNews, engine::hook::Out(fashion));
    const bool isHero =
        IsHaveMono(roleNews) && roleNews->actor && roleNews->actorShow && roleNews->actor->location == 0;
    fashion = isHero ? roleNews->fashion : nullptr;
    return fashion && (fashion->skillSpineID != 0 || !fashion->skillShow.empty());
}
