#include "game/battle/ai/AICommander.h"

#include "engine/base/Sort.h"
#include "game/battle/ai/AILog.h"
#include "game/battle/ai/AIUnit.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/RoleMono.h"
#include "game/facade/NotifyConst.h"

CLASS(AICommander, Base<BaseMono>, KEEPS(AICommander, m_Units, m_UnitsToStart, m_isInAIBehavior),
      Member<&AICommander::GroupID>, Call<&AICommander::StartAI>, Call<&AICommander::StopAI>);

void AICommander::OnEnable() {
    HOOK(this);
    AddNotifyListener(NotifyConst::AI_Battle_Unit_Change,
                      Tol::NotifyDelegate::Of<&AICommander::OnBattle_Unit_Change>(this));
    AddNotifyListener(NotifyConst::BattleEndNext, Tol::NotifyDelegate::Of<&AICommander::OnBattleEndNext>(this));
}

void AICommander::OnDisable() {
    HOOK(this);
    RemoveAllNotify();
}

bool AICommander::AI_Enable() const {
    HOOK_RETURN(this);
    return Enabled();
}

void AICommander::SetAI_Enable(bool value) {
    HOOK(this, value);
    SetEnabled(value);
    if (value)
        StartAI();
    else
        StopAI();
}

bool AICommander::isInAIBehavior() const {
    HOOK_RETURN(this);
    return m_isInAIBehavior;
}

bool AICommander::isReadyStart() const {
    HOOK_RETURN(this);
    return Enabled() && !m_isInAIBehavior;
}

bool AICommander::isCanAIStart() const {
    HOOK_RETURN(this);
    const BattleCache& state = BattleCache::Inst();
    return isReadyStart() && Tol::inst().battleManager && state.actGroup() == GroupID && !state.isActing() &&
           !state.IsSkillTime;
}

void AICommander::StartAI() {
    HOOK(this);
    if (isCanAIStart()) AIStart();
}

void AICommander::StopAI() {
    HOOK(this);
    AI_LOG(logTag, "StopAI");
    m_UnitsToStart.clear();
    for (auto& unit : std::vector(m_Units))
        if (unit) unit->StopAIBehavior();
    m_isInAIBehavior = false;
}

// ---- one turn

void AICommander::RefreshGetALL_AIUnits() {
    HOOK(this);
    m_Units.clear();
    for (RoleMono* view : Tol::inst().battleManager->GetGroupRoleMonos(GroupID)) {
        if (view && !view->isAIInit) LogManager::AILogger().LogWarning(logTag, "AI 还没有初始化完成!!!");
        AIUnit* unit = view && !view->isBodyNull() ? view->Owner().GetInChildren<AIUnit>() : nullptr;
        if (!unit || !unit->ActiveAndEnabled() || !unit->isValid()) continue;
        unit->SetCommander(this);
        m_Units.push_back(unit);
    }
}

void AICommander::ReadyALLUnits() {
    HOOK(this);
    for (auto& unit : m_Units) {
        unit->SetCommander(this);
        unit->BTState = BehaviourState::Ready;
    }
}

void AICommander::GetUnitsToStart() {
    HOOK(this);
    m_UnitsToStart = m_Units;
    std::erase_if(m_UnitsToStart, [](auto& unit) { return !unit || unit->BTState >= BehaviourState::Start; });
    engine::SortBy(m_UnitsToStart, [](auto& unit) { return -unit->RoleNews()->newsID(); });
}

void AICommander::AIStart() {
    HOOK(this);
    if (!isReadyStart()) return;
    AI_LOG(logTag, "AICommnader Round Start GroupID :{0}", GroupID);
    RefreshGetALL_AIUnits();
    GetUnitsToStart();
    m_isInAIBehavior = true;
    NextAIGo();
}

void AICommander::NextAIGo() {
    HOOK(this);
    if (!m_isInAIBehavior)
        LogManager::AILogger().LogError(logTag, Format("bug is not in isInAIBehavior : {0}", m_isInAIBehavior));
    while (!m_UnitsToStart.empty()) {
        const auto unit = m_UnitsToStart.back();
        m_UnitsToStart.pop_back();
        if (unit) return unit->StartAIBehavior();
    }
    AIEnd(true);
}

void AICommander::OnUnitAIStart(AIUnit* unit) {
    HOOK(this, unit);
    AI_LOG(logTag, "OnUnitAIStart 移动顺序   : {0}", unit->RoleNews()->newsID());
}

void AICommander::OnUnitAIEnd(AIUnit* unit, bool isFinish) {
    HOOK(this, unit, isFinish);
    const RoleNews* news = unit->RoleNews();
    if (!news || news->group() != GroupID) return;
    AI_LOG(logTag, "OnUnitAIEnd :{0}", news->modelName);
    const bool listed = std::ranges::count(m_Units, Ref<AIUnit>(unit)) > 0;
    if (!listed && news->isLive()) // a unit that died in its turn may be off the list
        LogManager::AILogger().LogError(logTag, "Units must contain is : " + news->modelName);
    NextAIGo();
}

void AICommander::AIEnd(bool isAIFinish) {
    HOOK(this, isAIFinish);
    AI_LOG(logTag, "AICommnader Round End GroupID :{0}isFinish : {1}", GroupID, isAIFinish);
    m_isInAIBehavior = false;
    if (isAIFinish)
        Notify(NotifyConst::ROUND_CLEAR);
    else
        LogManager::AILogger().LogError(logTag, "AI 被打断了 bug");
}

void AICommander::AutoPathfinding() {
    HOOK(this);
    RefreshGetALL_AIUnits();
    for (auto& unit : std::vector(m_Units)) unit->StartAutoPathfinding();
}

void AICommander::OnBattle_Unit_Change(const Value::List& _param) {
    HOOK(this, _param);
    if (!m_isInAIBehavior) return;
    AI_LOG(logTag, "OnBattle_Unit_Change");
    RefreshGetALL_AIUnits();
    GetUnitsToStart();
}

void AICommander::OnBattleEndNext(const Value::List& _param) {
    HOOK(this, _param);
    AI_LOG(logTag, "OnBattleEndNext");
    StopAI();
}
