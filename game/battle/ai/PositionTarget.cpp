#include "game/battle/ai/PositionTarget.h"

#include "game/battle/ai/AIManager.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/units/RoleNews.h"

#include <algorithm>

bool PositionTarget::HasTarget() const {
    HOOK_RETURN(this);
    return !VectorTargetList.empty();
}

std::vector<RoleNews*> PositionTarget::AllRoleTargetList() const {
    HOOK_RETURN(this);
    if (m_AllRoleTargetList) return *m_AllRoleTargetList;
    auto& units = m_AllRoleTargetList.emplace();
    for (Vector2 place : VectorTargetList) {
        const TerrainNews* cell = BattleCache::Inst().GetTerrainNews(place);
        if (cell && cell->m_roleNews && !std::ranges::count(units, cell->m_roleNews)) units.push_back(cell->m_roleNews);
    }
    return units;
}

std::vector<RoleNews*> PositionTarget::RoleTargetList() const {
    HOOK_RETURN(this);
    if (m_RoleTargetList) return *m_RoleTargetList;
    auto units = AllRoleTargetList();
    std::erase_if(units, [](RoleNews* unit) { return unit->group() == AIManager::GetNeutralGroup(); });
    return units.empty() ? AllRoleTargetList() : m_RoleTargetList.emplace(std::move(units));
}
