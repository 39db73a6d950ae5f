// What a skill would hit if its unit stood on a certain cell and faced a certain way.
#pragma once
#include "game/Common.h"
#include "game/battle/units/FaceDirection.h"

#include <optional>

class RoleNews;

class PositionTarget {
public:
    PositionTarget() = default;
    PositionTarget(Vector2 pos, std::vector<Vector2> targets, FaceDirection dir)
        : pos(pos), Dir(dir), VectorTargetList(std::move(targets)) {}
    PositionTarget(Vector2 pos, FaceDirection dir, std::vector<Vector2> targets = {})
        : PositionTarget(pos, std::move(targets), dir) {}

    bool HasTarget() const;
    // The units on those cells, each once. They are looked up on the first call and then kept.
    std::vector<RoleNews*> AllRoleTargetList() const;
    std::vector<RoleNews*> RoleTargetList() const; // without neutral units, unless there are no others

    Vector2 pos;
    FaceDirection Dir = FaceDirection::Undecided;
    std::vector<Vector2> VectorTargetList;
    using Members = MEMBERS(PositionTarget, pos, Dir, VectorTargetList);

private:
    mutable std::optional<std::vector<RoleNews*>> m_AllRoleTargetList, m_RoleTargetList;
};
