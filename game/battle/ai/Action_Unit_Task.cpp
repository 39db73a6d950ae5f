// Actions for the units' behaviour trees. A walk or a skill lasts until the battle reports its end; all others end at
// once. Trees refer to them by class name, so they need no header.
#include "engine/tree/Task.h"
#include "game/battle/ai/AILog.h"
#include "game/battle/ai/AIUnit.h"
#include "game/battle/effects/SkillTargetInfo.h"
#include "game/battle/units/RoleNews.h"
#include "game/config/rows/SkillRows.h"
#include "game/facade/Tol.h"

using engine::Parameter;

class Action_Unit_Task : public engine::TreeAction {
public:
    static constexpr const char* logTag = "AI_Action_Unit_Task";

protected:
    AIUnit& agent() const { return Agent<AIUnit>(); }

    static std::string SkillName(int id) {
        auto& skill = Tol::inst().dataManager.TryGet<SkillData>(id);
        return skill ? skill->NameByWord() : "";
    }

    // Ends the task with the result of a choice by tendency.
    void Chose(bool found, Parameter<Vector2>& targetPosition, const char* line) {
        if (found) {
            targetPosition = agent().TargetPosition->pos;
            AI_LOG(logTag, line, ToText(targetPosition.Get()));
        }
        EndAction(found);
    }
};
CLASS(Action_Unit_Task, Base<engine::TreeAction>);

// ---- getting ready

class Action_Unit_ReadyFor_NormalATK : public Action_Unit_Task {
public:
    void Execute() override {
        HOOK(this);
        agent().ReadyForNormalATK();
        AI_LOG(logTag, "准备计算 Normal ATK ");
        EndAction();
    }
};
CLASS(Action_Unit_ReadyFor_NormalATK, Base<Action_Unit_Task>);

class Action_Unit_ReadyFor_SkillATK : public Action_Unit_Task {
public:
    void Execute() override {
        HOOK(this);
        agent().ReadyForSkillATK();
        const SkillTargetInfo& skill = *agent().CurrentSkillInfo;
        SkillID = agent().SkillForUse_ID();
        AI_LOG(logTag, "准备计算 技能 ID: {0}", skill.m_SkillID);
        AI_LOG(logTag, "Select Skill ID: {0}Name : {1}isCanTurn : {2}", SkillID.Get(), SkillName(SkillID),
               skill.isCanTurn());
        EndAction();
    }
    std::string Info() const override {
        HOOK_RETURN(this);
        return "ReadyForSkillATK New ID is : " + SkillID.Text();
    }

    Parameter<int> SkillID;
};
CLASS(Action_Unit_ReadyFor_SkillATK, Base<Action_Unit_Task>, Member<&Action_Unit_ReadyFor_SkillATK::SkillID>);

class Action_Unit_ReadyFor_MoveSpecial : public Action_Unit_Task {
public:
    void Execute() override {
        HOOK(this);
        agent().ReadyForMoveSpecial();
        AI_LOG(logTag, "Ready 特殊移动 ");
        EndAction();
    }
};
CLASS(Action_Unit_ReadyFor_MoveSpecial, Base<Action_Unit_Task>);

class Action_Unit_DecisionChange : public Action_Unit_Task {
public:
    void Execute() override {
        HOOK(this);
        agent().HasMakeDecision = DecisionResult;
        AI_LOG(logTag, "DecisionChange change to  {0}", DecisionResult.Get());
        EndAction();
    }
    std::string Info() const override {
        HOOK_RETURN(this);
        return "DecisionChange to : " + DecisionResult.Text();
    }

    Parameter<bool> DecisionResult;
};
CLASS(Action_Unit_DecisionChange, Base<Action_Unit_Task>, Member<&Action_Unit_DecisionChange::DecisionResult>);

class Action_Unit_Get_RoleData : public Action_Unit_Task {
public:
    void Execute() override {
        HOOK(this);
        HP = agent().RoleNews()->Hp();
        HPMax = agent().RoleNews()->HpMax();
        AI_LOG(logTag, "获得角色信息  HP : {0}", HP.Get());
        EndAction();
    }

