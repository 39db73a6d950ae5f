// What a skill effect acts on: a unit, or a cell of the board.
#pragma once
#include "engine/base/Fields.h"
#include "engine/base/Vector.h"

class RoleNews;

struct SkillTarget {
    SkillTarget() = default;
    SkillTarget(RoleNews* unit) : role(unit) {}
    SkillTarget(engine::Vector2 cell) : place(cell) {}

    RoleNews* role = nullptr; // null for a cell
    engine::Vector2 place;    // of a cell only: a unit knows its own
    using Members = MEMBERS(SkillTarget, role, place);

    bool IsCell() const { return !role; }
    bool operator==(const SkillTarget& other) const { return role == other.role && place == other.place; }
    size_t Hash() const { return role ? reinterpret_cast<size_t>(role) : place.Hash(); }
};
