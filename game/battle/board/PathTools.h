// Finds paths for one unit: which cells of its pattern it can reach this turn, and along which path. Other units are
// never in the way. A walk can end on a terrain that stops it, but nobody on foot passes through.
#pragma once
#include "game/Common.h"
#include "game/battle/board/Point.h"

class RoleNews;

class PathTools {
public:
    explicit PathTools(RoleNews* role) : role(role) {}

    // ---- what it can reach this turn
    void RoundStart();
    void CheckTerrainState(); // call it again after a terrain has changed
    void CheckMoveRange();
    bool MoveState(Vector2 _place) const; // the unit can get to that cell

    // ---- the search. With `_isNormal` it stays within the unit's pattern.
    Path FindPath(Vector2 _start, Vector2 _target, bool _isNormal = true) const; // empty if there is none
    bool IsCanPathTo(Vector2 _start, Vector2 _target) const;
    bool IsValidPoint(Vector2 _place, bool _isNormal, const std::vector<Vector2>& _closeList) const;
    std::vector<Point> SurroundPoints(Vector2 _place, bool _isNormal, const std::vector<Vector2>& _closeList) const;
    Path GetPath(Vector2 _target, const std::vector<Point>& _openList) const;
    static int SortPoint(const Point& a, const Point& b);
    // Sets `result` to the path's first cell that the unit can move to now. False if there is none.
    bool isCanMoveToByPath(const Path& points, Vector2& result) const;

    RoleNews* role;
    std::vector<Vector2> list_stop;
    int m_round = 0;                        // for scripts
    OrderedMap<Vector2, int> dic_moveState; // 1 reached, 0 not
};
