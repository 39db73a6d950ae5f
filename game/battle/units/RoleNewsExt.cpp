#include "game/battle/units/RoleNewsExt.h"

#include "engine/base/Sort.h"
#include "game/battle/ai/AILog.h"
#include "game/battle/ai/Highest.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/units/RoleNews.h"

bool RoleNewsExt::isTurnRight(const RoleNews* rn, FaceDirection dir) {
    HOOK_RETURN(rn, dir);
    return dir == FaceDirection::Right || (dir != FaceDirection::Left && rn->currentToRight());
}

FaceDirection RoleNewsExt::TargetDirection(const RoleNews* rn, Vector2 place) {
    HOOK_RETURN(rn, place);
    if (place.x == rn->m_place.x) return FaceDirection::Undecided;
    return place.x > rn->m_place.x ? FaceDirection::Right : FaceDirection::Left;
}

FaceDirection RoleNewsExt::CurrentFaceDirection(const RoleNews* rn) {
    HOOK_RETURN(rn);
    return rn->currentToRight() ? FaceDirection::Right : FaceDirection::Left;
}

bool RoleNewsExt::isNeedTurnAround(const RoleNews* rn, FaceDirection dir) {
    HOOK_RETURN(rn, dir);
    return dir != FaceDirection::All && dir != CurrentFaceDirection(rn);
}

void RoleNewsExt::TurnAround(RoleNews* rn, FaceDirection dir) {
    HOOK(rn, dir);
    if (isNeedTurnAround(rn, dir)) rn->TurnAround(isTurnRight(rn, dir));
}

bool RoleNewsExt::isCanMoveble(const RoleNews* rn) {
    HOOK_RETURN(rn);
    return rn->IsCanMove() && !rn->m_MovablesAndSelf.empty();
}

bool RoleNewsExt::isCanOnlyStand(const RoleNews* rn) {
    HOOK_RETURN(rn);
    return !isCanMoveble(rn) || (rn->m_MovablesAndSelf.size() == 1 && rn->m_MovablesAndSelf[0] == rn->m_place);
}

std::vector<Vector2> RoleNewsExt::GetOutMovableIndexs(RoleNews* rn) {
    HOOK_RETURN(rn);
    auto cells = Tol::inst().battleManager->GetCanGoto(rn);
    std::erase_if(cells, [rn](Vector2 cell) { return std::ranges::count(rn->m_MovablesAndSelf, cell) > 0; });
    engine::SortBy(cells, [rn](Vector2 cell) { return (cell - rn->m_place).LengthSquared(); });
    for (Vector2 cell : cells) AI_LOG("RoleNew", "移动范围外的坐标是 : {0}", ToText(cell));
    return cells;
}

std::vector<Vector2> RoleNewsExt::GetNearestUnitPosition(const RoleNews* rn, const std::vector<Vector2>& positions) {
    HOOK_RETURN(rn, positions);
    return Highest(positions, [rn](Vector2 cell) { return -(cell - rn->m_place).LengthSquared(); });
}

std::vector<Vector2> RoleNewsExt::GetNearestUnitPositionByGroup(const RoleNews* rn, int group) {
    HOOK_RETURN(rn, group);
    std::vector<Vector2> held;
    for (TerrainNews* cell : Tol::inst().battleManager->AllCells())
        if (cell->m_roleNews && cell->m_roleNews->group() == group) held.push_back(cell->m_place());
    return GetNearestUnitPosition(rn, held);
}
