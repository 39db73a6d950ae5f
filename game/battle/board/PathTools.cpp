#include "game/battle/board/PathTools.h"

#include "game/battle/board/TerrainNews.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/effects/EFFECT.h"
#include "game/battle/units/RoleNews.h"
#include "game/config/rows/MissionRows.h"
#include "game/framework/base/TolvanExtensions.h"

#include <algorithm>

namespace {
bool IsAloft(const RoleNews& unit) { return unit.IsHaveEffect(EFFECT::PLANES) || unit.IsHaveEffect(EFFECT::FLY); }

bool EndsWalk(Vector2 place) {
    const TerrainNews* cell = BattleCache::Inst().GetTerrainNews(place);
    const auto terrain = cell ? cell->m_terrainData() : nullptr;
    return terrain && terrain->isStop != 0;
}

bool Lists(const std::vector<Vector2>& cells, Vector2 place) {
    return std::ranges::any_of(cells, [place](Vector2 cell) { return cell.SameKey(place); });
}
} // namespace

void Point::Compute(const Point& lastPoint, int lastIndex) {
    HOOK(this, lastPoint, lastIndex);
    if (step != 0 && lastPoint.step + 1 >= step) return;
    parentPoint = lastIndex;
    step = lastPoint.step + 1;
}

// ---- what it can reach this turn

void PathTools::RoundStart() {
    HOOK(this);
    list_stop.clear();
    CheckTerrainState();
}

void PathTools::CheckTerrainState() {
    HOOK(this);
    list_stop.clear();
    if (!IsAloft(*role))
        for (Vector2 place : std::vector(role->RoundMoveRange))
            if (auto* cell = BattleCache::Inst().GetTerrainNews(place); cell && !cell->IsCanThrough())
                list_stop.push_back(place);
    CheckMoveRange();
}

void PathTools::CheckMoveRange() {
    HOOK(this);
    dic_moveState.clear();
    const bool moves = role->IsCanMove(), aloft = IsAloft(*role);
    for (Vector2 place : std::vector(role->RoundMoveRange)) {
        if (dic_moveState.contains(place)) continue;
        dic_moveState[place] = place == role->m_place || (moves && aloft);
        if (moves && !aloft)
            for (const Point& point : FindPath(role->m_place, place, true)) dic_moveState[point.place] = 1;
    }
}

bool PathTools::MoveState(Vector2 _place) const {
    HOOK_RETURN(this, _place);
    const auto state = dic_moveState.find(_place);
    return state != dic_moveState.end() && state->second == 1;
}

// ---- the search, breadth first. A cell is closed as soon as it is found: no later way to it could be shorter.

Path PathTools::FindPath(Vector2 _start, Vector2 _target, bool _isNormal) const {
    HOOK_RETURN(this, _start, _target, _isNormal);
    std::vector<Vector2> closed{_start};
    if (!IsValidPoint(_target, _isNormal, closed)) return {};
    const bool aloft = IsAloft(*role);
    std::vector<Point> found{{_start}};
    for (size_t next = 0; next < found.size(); ++next) {
        const Point from = found[next];
        if (!aloft && from.place != role->m_place && EndsWalk(from.place)) continue;
        for (Point& point : SurroundPoints(from.place, _isNormal, closed)) {
            point.Compute(from, int(next));
            found.push_back(point);
            closed.push_back(point.place);
            if (point.place == _target) return GetPath(_target, found);
        }
    }
    return {};
}

bool PathTools::IsCanPathTo(Vector2 _start, Vector2 _target) const {
    HOOK_RETURN(this, _start, _target);
    return !FindPath(_start, _target, true).empty();
}

bool PathTools::IsValidPoint(Vector2 _place, bool _isNormal, const std::vector<Vector2>& _closeList) const {
    HOOK_RETURN(this, _place, _isNormal, _closeList);
    return TolvanExtensions::IsValidPlace(_place) && (!_isNormal || Lists(role->RoundMoveRange, _place)) &&
           !Lists(_closeList, _place);
}

std::vector<Point> PathTools::SurroundPoints(Vector2 _place, bool _isNormal,
                                             const std::vector<Vector2>& _closeList) const {
    HOOK_RETURN(this, _place, _isNormal, _closeList);
    std::vector<Point> points;
    for (Vector2 step : {Vector2::Left, Vector2::Right, Vector2::Up, Vector2::Down})
        if (IsValidPoint(_place + step, _isNormal, _closeList)) points.push_back({_place + step});
    return points;
}

Path PathTools::GetPath(Vector2 _target, const std::vector<Point>& _openList) const {
    HOOK_RETURN(this, _target, _openList);
    Path path;
    const auto end = std::ranges::find(_openList, _target, &Point::place);
    if (end == _openList.end()) return path;
    for (Point point = *end; point.parentPoint >= 0; point = _openList[size_t(point.parentPoint)])
        path.push_back(point);
    std::ranges::reverse(path);
    return path;
}

int PathTools::SortPoint(const Point& a, const Point& b) {
    HOOK_RETURN(a, b);
    return a.step < b.step ? -1 : a.step > b.step;
}

bool PathTools::isCanMoveToByPath(const Path& points, Vector2& result) const {
    HOOK_RETURN(this, points, engine::hook::Out(result));
    const auto reached = std::ranges::find_if(points, [this](const Point& point) {
        return Lists(role->RoundMoveRange, point.place) && role->IsCanMoveTo(point.place);
    });
    result = reached == points.end() ? Vector2::Zero : reached->place;
    return reached != points.end();
}
