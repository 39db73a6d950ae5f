// The effects that change the units they hit. Cells among their targets are skipped.
#pragma once
#include "game/battle/effects/BaseSkillEff.h"

// The target takes another actor's body. parameterA: "actor|rounds".
class SkillEff_4000 : public BaseSkillEff {
public:
    SkillEff_4000(int _skillEffID, engine::Object* _raider);
    void ExecuteSpecial(SkillTarget _target) override;
    // Finds a cell where the new body fits: `_place` itself, else the first one, searching from the nearest corner.
    bool GetValidPlace(RoleNews* _role, Vector2 _place, Vector2& _validPlace) const;

    int m_ID = 0;
    float m_duration = 0;
};

// The target gains passive effects. parameterA: their ids.
class SkillEff_4002 : public BaseSkillEff {
public:
    SkillEff_4002(int _skillEffID, engine::Object* _raider);
    void ExecuteSpecial(SkillTarget _target) override;

    std::vector<std::string> IDs;
};

// The target's unique skill becomes the skill of parameterA, or none.
class SkillEff_4003 : public BaseSkillEff {
public:
    SkillEff_4003(int _skillEffID, engine::Object* _raider);
    void ExecuteSpecial(SkillTarget _target) override;

    int ID = 0;
};

// The most common effect: the attack of parameterA at the hits, the buffs of parameterB ("buff*stacks|...") at the
// special events. Either may be empty.
class SkillEff_4004 : public BaseSkillEff {
public:
    SkillEff_4004(int _skillEffID, engine::Object* _raider);
    void Execute(SkillTarget _target) override;
    void ExecuteSpecial(SkillTarget _target) override;

    int m_skillAttackID = 0;
    OrderedMap<int, int> m_skillBuffIDs;
};

// The charge of the target's unique skill changes by parameterA.
class SkillEff_4008 : public BaseSkillEff {
public:
    SkillEff_4008(int _skillEffID, engine::Object* _raider);
    void ExecuteSpecial(SkillTarget _target) override;

    int CD = 0;
};

// The target loses all its hit points, unless it is invulnerable.
class SkillEff_4009 : public BaseSkillEff {
public:
    using BaseSkillEff::BaseSkillEff;
    void ExecuteSpecial(SkillTarget _target) override;
};
