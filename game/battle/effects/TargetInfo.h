// Whether a unit has anything to hit from the cells that it can reach. Cal computes it.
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

// Two classes kept only for scripts. They are empty, and the game never makes either.
class HeroInfo;
class RoleInfo {
public:
    RoleInfo(RoleNews* /*unit*/, int /*level*/, int /*actorId*/, const HeroInfo* /*hero*/) {}
};
class BaseEffect {};
