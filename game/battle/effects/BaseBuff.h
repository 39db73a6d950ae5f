// A state on a unit that lasts for a time and comes in stacks: a changed property, one of the states of EFFECT, or
// damage or healing at the end of each of the holder's turns. A unit holds one for each row of Skillbuff that it has
// received, and it is the unit that adds and removes them.
#pragma once
#include "game/Common.h"

class EffInfo;
class RoleNews;
enum class EFFECT : int;
enum class PROPERTY : int;
struct SkillbuffData;

class BaseBuff : public engine::Object {
public:
    BaseBuff(int id, RoleNews* target, int skillPlus); // without stacks; throws if there is no such row

    bool ReAccept(int num); // adds stacks and starts the time anew; false if none are left
    int m_overlying() const;
    void Setm_overlying(int value); // within the row's limit
    float m_duration() const;       // rounds; 0 or less means for ever
    int RemainingTime() const;
    EFFECT m_effect() const;  // the row's type, which may also be a PROPERTY
    float m_property() const; // by how much it changes what m_effect names

    void Compute();
    int Computational_Int();
    virtual void Computational();
    virtual void StateDestroy(); // when it is taken off
    virtual void Execute();      // one tick of damage or healing

    void ShowLongEff();
    void BuffStateShow();
    void DestoryEffInfo();

    float BaseParam() const;
    float HurtSkill() const;
    float HelpSkill() const;
    float NormalParam() const;
    float OtherParam() const;
    float Property(RoleNews* role, PROPERTY property) const;

    int ID;
    Ptr<SkillbuffData> m_skillBuff;
    float m_startRound = 0;

    // ---- the effect that gave it last: its kind of skill, and who used it
    int Source = 0;
    int m_raiderExcelId = 0;
    engine::Object* m_raider = nullptr;
    RoleNews* m_raiderRole = nullptr;
    int m_skillPlus;
    RoleNews* m_target;
    EffInfo* m_effInfo = nullptr;
    float BuffValue = 0;

private:
    float CountedStacks() const;

    int overlying_ = 0;
    float valuePerStack_;
};
