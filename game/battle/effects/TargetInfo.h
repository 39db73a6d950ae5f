// Whether a unit has anything to hit from the cells that it can reach, as it was when Cal ran last.
#pragma once
#include "game/Common.h"
#include "game/battle/ai/PositionTarget.h"

class RoleNews;

class TargetInfo : public engine::Object {
public:
    static constexpr const char* logTag = "AI_AttackInfo";

    explicit TargetInfo(RoleNews* _rn) : m_roleNews(_rn) {}

    virtual void Cal();
    virtual bool HasTargetInRange() const;

    RoleNews* m_roleNews;
    std::vector<PositionTarget> PositionTargets_InRange;
    bool m_isHasCal = false, m_HasTarget = false;
};

// Two names that the battle keeps for scripts. They hold nothing, and the game makes neither.
class HeroInfo;
class RoleInfo {
public:
    RoleInfo(RoleNews* /*unit*/, int /*level*/, int /*actorId*/, const HeroInfo* /*hero*/) {}
};
class BaseEffect {};
