// The cells that a unit holds, how it faces, and where it may go.
#include "game/battle/units/RoleNews.h"

#include "engine/base/Sort.h"
#include "game/battle/board/NodeManager.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/effects/BaseBuff.h"
#include "game/battle/effects/EFFECT.h"
#include "game/battle/hud/BattleMainMono.h"
#include "game/battle/units/PartNews.h"
#include "game/battle/view/RoleMono.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/framework/base/TolvanExtensions.h"

namespace {
TerrainNews* CellAt(Vector2 place) { return BattleCache::Inst().GetTerrainNews(place); }

std::vector<TerrainNews*> CellsHeldBy(const RoleNews* unit) {
    std::vector<TerrainNews*> cells;
    if (auto& board = Tol::inst().nodeManager)
        for (auto& [place, cell] : board->dic_terrainNews)
            if (cell->m_roleNews == unit) cells.push_back(&*cell);
    return cells;
}

// All cells that a large body needs beside this anchor are on the board, and `isAsAsked` is true for each.
bool RestOfBody(const RoleNews& unit, Vector2 anchor, auto&& isAsAsked) {
    return !unit.isHavePart() || std::ranges::all_of(unit.GetBodyArea(), [&](Vector2 offset) {
        const TerrainNews* cell = CellAt(anchor + offset);
        return offset == Vector2::Zero || (cell && isAsAsked(*cell));
    });
}
} // namespace

// ---- its cells

void RoleNews::PlaceTo(Vector2 _place) {
    HOOK(this, _place);
    Leave();
    // The end of a walk was checked for the body as it faced before, and walking may have turned it.
    if (const auto before = std::exchange(facingBeforeWalk_, std::nullopt); before && !IsPartEnter(_place))
        TurnAround(*before);
    m_place = _place;
    Setm_realPlace(_place);

    std::vector<RoleNews*> displaced;
    auto enter = [&](TerrainNews& cell) {
        RoleNews* other = cell.Enter(this);
        if (other && !std::ranges::count(displaced, other)) displaced.push_back(other);
    };
    if (TerrainNews* anchor = CellAt(_place))
        enter(*anchor);
    else
        engine::LogError("Failed: {0} PlaceTo {1} , {2} ", actor->id, ToText(_place), "there is no such cell");
    if (isHavePart())
        for (Vector2 offset : GetBodyArea()) {
            if (TerrainNews* cell = CellAt(_place + offset))
                enter(*cell);
            else
                engine::LogError("Failed: {0} PlaceTo {1} , {2} is invalid", actor->id, ToText(_place),
                                 ToText(_place + offset));
        }
    engine::SortBy(displaced, [](RoleNews* unit) { return unit->actor->id; });
    for (RoleNews* unit : displaced) Tol::inst().battleManager->HitFly(unit, nullptr);
}

void RoleNews::Leave() {
    HOOK(this);
    for (TerrainNews* cell : CellsHeldBy(this)) cell->Leave(this);
}

TerrainNews* RoleNews::terrain() const {
    HOOK_RETURN(this);
    return CellAt(m_realPlace());
}

OrderedSet<Vector2> RoleNews::GetBodyArea() const {
    HOOK_RETURN(this);
    if (!isHavePart()) return {Vector2::Zero};
    OrderedSet<Vector2> area;
    for (int id : m_partIDs)
        for (Vector2 offset : m_partDic.at(id)->partPositions()) area.insert(offset);
    return area;
}

bool RoleNews::IsInPlace(Vector2 _place) const {
    HOOK_RETURN(this, _place);
    return isHavePart() ? PartAt(_place - m_place) != nullptr : _place == m_place;
}

bool RoleNews::IsCanEnter(Vector2 _place) const {
    HOOK_RETURN(this, _place);
    const TerrainNews* cell = CellAt(_place);
    return cell && cell->isEnter(this, false);
}

bool RoleNews::IsPartEnter(Vector2 _place) const {
    HOOK_RETURN(this, _place);
    return RestOfBody(*this, _place, [&](const TerrainNews& cell) { return cell.isEnter(this, true); });
}

bool RoleNews::IsGroundFor(Vector2 place) const {
    HOOK_RETURN(this, place);
    const auto carries = [&](const TerrainNews& cell) { return cell.Carries(*this); };
    const TerrainNews* anchor = CellAt(place);
    return !isHavePart() || (anchor && carries(*anchor) && RestOfBody(*this, place, carries));
}

