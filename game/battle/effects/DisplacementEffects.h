// The effects that move units. Nobody is ever put on a cell that is closed to them.
#pragma once
#include "game/battle/effects/BaseSkillEff.h"

// The user jumps to the target cell. parameterA: seconds of glide per cell.
class SkillEff_1015 : public BaseSkillEff {
public:
    using BaseSkillEff::BaseSkillEff;
    void ExecuteSpecial(SkillTarget _target) override;
};

// Targets are pushed along their row, or pulled if parameterB, the distance, is below 0. One that is stopped early
// takes the attack of parameterA.
class SkillEff_1016 : public BaseSkillEff {
public:
    SkillEff_1016(int _SkillEffID, engine::Object* _raider);
    void ExecuteEnd() override;
    void Execute(SkillTarget _target) override;
    void ExecuteSpecial(SkillTarget _target) override;

    int m_distance = 0, m_skillAttackID = 0;
    OrderedMap<RoleNews*, Vector2> konckV2Dic; // where each target will end, from the first hit on

protected:
    Vector2 Walk(RoleNews* unit) const; // how far the push would take it
};

// Like SkillEff_1016, but the user charges after its targets.
class SkillEff_1018 : public SkillEff_1016 {
public:
    using SkillEff_1016::SkillEff_1016;
    void ExecuteEnd() override;
    void Execute(SkillTarget _target) override;
    void ExecuteSpecial(SkillTarget _target) override;
    void SelfExecuteSpecial(SkillTarget _target) override;
};

// The target is dragged to a cell given relative to the user. parameterA: "x|y".
class SkillEff_4005 : public BaseSkillEff {
public:
    SkillEff_4005(int _SkillEffID, engine::Object* _raider);
    void ExecuteSpecial(SkillTarget _target) override;

    Vector2 m_place;
};

// The target is thrown to a random free cell.
class SkillEff_4010 : public BaseSkillEff {
public:
    using BaseSkillEff::BaseSkillEff;
    void ExecuteSpecial(SkillTarget _target) override;
};
