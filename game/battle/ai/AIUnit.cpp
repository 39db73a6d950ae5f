#include "game/battle/ai/AIUnit.h"

#include "engine/object/Game.h"
#include "engine/tree/TreeOwner.h"
#include "game/battle/ai/AICommander.h"
#include "game/battle/ai/AILog.h"
#include "game/battle/ai/AIPTWDebug.h"
#include "game/battle/ai/AITendency.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/effects/SkillTargetInfo.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/units/RoleNewsExt.h"
#include "game/battle/view/RoleMono.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/framework/extensions/RichTextExtension.h"

CLASS(AIUnit, Base<Component>, KEEPS(AIUnit, BTState, m_BTO, commander, m_roleMono, m_roleNews, TargetPosition),
      Member<&AIUnit::MovePosition>, Member<&AIUnit::FinalAIFaceDir>, Member<&AIUnit::HasMakeDecision>,
      Call<&AIUnit::RoleNews>, Call<&AIUnit::CalNewAIATKInfo>, Call<&AIUnit::TryMoveToPosition>);

namespace Rich = TolvanEngine::Extensions::RichTextExtension;

// ---- its life

void AIUnit::Start() {
    HOOK(this);
    init();
}

void AIUnit::init() {
    HOOK(this);
    if (m_roleMono) return;
    m_roleMono = Owner().GetInParents<::RoleMono>(true);
    if (!m_roleMono) return;
    m_roleNews = m_roleMono->news;
    m_BTO = Owner().Get<engine::TreeOwner>();
    if (ActiveAndEnabled()) OnEnable();
}

bool AIUnit::isValid() {
    HOOK_RETURN(this);
    init();
    return m_roleMono && m_roleNews && !isDead();
}

void AIUnit::OnEnable() {
    HOOK(this);
    if (m_roleNews) m_roleNews->ai_shapeshift_back.Add(Action<>::Of<&AIUnit::OnMovableIndexChange>(this));
}

void AIUnit::OnDisable() {
    HOOK(this);
    if (m_roleNews) m_roleNews->ai_shapeshift_back.RemoveOwner(this);
}

void AIUnit::OnQuit() { HOOK(this); }

bool AIUnit::isQuiting() {
    HOOK_RETURN();
    return engine::Game::Quitting();
}

void AIUnit::OnDestroy() {
    HOOK(this);
    if (isQuiting() || !m_BTO || !m_BTO->Running()) return;
    LogManager::AILogger().LogWarning(logTag, "bug When BT is Runnning AI isDestroy :" + Name());
    m_BTO->StopTree(true); // reports a normal end, so that the side goes on
    BTState = BehaviourState::Stop;
}

// ---- its tree

std::string AIUnit::UnitName() const { return m_roleNews ? m_roleNews->actor->NameByWord() : ""; }

void AIUnit::SetCommander(AICommander* c) {
    HOOK(this, c);
    commander = c;
}

void AIUnit::StartAIBehavior() {
    HOOK(this);
    AI_LOG(logTag, std::string(70, '-'));
    AI_LOG(logTag, "AI Start :{0}", UnitName());
    InitCalAllAIInfo();
    BTState = BehaviourState::Start;
    commander->OnUnitAIStart(this);
    m_BTO->StartTree(Action<bool>::Of<&AIUnit::BehaviourTreeFinishCallBack>(this));
}

void AIUnit::BehaviourTreeFinishCallBack(bool isFinish) {
    HOOK(this, isFinish);
    if (BTState == BehaviourState::Stop) return AI_LOG(logTag, "AI Stop FinishCallBack :{0}", UnitName());
    AI_LOG(logTag, "AI End :{0}", UnitName());
    AI_LOG(logTag, std::string(72, '-'));
    BTState = BehaviourState::End;
    if (commander) commander->OnUnitAIEnd(this, isFinish);
}

void AIUnit::StopAIBehavior() {
    HOOK(this);
    AI_LOG(logTag, "AI Stop :{0}", UnitName());
    BTState = BehaviourState::Stop;
    if (m_BTO) m_BTO->StopTree(true);
}

void AIUnit::StartAutoPathfinding() {
    HOOK(this);
    InitCalAllAIInfo();
    ReadyForNormalATK();
    PTSelector.SelectTarget(TargetPosition);
    if (!TargetPosition) TargetPosition = PTSelector.DefaultSelectTarget();
    if (!TargetPosition) TargetPosition = GetWantToMoveOutofRangePosition();
    MovePosition = TargetPosition->pos;
    TryMoveToPosition(MovePosition);
}

// ---- the unit

::RoleNews* AIUnit::RoleNews() const {
    HOOK_RETURN(this);
    return m_roleNews.get();
}

Ref<::RoleMono> AIUnit::RoleMono() const {
    HOOK_RETURN(this);
    return m_roleMono;
}