// Tries this cell first, then the whole board from the nearest corner on.
bool RoleNews::FindRoom(Vector2& place) const {
    HOOK_RETURN(this, engine::hook::Out(place));
    if (IsCanEnter(place)) return true;
    const auto fromNearEdge = [](float at, int step, int size) {
        return float(at < size / 2 ? step : size - 1 - step);
    };
    for (int column = 0; column < NodeManager::Columns; ++column)
        for (int row = 0; row < NodeManager::Rows; ++row) {
            const Vector2 other(fromNearEdge(place.x, column, NodeManager::Columns),
                                fromNearEdge(place.y, row, NodeManager::Rows));
            if (IsCanEnter(other)) {
                place = other;
                return true;
            }
        }
    return false;
}

void RoleNews::TurnAround(bool _toRight) {
    HOOK(this, _toRight);
    const bool turns = _toRight != currentToRight();
    SetcurrentToRight(_toRight);
    if (turns && isHavePart()) ReshapeOnBoard();
    if (m_roleMono) m_roleMono->TurnAround();
    if (auto hud = Hud(); hud && hud->currentSelf() == this) hud->RefreshArrow();
}

// A large body that has turned gives up the cells that it no longer covers and takes the free ones that it now does.
void RoleNews::ReshapeOnBoard() {
    const TerrainNews* anchor = terrain();
    if (!anchor || anchor->m_roleNews != this) return;
    const auto area = GetBodyArea();
    for (TerrainNews* cell : CellsHeldBy(this))
        if (cell != anchor && !area.contains(cell->m_place() - m_realPlace())) cell->Leave(this);
    for (Vector2 offset : area)
        if (TerrainNews* cell = CellAt(m_realPlace() + offset); cell && !cell->m_roleNews && cell->isEnter(this, true))
            cell->Enter(this);
}

// ---- moving

void RoleNews::CheckRoundMoveRange() {
    HOOK(this);
    const SkillbuffData* slowdown = nullptr;
    for (auto& [id, buff] : dic_buffEffect)
        if (buff->m_effect() == EFFECT::SLOWDOWN && (!slowdown || buff->m_skillBuff->priority < slowdown->priority))
            slowdown = buff->m_skillBuff.get();
    const auto slowed = TolvanExtensions::StrToHashSetRangeV2(slowdown ? slowdown->parameterA : "", true);
    const OrderedSet<Vector2>& pattern = slowdown ? slowed : moveRange;

    RoundMoveRange.clear();
    for (Vector2 offset : pattern)
        if (TolvanExtensions::IsValidPlace(m_place + offset)) RoundMoveRange.push_back(m_place + offset);
    m_jumpRange = std::ranges::any_of(RoundMoveRange, [this](Vector2 cell) {
        return std::ranges::none_of(RoundMoveRange,
                                    [cell](Vector2 other) { return (other - cell).LengthSquared() == 1; });
    });
    path().RoundStart();
    CalMovableIndexs();
}

void RoleNews::CalMovableIndexs() {
    HOOK(this);
    m_MovablesAndSelf.clear();
    for (Vector2 cell : std::vector(RoundMoveRange))
        if (IsCanMoveTo(cell)) m_MovablesAndSelf.push_back(cell);
    m_Movables = m_MovablesAndSelf;
    if (std::erase(m_Movables, m_place) == 0) m_MovablesAndSelf.push_back(m_place);
}

bool RoleNews::IsCanMove() const {
    HOOK_RETURN(this);
    return actionTimes() >= 1 && isLive() && !IsHaveEffect(EFFECT::IMPRISON) && !IsHaveEffect(EFFECT::PALSY);
}

bool RoleNews::m_isCanDrag() const {
    HOOK_RETURN(this);
    auto& tol = Tol::inst();
    auto& state = BattleCache::Inst();
    if (!IsCanMove() || !m_roleMono || group() != PlayerSide || tol.isAIEnable(PlayerSide)) return false;
    return state.actGroup() == PlayerSide && (!state.IsReadyUniqueSkill || tol.battleManager->currentRole() == this);
}

bool RoleNews::IsCanMoveTo(Vector2 _target) const {
    HOOK_RETURN(this, _target);
    return new_path.MoveState(_target) && IsCanMove() && IsCanEnter(_target);
}

void RoleNews::MoveTo(Vector2 _target, bool _jump, bool _smoothMove, float _moveTime) {
    HOOK(this, _target, _jump, _smoothMove, _moveTime);
    m_lastPlace = m_realPlace();
    if (!m_roleMono || m_lastPlace == _target) return PlaceTo(_target);
    if (!_jump) {
        PlaceTo(_target);
        return m_roleMono->MoveTo(_smoothMove, _moveTime);
    }
    facingBeforeWalk_ = currentToRight();
    std::vector<Vector2> cells;
    for (const Point& point : path().FindPath(m_lastPlace, _target, !m_jumpRange)) cells.push_back(point.place);
    m_roleMono->MoveToRunAni(std::move(cells), m_lastPlace);
}

void RoleNews::MoveRun(Vector2 _target) {
    HOOK(this, _target);
    MoveTo(_target, true, false, 0);
}
