// What one row of Skillattack does to one target in one use of an effect: damage (below 0), healing or a shield. The
// total is computed at the show's first hit, from the units as they are then, and spread over all hits.
#pragma once
#include "game/Common.h"

class BaseSkillEff;
class RoleNews;
class SkillShowEvent;
enum class PROPERTY : int;
struct SkillattackData;

class BaseAttack : public engine::Object {
public:
    // Terrain and props have no raider. Throws if the row is missing or can't be read.
    BaseAttack(int attackID, RoleNews* target, RoleNews* raider, int targetCount, BaseSkillEff* baseSkillEff,
               int partCount, int skillPlus);

    int ResultValue(const SkillShowEvent* showEvent); // one hit's share; the last takes what is left
    int Computational_Int();
    void Computational();

    // ---- the factors
    float BaseParam_1001() const; // attack against defence
    float BaseParam_1002() const; // against magic defence
    float BaseParam() const;      // attack alone, without the defence
    float HurtSkill() const;
    float HelpSkill() const;
    float NormalParam() const; // the general bonuses, and those by race
    float PhysicsParam() const;
    float MagicParam() const;
    float OtherParam() const;
    float BattleDynamicParam() const; // by both units' health, and by the round
    float CritParam();                // draws a random number
    float HitParam() const;           // by the number of targets
    float PartParam() const;          // by the number of a boss's parts that are struck
    float HurtToplimit() const;
    float ForceParam() const; // shares of hit points, which no factor scales
    float RandomValue();
    int LV(RoleNews* role) const; // these three are 0 without a unit
    float HP(RoleNews* role) const;
    float Property(RoleNews* role, PROPERTY property) const;

    int m_attackID;
    Ptr<SkillattackData> m_skillAttack;
    RoleNews *m_target, *m_raider;
    int m_targetCount, m_partCount;
    std::vector<float> m_partValues;
    BaseSkillEff* m_baseSkillEff;
    int m_skillPlus; // which bonus counts: 2 that of normal attacks, 0 that of unique skills
    bool m_isCrit = false;
    float m_totalValue = 0;
    int m_totalInt = 0, m_goneValue = 0;

private:
    float AgainstDefence(float base, float hurtFactor);
};