Vector2 AIUnit::CurrentPosition() const {
    HOOK_RETURN(this);
    return m_roleNews->m_place;
}

std::vector<Vector2> AIUnit::m_MovableIndexs() const {
    HOOK_RETURN(this);
    return m_roleNews->m_MovablesAndSelf;
}

int AIUnit::SkillForUse_ID() const {
    HOOK_RETURN(this);
    return m_roleNews->SkillForUse_ID();
}

int AIUnit::ActionTimes() const {
    HOOK_RETURN(this);
    return m_roleNews->actionTimes();
}

bool AIUnit::isDead() const {
    HOOK_RETURN(this);
    return !m_roleNews->isLive();
}

bool AIUnit::isCanMove() const {
    HOOK_RETURN(this);
    return RoleNewsExt::isCanMoveble(RoleNews());
}

bool AIUnit::isCanOnlyStand() const {
    HOOK_RETURN(this);
    return RoleNewsExt::isCanOnlyStand(RoleNews());
}

bool AIUnit::IsCanAttack() const {
    HOOK_RETURN(this);
    return m_roleNews->IsCanAttack();
}

bool AIUnit::isCanUseSkill() const {
    HOOK_RETURN(this);
    return m_roleNews->IsCanSkill();
}

bool AIUnit::isSkillUsable() {
    HOOK_RETURN(this);
    return m_roleNews->uniqueSkill && m_roleNews->IsCanUseSkill(SkillForUse_ID());
}

bool AIUnit::isCanUseSkillNextRound() const {
    HOOK_RETURN(this);
    return m_roleNews->NextUniqueState();
}

bool AIUnit::isSkillUsePathFinding() const {
    HOOK_RETURN(this);
    return m_roleNews->uniqueSkill && m_roleNews->uniqueSkill->pathfinding == 1;
}

bool AIUnit::isHasTargetPosition() const {
    HOOK_RETURN(this);
    return TargetPosition.has_value();
}

bool AIUnit::isCanEnterTerrain(Vector2 pos) const {
    HOOK_RETURN(this, pos);
    return m_roleNews->IsCanEnter(pos);
}

bool AIUnit::isInMoveRange(Vector2 pos) const {
    HOOK_RETURN(this, pos);
    return std::ranges::count(m_roleNews->RoundMoveRange, pos) > 0;
}

bool AIUnit::isCanMoveTo(Vector2 pos) const {
    HOOK_RETURN(this, pos);
    return m_roleNews->IsCanMoveTo(pos);
}

TerrainNews* AIUnit::GetTerrain(Vector2 pos) const {
    HOOK_RETURN(this, pos);
    return Tol::inst().battleManager->GetTerrain(pos);
}

Ptr<SkillTargetInfo> AIUnit::NormalATKinfo() const {
    HOOK_RETURN(this);
    return m_roleNews->NormalATKinfo;
}

Ptr<SkillTargetInfo> AIUnit::SkillATKinfo() const {
    HOOK_RETURN(this);
    return m_roleNews->SkillATKinfo;
}

// ---- deciding

void AIUnit::InitCalAllAIInfo() {
    HOOK(this);
    m_roleNews->CalMovableIndexs();
}

void AIUnit::OnMovableIndexChange() {
    HOOK(this);
    InitCalAllAIInfo();
}

void AIUnit::ReadyForNormalATK() {
    HOOK(this);
    m_roleNews->CalTargetInfoNormalATK();
    CurrentSkillInfo = NormalATKinfo();
}

void AIUnit::ReadyForSkillATK() {
    HOOK(this);
    m_roleNews->CalTargetInfoSkillATK();
    CurrentSkillInfo = SkillATKinfo();
}

void AIUnit::ReadyForMoveSpecial() { HOOK(this); }

void AIUnit::CalNewAIATKInfo() {
    HOOK(this);
    using Scorer = PositionTargetManager;
    ::RoleNews* unit = &*m_roleNews;
    BattleManager& director = *Tol::inst().battleManager;
    unit->CalMovableIndexs();
    m_Final_ptm.Clear();
    m_Final_ptm.AddPts(Scorer::GetPositionTargets(unit, unit->GetTriggerSkillEffs(), unit->m_MovablesAndSelf));
    for (::RoleNews* enemy : director.GetEnemyRoleNews(unit)) {
        m_Final_ptm.AddPts(Scorer::GetPositionTargetsByEnemy(unit, enemy, enemy->GetTriggerSkillEffs_SkillAttack()));
        m_Final_ptm.AddPts(
            Scorer::GetPositionTargetsByEnemy_NormalATK(unit, enemy, enemy->GetTriggerSkillEffs_NormalAttack()));
    }
    m_Final_ptm.AddPts(Scorer::GetPositionTargetsByTerrainAndProp(unit, director.GetAllTerrainNewsWithEff(),
                                                                  director.GetAllPropNews()));

    const auto best = m_Final_ptm.GetBestPTIndex();
    if (best) AI_LOG(logTag, Rich::Red("最终AI目标点: ") + Rich::Silver(best->ToString()));
    MovePosition = best ? best->Pos : unit->m_place;
    FinalAIFaceDir = best ? best->Dir : FaceDirection::Undecided;
    if (AIPTWDebug::HasInstance()) m_Final_ptm.DebugShowPTW();
}

