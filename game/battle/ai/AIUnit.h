// The agent of one unit's behaviour tree. Its commander starts it once a turn and is told when it ends; the tree's
// tasks query it and act through it. What they decide is kept here, even across turns, until it is overwritten.
//
// It moves, turns and fires the unique skill. Normal attacks are left to the director, once the side has ended its
// turn.
#pragma once
#include "game/battle/ai/AITendencySelector.h"
#include "game/battle/ai/PositionTargetManager.h"

class AICommander;
class RoleMono;

namespace engine {
class TreeOwner;
}

ENUMERATION(BehaviourState, int, Stop = -1, Init = 0, Ready = 1, Start = 2, End = 3);

class AIUnit : public Component {
public:
    static constexpr const char* logTag = "AI_Unit";

    void Start() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnQuit() override;
    void OnDestroy() override;
    void init();    // finds its view among its parents
    bool isValid(); // it has a view and a living unit
    static bool isQuiting();

    // ---- for the commander
    void SetCommander(AICommander* c);
    void StartAIBehavior();
    void StopAIBehavior(); // without telling the commander
    void BehaviourTreeFinishCallBack(bool isFinish);
    void StartAutoPathfinding(); // only walks to where it would attack from

    // ---- the unit
    ::RoleNews* RoleNews() const;
    Ref<::RoleMono> RoleMono() const;
    Vector2 CurrentPosition() const;
    std::vector<Vector2> m_MovableIndexs() const; // including its own cell
    int SkillForUse_ID() const;
    int ActionTimes() const;
    bool isDead() const;
    bool isCanMove() const;
    bool isCanOnlyStand() const;
    bool IsCanAttack() const;
    bool isCanUseSkill() const;
    bool isSkillUsable(); // from its present cell and facing
    bool isCanUseSkillNextRound() const;
    bool isSkillUsePathFinding() const;
    bool isHasTargetPosition() const;
    bool isCanEnterTerrain(Vector2 pos) const;
    bool isInMoveRange(Vector2 pos) const;
    bool isCanMoveTo(Vector2 pos) const;
    TerrainNews* GetTerrain(Vector2 pos) const;
    Ptr<SkillTargetInfo> NormalATKinfo() const;
    Ptr<SkillTargetInfo> SkillATKinfo() const;

    // ---- deciding
    void InitCalAllAIInfo();
    void OnMovableIndexChange();
    void ReadyForNormalATK();
    void ReadyForSkillATK();
    void ReadyForMoveSpecial();         // for scripts to replace
    void CalNewAIATKInfo();             // sets MovePosition and FinalAIFaceDir to the best cell and facing
    void ChooseAmongGood(float leeway); // after CalNewAIATKInfo: changes its choice to one that is nearly as good
    bool SelectTargetPos();             // sets TargetPosition by the tendency of CurrentSkillInfo
    bool SelectTargetPos_Default();
    bool SelectTargetNotMove();
    PositionTarget GetWantToMoveOutofRangePosition() const;
    void DebugShowPTW(); // for scripts to replace

    // ---- doing
    Vector2 TryMoveToPosition(Vector2 TargetPos); // walks there or as near as it can; returns the last cell
    Vector2 GetPathFindingCanMovePosition(Vector2 ExpectPosition) const;
    void MoveToPosition(Vector2 TargetPos);
    FaceDirection TurnToMoveDirection(); // to FinalAIFaceDir
    FaceDirection TurnAroundToTarget();  // to the facing of TargetPosition
    FaceDirection TurnBestDirection();
    FaceDirection AutoTurnAround();
    bool UseSKill(Action<> _callBackAct); // false if it is refused; the callback runs in both cases

    BehaviourState BTState = BehaviourState::Init;
    Ref<engine::TreeOwner> m_BTO;
    Ref<AICommander> commander;
    Ref<::RoleMono> m_roleMono;
    Ref<::RoleNews> m_roleNews;
    Vector2 MovePosition;
    FaceDirection FinalAIFaceDir = FaceDirection::Undecided;
    PositionTargetManager m_Final_ptm;
    bool HasMakeDecision = false; // for the tree's own use
    Ptr<SkillTargetInfo> CurrentSkillInfo;
    AITendencySelector::Choice TargetPosition;
    AITendencySelector PTSelector{this};

private:
    bool SelectBy(Ptr<AitendencyData> row);
    std::string UnitName() const;
};
