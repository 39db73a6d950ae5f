#include "game/battle/ai/PositionTargetHelper.h"

#include "game/battle/ai/AILog.h"
#include "game/battle/ai/AIManager.h"
#include "game/battle/ai/AIUnit.h"
#include "game/battle/ai/Highest.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/units/RoleNews.h"

namespace {
constexpr const char* logTag = "PositionTarget";

bool Hits(const PositionTarget& target, const RoleNews* role) {
    return std::ranges::count(target.RoleTargetList(), role) > 0;
}
} // namespace

bool PositionTargetHelper::HasTargetInList(const Targets& list) {
    HOOK_RETURN(list);
    return std::ranges::any_of(list, &PositionTarget::HasTarget);
}

bool PositionTargetHelper::HasTargetInList(const Targets& list, PositionTarget& first) {
    HOOK_RETURN(list, engine::hook::Out(first));
    const auto found = std::ranges::find_if(list, &PositionTarget::HasTarget);
    first = found == list.end() ? PositionTarget() : *found;
    return found != list.end();
}

std::vector<RoleNews*> PositionTargetHelper::GetUniqueRoles(const Targets& list) {
    HOOK_RETURN(list);
    std::vector<RoleNews*> units;
    for (auto& target : list)
        for (RoleNews* unit : target.RoleTargetList())
            if (!std::ranges::count(units, unit)) units.push_back(unit);
    return units;
}

PositionTargetHelper::Targets PositionTargetHelper::MaxContainTargetSelect(const Targets& list,
                                                                           const std::vector<RoleNews*>& wanted) {
    HOOK_RETURN(list, wanted);
    auto count = [&](const PositionTarget& target) {
        return std::ranges::count_if(wanted, [&](RoleNews* unit) { return Hits(target, unit); });
    };
    Targets best = Highest(list, count);
    return best.empty() || count(best[0]) == 0 ? Targets() : best;
}

PositionTarget PositionTargetHelper::RandomBestTargetSelect(const Targets& list, const AIUnit& unit) {
    HOOK_RETURN(list, unit);
    if (list.empty()) {
        LogManager::AILogger().LogWarning(logTag, "RandomBestTargetSelect count is 0 , 原地不动s");
        return {unit.CurrentPosition(), FaceDirection::Undecided};
    }
    if (auto here = std::ranges::find(list, unit.CurrentPosition(), &PositionTarget::pos); here != list.end()) {
        AI_LOG(logTag, "原地 不动 结果 是 : {0}", ToText(here->pos));
        return *here;
    }
    Targets near = list;
    std::erase_if(near,
                  [cells = unit.m_MovableIndexs()](auto& target) { return !std::ranges::count(cells, target.pos); });
    const PositionTarget chosen = AIManager::GetBattleRandom(near.empty() ? list : near);
    AI_LOG(logTag, "需要 移动 结果 是 : {0}", ToText(chosen.pos));
    return chosen;
}

float PositionTargetHelper::DistanceTotal(const PositionTarget& target) {
    HOOK_RETURN(target);
    float total = 0;
    for (RoleNews* unit : target.RoleTargetList()) total += Distance(unit->m_place, target.pos);
    return total;
}

PositionTargetHelper::Targets PositionTargetHelper::GetPtListHasRole(const Targets& list, const RoleNews* role) {
    HOOK_RETURN(list, role);
    Targets hitting = list;
    std::erase_if(hitting, [role](auto& target) { return !Hits(target, role); });
    return hitting;
}

std::vector<Vector2> PositionTargetHelper::GetPositionsForTargetATKRole(const Targets& list, const RoleNews* role) {
    HOOK_RETURN(list, role);
    std::vector<Vector2> free;
    for (auto& target : GetPtListHasRole(list, role))
        if (auto* cell = BattleCache::Inst().GetTerrainNews(target.pos); cell && !cell->m_roleNews)
            free.push_back(target.pos);
    return free;
}