    Parameter<int> HP;
    Parameter<int> HPMax;
};
CLASS(Action_Unit_Get_RoleData, Base<Action_Unit_Task>, Member<&Action_Unit_Get_RoleData::HP>,
      Member<&Action_Unit_Get_RoleData::HPMax>);

// ---- choosing a cell

// The best cell and facing according to the scorer. A unit that can only stand keeps the facing of its last decision.
class Action_Unit_CalWeight : public Action_Unit_Task {
public:
    void Execute() override {
        HOOK(this);
        AIUnit& unit = agent();
        if (unit.isCanOnlyStand())
            unit.MovePosition = unit.CurrentPosition();
        else {
            unit.CalNewAIATKInfo();
            if (leeway > 0 && unit.RoleNews()->group() != RoleNews::PlayerSide) unit.ChooseAmongGood(leeway);
        }
        TargetMovePosition = unit.MovePosition;
        TargetFaceDir = unit.FinalAIFaceDir;
        EndAction();
    }

    Parameter<Vector2> TargetMovePosition;
    Parameter<FaceDirection> TargetFaceDir;
    float leeway = 0; // a foe also accepts what is nearly the best, so that battles differ
};
CLASS(Action_Unit_CalWeight, Base<Action_Unit_Task>, Member<&Action_Unit_CalWeight::TargetMovePosition>,
      Member<&Action_Unit_CalWeight::TargetFaceDir>, Member<&Action_Unit_CalWeight::leeway>);

// The nearest cell beyond this turn's reach from which the attack would hit somebody.
class Action_Unit_Get_Skill_WantMovePosition : public Action_Unit_Task {
public:
    void Execute() override {
        HOOK(this);
        AIUnit& unit = agent();
        unit.TargetPosition = unit.isCanOnlyStand() ? PositionTarget(unit.CurrentPosition(), FaceDirection::Undecided)
                                                    : unit.GetWantToMoveOutofRangePosition();
        TargetMovePosition = unit.MovePosition = unit.TargetPosition->pos;
        skillId = unit.SkillForUse_ID();
        AI_LOG(logTag, "获得期望技能ID : {0}目标点 : {1}", skillId.Get(), ToText(unit.MovePosition));
        EndAction();
    }
    std::string Info() const override {
        HOOK_RETURN(this);
        return "Get Skill id :" + skillId.Text() + " WantMovePosition " + TargetMovePosition.Text();
    }

    Parameter<int> skillId;
    Parameter<Vector2> TargetMovePosition;
};
CLASS(Action_Unit_Get_Skill_WantMovePosition, Base<Action_Unit_Task>,
      Member<&Action_Unit_Get_Skill_WantMovePosition::skillId>,
      Member<&Action_Unit_Get_Skill_WantMovePosition::TargetMovePosition>);

class Action_Unit_AITendencySelector : public Action_Unit_Task {
public:
    void Execute() override {
        HOOK(this);
        const auto& skill = agent().CurrentSkillInfo;
        if (unlessUsual &&
            !(skill && skill->m_TendencyData && AITendencySelector::isHaveTendency(*skill->m_TendencyData)))
            return EndAction(false);
        Chose(agent().SelectTargetPos(), targetPosition, " AITendency 设置移动目标点   :{0}");
    }
    std::string Info() const override {
        HOOK_RETURN(this);
        return "Set AITendency Select is " + targetPosition.Text();
    }

    Parameter<Vector2> targetPosition;
    bool unlessUsual = false; // fails for an attack that has no tendency of its own
};
CLASS(Action_Unit_AITendencySelector, Base<Action_Unit_Task>, Member<&Action_Unit_AITendencySelector::targetPosition>,
      Member<&Action_Unit_AITendencySelector::unlessUsual>);

class Action_Unit_AITendencySelector_Default : public Action_Unit_Task {
public:
    void Execute() override {
        HOOK(this);
        Chose(agent().SelectTargetPos_Default(), targetPosition, "找到 AITendency Default  设置移动目标点   :{0}");
    }
    std::string Info() const override {
        HOOK_RETURN(this);
        return "Set AITendency Default Select is " + targetPosition.Text();
    }

