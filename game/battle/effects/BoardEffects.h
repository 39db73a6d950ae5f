// The effects that change the board. All but the weather aim at cells.
#pragma once
#include "game/battle/effects/BaseSkillEff.h"

// A new unit comes onto the cell. parameterA: "actor|rounds". parameterB: 1 if it is for the other side, and the shares
// of the user's health, attack, defence and magic defence that it gets on top of its own: "0|0.5|0.5|0|0".
class SkillEff_9000 : public BaseSkillEff {
public:
    SkillEff_9000(int _skillEffID, engine::Object* _raider);
    void ExecuteSpecial(SkillTarget _target) override;
    float BattleAttrPro(int _attrType) const; // the mission's factor for the user's side

    int m_actorID = 0;
    float m_duration = 0;
    float extraMaxHpPer = 0, extraAtkPer = 0, extraPdefPer = 0, extraMdefPer = 0;
    int m_callGroup = 0;
};

// The cell's terrain changes for a while. parameterA: "terrain|rounds".
class SkillEff_9001 : public BaseSkillEff {
public:
    SkillEff_9001(int _skillEffID, engine::Object* _raider);
    void ExecuteSpecial(SkillTarget _target) override;

    int m_ID = 0;
    float m_duration = 0;
};

// A prop is put on the cell. parameterA: "prop|rounds"; with 0 it stays as long as its row says.
class SkillEff_9002 : public BaseSkillEff {
public:
    SkillEff_9002(int _skillEffID, engine::Object* _raider);
    void ExecuteSpecial(SkillTarget _target) override;

    int m_ID = 0;
    float m_duration = 0;
};

// The weather changes for a while. parameterA: "eff*eff|rounds".
class SkillEff_9004 : public BaseSkillEff {
public:
    SkillEff_9004(int _skillEffID, engine::Object* _raider);
    void ExecuteSpecial(SkillTarget _target) override;

    std::vector<std::string> weatherIds;
    float m_duration = 0;
};
