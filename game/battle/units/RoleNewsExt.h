// Queries about where a unit faces and where it can go, for the computer player and the search for targets.
#pragma once
#include "game/Common.h"
#include "game/battle/units/FaceDirection.h"

class RoleNews;

class RoleNewsExt {
public:
    // ---- facing
    static bool isTurnRight(const RoleNews* rn, FaceDirection dir); // Undecided and All: as it faces now
    static FaceDirection TargetDirection(const RoleNews* rn, Vector2 place);
    static FaceDirection CurrentFaceDirection(const RoleNews* rn);
    static bool isNeedTurnAround(const RoleNews* rn, FaceDirection dir);
    static void TurnAround(RoleNews* rn, FaceDirection dir);

    // ---- moving
    static bool isCanMoveble(const RoleNews* rn);
    static bool isCanOnlyStand(const RoleNews* rn);
    static std::vector<Vector2> GetOutMovableIndexs(RoleNews* rn); // where it could stand, but not this turn
    static std::vector<Vector2> GetNearestUnitPosition(const RoleNews* rn, const std::vector<Vector2>& positions);
    static std::vector<Vector2> GetNearestUnitPositionByGroup(const RoleNews* rn, int group);
};
