// For one unit and one of its skills: from which cells, and facing which way, the skill would hit something. The
// computer player and the display of ranges use it.
#pragma once
#include "game/battle/effects/TargetInfo.h"

enum class AITendency_Range : int;
enum class FaceDirection : int;
struct AitendencyData;
struct SkillData;

class SkillTargetInfo : public TargetInfo {
public:
    using Candidates = std::vector<PositionTarget>;

    SkillTargetInfo(RoleNews* _rn, int _SkillID);
    void Cal() override;

    PositionTarget GetPositionTarget(Vector2 movePos, FaceDirection dir) const;
    Candidates GetPositionTargets(Vector2 movePos) const; // left and right, or one if the facing doesn't matter
    // Without `calAll` only those of the first cell from which something is hit.
    Candidates CalPostionTargets(const std::vector<Vector2>& vectors, bool calAll) const;
    Candidates CalPostionTargetsInRange(bool calAll) const;
    Candidates CalPostionTargetsOutofRange(bool calAll) const; // cells beyond this turn's reach, the nearest first
    Candidates CalTargetByRange(AITendency_Range range) const;

    FaceDirection GetTurnBestDirection(Vector2 targetPos) const;
    PositionTarget GetWantToMoveOutofRangePosition() const; // the unit's own cell if there is none

    bool isCanTurn() const;         // the facing matters
    bool CanUseNotNeedMove() const; // it acts on the user's own cell alone
    static bool isCanUseNoTarget(int _SkillID);

    Ptr<SkillData> m_SkillData;
    int m_SkillID;
    Ptr<AitendencyData> m_TendencyData;
};
