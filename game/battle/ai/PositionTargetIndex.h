// One reason for or against standing on a cell and facing a certain way, with its weight: positive is good for the
// unit. A reason is what the unit would hit from there, who could hit it there, or what is on the cell.
#pragma once
#include "game/Common.h"
#include "game/battle/units/FaceDirection.h"

class BaseSkillEff;
class RoleNews;

class PositionTargetIndex {
public:
    PositionTargetIndex(RoleNews* owner, Vector2 pos, FaceDirection dir, float weight)
        : Owner(owner), Pos(pos), Dir(dir), Weight(weight) {}
    virtual ~PositionTargetIndex() = default;

    virtual std::string ToString() const;
    virtual void CalWeightLog();
    void MultiplyWeigth(float factor);

    RoleNews* Owner;
    Vector2 Pos;
    FaceDirection Dir; // All: the reason holds for both ways; Undecided: it says nothing about them
    float Weight;
    std::string DetailLog; // how the weight came about
};

// The power of the unit's own effect times the threat of all units in its last range check, scaled by the plan of
// attack.
class PositionTargetWithRole final : public PositionTargetIndex {
public:
    PositionTargetWithRole(RoleNews* owner, Vector2 pos, FaceDirection dir, BaseSkillEff* effect);
    std::string ToString() const override;
    void CalWeightLog() override;

    BaseSkillEff* eff;
    std::vector<RoleNews*> m_targetRoleList;
};

// Minus the power of an enemy's effect times the unit's own threat, scaled by the plan of defence.
class PositionTargetWithEnemy final : public PositionTargetIndex {
public:
    PositionTargetWithEnemy(RoleNews* owner, Vector2 pos, RoleNews* enemy, BaseSkillEff* effect);
    std::string ToString() const override;
    void CalWeightLog() override;

    BaseSkillEff* m_Enemyeff;
    RoleNews* m_enemy;
};

// The effect's power times the unit's own threat: positive if the effect's actionType is 1, negative if it is 2.
class PositionTargetWithTerrain : public PositionTargetIndex {
public:
    PositionTargetWithTerrain(RoleNews* owner, Vector2 pos, BaseSkillEff* effect);
    std::string ToString() const override;
    void CalWeightLog() override;
    float effTypeFactor() const;

    BaseSkillEff* eff;
};

class PositionTargetWithProp : public PositionTargetWithTerrain {
public:
    using PositionTargetWithTerrain::PositionTargetWithTerrain;
    std::string ToString() const override;
};