    Parameter<Vector2> targetPosition;
};
CLASS(Action_Unit_AITendencySelector_Default, Base<Action_Unit_Task>,
      Member<&Action_Unit_AITendencySelector_Default::targetPosition>);

class Action_Unit_AITendencySelector_CurrentPosition : public Action_Unit_Task {
public:
    void Execute() override {
        HOOK(this);
        Chose(agent().SelectTargetNotMove(), targetPosition, " AITendency 原地 设置移动目标点   :{0}");
    }
    std::string Info() const override {
        HOOK_RETURN(this);
        return "Set AITendency_CurrentPosition Select is " + targetPosition.Text();
    }

    Parameter<Vector2> targetPosition;
};
CLASS(Action_Unit_AITendencySelector_CurrentPosition, Base<Action_Unit_Task>,
      Member<&Action_Unit_AITendencySelector_CurrentPosition::targetPosition>);

// ---- doing

// Walks to the cell that was chosen last, or as far towards it as this turn allows.
class Action_Unit_MoveToPosition : public Action_Unit_Task {
public:
    void Execute() override {
        HOOK(this);
        AIUnit& unit = agent();
        walker_ = unit.RoleNews();
        walker_->ai_move_back.Add({this, [this] { EndAction(); }});
        targetPosition = unit.MovePosition;
        AI_LOG(logTag, "尝试 移动到目标点 :{0}", ToText(unit.MovePosition));
        if (unit.TryMoveToPosition(unit.MovePosition) == unit.CurrentPosition()) EndAction();
    }
    void OnStop() override {
        HOOK(this);
        if (walker_) walker_->ai_move_back.RemoveOwner(this);
    }
    std::string Info() const override {
        HOOK_RETURN(this);
        return "MoveTo " + targetPosition.Text();
    }

    Parameter<Vector2> targetPosition;

private:
    Ref<RoleNews> walker_;
};
CLASS(Action_Unit_MoveToPosition, Base<Action_Unit_Task>, Member<&Action_Unit_MoveToPosition::targetPosition>);

class Action_Unit_TurnAround : public Action_Unit_Task {
public:
    void Execute() override {
        HOOK(this);
        TurnResult = toTarget ? agent().TurnAroundToTarget() : agent().TurnToMoveDirection();
        AI_LOG(logTag, "Ai TurnAround {0}", engine::NameOfValue(TurnResult.Get()));
        EndAction();
    }
    std::string Info() const override {
        HOOK_RETURN(this);
        return "TurnAround Direction is : " + TurnResult.Text();
    }

    Parameter<FaceDirection> TurnResult;
    bool toTarget = false; // true: turns as the last tendency chose; false: as the scorer did
};
CLASS(Action_Unit_TurnAround, Base<Action_Unit_Task>, Member<&Action_Unit_TurnAround::TurnResult>,
      Member<&Action_Unit_TurnAround::toTarget>);

// Casts from the unit's present cell and facing. A unit without a unique skill plays its normal attack, which the
// director plays once more after the turn.
class Action_Unit_UseSkill : public Action_Unit_Task {
public:
    void Execute() override {
        HOOK(this);
        SkillID = agent().SkillForUse_ID();
        AI_LOG(logTag, "使用技能 不转向 id: + {0}Name: {1}", SkillID.Get(), SkillName(SkillID));
        if (!agent().UseSKill(Action<>::Of<&Action_Unit_UseSkill::Finished>(this)))
            AI_LOG(logTag, "同步 使用技能结束： {0}", SkillID.Get());
    }
    void Finished() {
        HOOK(this);
        AI_LOG(logTag, "异步 使用技能结束： {0}", SkillID.Get());
        EndAction();
    }
    std::string Info() const override {
        HOOK_RETURN(this);
        return "Use Skill Not For Turn  ID : " + SkillID.Text();
    }

    Parameter<int> SkillID;
};
CLASS(Action_Unit_UseSkill, Base<Action_Unit_Task>, Member<&Action_Unit_UseSkill::SkillID>);