void AIUnit::ChooseAmongGood(float leeway) {
    HOOK(this, leeway);
    if (const auto good = m_Final_ptm.GetGoodPTIndex(leeway)) {
        MovePosition = good->Pos;
        FinalAIFaceDir = good->Dir;
    }
}

bool AIUnit::SelectBy(Ptr<AitendencyData> row) {
    if (PTSelector.SelectTarget(TargetPosition, CurrentSkillInfo, std::move(row))) MovePosition = TargetPosition->pos;
    return isHasTargetPosition();
}

bool AIUnit::SelectTargetPos() {
    HOOK_RETURN(this);
    return SelectBy(nullptr);
}

bool AIUnit::SelectTargetPos_Default() {
    HOOK_RETURN(this);
    return SelectBy(AITendency::DefaultAITendecyData());
}

bool AIUnit::SelectTargetNotMove() {
    HOOK_RETURN(this);
    return false;
}

PositionTarget AIUnit::GetWantToMoveOutofRangePosition() const {
    HOOK_RETURN(this);
    return CurrentSkillInfo->GetWantToMoveOutofRangePosition();
}

void AIUnit::DebugShowPTW() { HOOK(this); }

// ---- doing

Vector2 AIUnit::TryMoveToPosition(Vector2 TargetPos) {
    HOOK_RETURN(this, TargetPos);
    if (TargetPos == CurrentPosition()) return TargetPos;
    Vector2 reached = TargetPos;
    if (!std::ranges::count(m_roleNews->m_MovablesAndSelf, TargetPos)) {
        reached = GetPathFindingCanMovePosition(TargetPos);
        AI_LOG(logTag, "目标点在技能范围外 使用靠近:{0} 靠近坐标 : {1}", ToText(TargetPos), ToText(reached));
    }
    if (reached != CurrentPosition()) MoveToPosition(reached);
    return reached;
}

Vector2 AIUnit::GetPathFindingCanMovePosition(Vector2 ExpectPosition) const {
    HOOK_RETURN(this, ExpectPosition);
    Path back = m_roleNews->path().FindPath(CurrentPosition(), ExpectPosition, false);
    std::ranges::reverse(back);
    Vector2 reached;
    if (!m_roleNews->path().isCanMoveToByPath(back, reached)) {
        AI_LOG("FindPath", "不能移动 那就是自己的原始位置");
        return CurrentPosition();
    }
    AI_LOG("FindPath", "ExpectPosition :{0} NearestNeighbors : {1}", ToText(ExpectPosition), ToText(reached));
    return reached;
}

void AIUnit::MoveToPosition(Vector2 TargetPos) {
    HOOK(this, TargetPos);
    m_roleNews->MoveRun(TargetPos);
}

FaceDirection AIUnit::TurnToMoveDirection() {
    HOOK_RETURN(this);
    RoleNewsExt::TurnAround(RoleNews(), FinalAIFaceDir);
    return FinalAIFaceDir;
}

FaceDirection AIUnit::TurnAroundToTarget() {
    HOOK_RETURN(this);
    if (!TargetPosition) {
        LogManager::AILogger().LogError(logTag, "Please set TargetPosition First ");
        return FaceDirection::Undecided;
    }
    RoleNewsExt::TurnAround(RoleNews(), TargetPosition->Dir);
    AI_LOG(logTag, "TurnAroundToTarget {0}", engine::NameOfValue(TargetPosition->Dir));
    return TargetPosition->Dir;
}

FaceDirection AIUnit::TurnBestDirection() {
    HOOK_RETURN(this);
    if (!isCanUseSkill() || !SkillATKinfo() || !m_roleNews->IsCanUseSkill(SkillForUse_ID())) return FaceDirection::All;
    const FaceDirection best = SkillATKinfo()->GetTurnBestDirection(CurrentPosition());
    RoleNewsExt::TurnAround(RoleNews(), best);
    AI_LOG(logTag, "TurnBestDirection {0}", engine::NameOfValue(best));
    return best;
}

FaceDirection AIUnit::AutoTurnAround() {
    HOOK_RETURN(this);
    return TargetPosition && TargetPosition->Dir != FaceDirection::Undecided ? TurnAroundToTarget()
                                                                             : TurnBestDirection();
}

bool AIUnit::UseSKill(Action<> _callBackAct) {
    HOOK_RETURN(this, _callBackAct);
    return m_roleNews->UseSkillAndPlayAni(SkillForUse_ID(), std::move(_callBackAct)) != 0;
}
