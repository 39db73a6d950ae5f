// Choices among the cells from which a skill could be used.
#pragma once
#include "game/battle/ai/PositionTarget.h"

class AIUnit;

class PositionTargetHelper {
public:
    using Targets = std::vector<PositionTarget>;

    static bool HasTargetInList(const Targets& list);
    static bool HasTargetInList(const Targets& list, PositionTarget& first);
    static std::vector<RoleNews*> GetUniqueRoles(const Targets& list);
    // Those that hit the most of the wanted units; empty if none hits any.
    static Targets MaxContainTargetSelect(const Targets& list, const std::vector<RoleNews*>& wanted);
    // Returns the target on the unit's own cell, else a random one within this turn's reach, else any random one. If
    // the list is empty, the unit stays where it is.
    static PositionTarget RandomBestTargetSelect(const Targets& list, const AIUnit& unit);
    static float DistanceTotal(const PositionTarget& target);
    static Targets GetPtListHasRole(const Targets& list, const RoleNews* role);
    // The free cells from which the unit is hit.
    static std::vector<Vector2> GetPositionsForTargetATKRole(const Targets& list, const RoleNews* role);
};
