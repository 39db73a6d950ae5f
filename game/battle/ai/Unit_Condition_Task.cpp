// Conditions for the units' behaviour trees. Trees refer to them by class name, so they need no header.
#include "engine/tree/Task.h"
#include "game/battle/ai/AILog.h"
#include "game/battle/ai/AIUnit.h"
#include "game/battle/effects/SkillTargetInfo.h"
#include "game/battle/units/RoleNews.h"
#include "game/config/rows/ActorRows.h"

class Unit_Condition_Task : public engine::TreeCondition {
public:
    static constexpr const char* logTag = "AI_Condition_Unit_Task";

protected:
    AIUnit& agent() const { return Agent<AIUnit>(); }

    // Logs the answer and returns it. In `line`, {0} is the answer, {1} the unit's name and {2} the number.
    bool Told(bool answer, const char* line, int number = 0) const {
        AI_LOG(logTag, line, answer, agent().RoleNews()->actor->NameByWord(), number);
        return answer;
    }
};
CLASS(Unit_Condition_Task, Base<engine::TreeCondition>);

// ---- the unit

class Condition_Unit_isValid : public Unit_Condition_Task {
public:
    bool Check() override {
        HOOK_RETURN(this);
        return agent().isValid();
    }
};
CLASS(Condition_Unit_isValid, Base<Unit_Condition_Task>);

class Condition_Unit_isDead : public Unit_Condition_Task {
public:
    bool Check() override {
        HOOK_RETURN(this);
        return Told(agent().isDead(), " 检测死亡 : {0}");
    }
};
CLASS(Condition_Unit_isDead, Base<Unit_Condition_Task>);

class Condition_Unit_CanUnitMove : public Unit_Condition_Task {
public:
    bool Check() override {
        HOOK_RETURN(this);
        return agent().isCanMove();
    }
};
CLASS(Condition_Unit_CanUnitMove, Base<Unit_Condition_Task>);

class Condition_Unit_CanNormalATK : public Unit_Condition_Task {
public:
    bool Check() override {
        HOOK_RETURN(this);
        return agent().IsCanAttack();
    }
};
CLASS(Condition_Unit_CanNormalATK, Base<Unit_Condition_Task>);

// The unit could still move after a unique skill.
class Condition_Unit_HasEnoughActionTimes : public Unit_Condition_Task {
public:
    bool Check() override {
        HOOK_RETURN(this);
        return Told(agent().ActionTimes() > 1, " 是否有富裕行动回合 : {0}ActionTimes: {2}", agent().ActionTimes());
    }
};
CLASS(Condition_Unit_HasEnoughActionTimes, Base<Unit_Condition_Task>);

// ---- its unique skill

// The unique skill is charged and allowed, whether or not anybody is in reach.
class Condition_Unit_CanUse_Skill : public Unit_Condition_Task {
public:
    bool Check() override {
        HOOK_RETURN(this);
        return Told(agent().isCanUseSkill(), "{1}CanUse_Skill : {0} Skill id : {2}", agent().SkillForUse_ID());
    }
};
CLASS(Condition_Unit_CanUse_Skill, Base<Unit_Condition_Task>);

// The unique skill can be cast from the unit's present cell and facing.
class Condition_Unit_Skill_Usable : public Unit_Condition_Task {
public:
    bool Check() override {
        HOOK_RETURN(this);
        return Told(agent().isSkillUsable(), "{1}isSkillUsable : {0}");
    }
};
CLASS(Condition_Unit_Skill_Usable, Base<Unit_Condition_Task>);

// The unique skill is one that a boss announces, and will be charged in the next turn.
class Condition_Unit_CanUseSkill_NextRound : public Unit_Condition_Task {
public:
    bool Check() override {
        HOOK_RETURN(this);
        return Told(agent().isCanUseSkillNextRound(), "{1}Condition_Unit_CanUseSkill_NextRound : {0}");
    }
};
CLASS(Condition_Unit_CanUseSkill_NextRound, Base<Unit_Condition_Task>);

class Condition_Unit_CanSkillUseWithNoTarget : public Unit_Condition_Task {
public:
    bool Check() override {
        HOOK_RETURN(this);
        return SkillTargetInfo::isCanUseNoTarget(agent().SkillForUse_ID());
    }
};
CLASS(Condition_Unit_CanSkillUseWithNoTarget, Base<Unit_Condition_Task>);

class Condition_Unit_isSkillUsePathFinding : public Unit_Condition_Task {
public:
    bool Check() override {
        HOOK_RETURN(this);
        return Told(agent().isSkillUsePathFinding(), " isSkillUsePathFinding : {0}");
    }
};
CLASS(Condition_Unit_isSkillUsePathFinding, Base<Unit_Condition_Task>);

// ---- the attack that the tree got ready for last

class Condition_Unit_isSKill_HasTargetInRange : public Unit_Condition_Task {
public:
    bool Check() override {
        HOOK_RETURN(this);
        const SkillTargetInfo& skill = *agent().CurrentSkillInfo;
        const bool has = skill.HasTargetInRange() &&
                         std::ranges::any_of(skill.PositionTargets_InRange, [this](auto& one) { return Counts(one); });
        return Told(has, " 范围内 有目标? :{0}");
    }

    int leastThreat = 0; // units with less threat, such as barrels, don't count as targets

private:
    bool Counts(const PositionTarget& target) const {
        const auto units = target.AllRoleTargetList();
        return target.HasTarget() && (units.empty() || std::ranges::any_of(units, [this](const RoleNews* unit) {
                                          return unit->actor->threat >= leastThreat;
                                      }));
    }
};
CLASS(Condition_Unit_isSKill_HasTargetInRange, Base<Unit_Condition_Task>,
      Member<&Condition_Unit_isSKill_HasTargetInRange::leastThreat>);

// The attack acts on the unit's own cell alone.
class Condition_Unit_CanUseNotNeedMove : public Unit_Condition_Task {
public:
    bool Check() override {
        HOOK_RETURN(this);
        isNotNeed = agent().CurrentSkillInfo->CanUseNotNeedMove();
        AI_LOG(logTag, "能否原地不移动对自己释放技能 :{0}", isNotNeed.Text());
        return isNotNeed;
    }

    engine::Parameter<bool> isNotNeed;
};
CLASS(Condition_Unit_CanUseNotNeedMove, Base<Unit_Condition_Task>,
      Member<&Condition_Unit_CanUseNotNeedMove::isNotNeed>);

// Always true: every skill has a tendency, at least the default one.
class Condition_Unit_Has_AI_Tendency : public Unit_Condition_Task {
public:
    bool Check() override {
        HOOK_RETURN(this);
        return Told(true, "是否 有 移动倾向 : {0}");
    }
};
CLASS(Condition_Unit_Has_AI_Tendency, Base<Unit_Condition_Task>);

// ---- what the tree has decided

class Condition_Unit_HasMakeDecision : public Unit_Condition_Task {
public:
    bool Check() override {
        HOOK_RETURN(this);
        return Told(agent().HasMakeDecision, "{1} HasMakeDecision : {0}");
    }
};
CLASS(Condition_Unit_HasMakeDecision, Base<Unit_Condition_Task>);

class Condition_Unit_HasTargetPosition : public Unit_Condition_Task {
public:
    bool Check() override {
        HOOK_RETURN(this);
        return Told(agent().isHasTargetPosition(), "{1} isHasTargetPosition : {0}");
    }
};
CLASS(Condition_Unit_HasTargetPosition, Base<Unit_Condition_Task>);
