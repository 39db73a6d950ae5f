#include "game/battle/ai/AIManager.h"

#include "engine/io/Preferences.h"
#include "engine/object/Game.h"
#include "game/battle/ai/AICommander.h"
#include "game/battle/ai/AIPTWDebug.h"
#include "game/battle/ai/MapRangeDebug.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/units/RoleNews.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/facade/NotifyConst.h"

CLASS(AIManager, Base<BaseMono>, KEEPS(AIManager, AICommanders), Call<&AIManager::SetAIEnable>,
      Call<&AIManager::isEnable>, Call<&AIManager::GetAICommander>);

namespace {
std::string SwitchOf(int groupID) { return AIManager::AI_GROUP_ENABLE + std::to_string(groupID); }
} // namespace

void AIManager::OnCreate() {
    HOOK(this);
    AddNotifyListener(NotifyConst::ROUND_START, Tol::NotifyDelegate::Of<&AIManager::OnRoundStart>(this));
}

void AIManager::Initialize() {
    HOOK(this);
    for (int group : {GetPlayerGroup(), GetEnemyGroup()}) {
        auto& commander = Owner().Add<AICommander>();
        commander.GroupID = group;
        AICommanders[group] = &commander;
    }
    SetPVEAISetting();
    if (AIPTWDebug::showAIWeight()) AIPTWDebug::Instance();
    if (MapRangeDebug::showMapIndex()) MapRangeDebug::Instance()->SetShow(true);
}

void AIManager::SetPVEAISetting() {
    HOOK(this);
    for (int group : {GetPlayerGroup(), GetEnemyGroup()}) SetAIEnable(group, GetAISaved(group));
}

void AIManager::OnQuit() { HOOK(this); }

void AIManager::OnDestroyBefore() {
    HOOK(this);
    if (!isQuiting()) SetAIEnable(GetPlayerGroup(), false);
}

// ---- the commanders

void AIManager::SetAIEnable(int groupID, bool _Enable) {
    HOOK(this, groupID, _Enable);
    if (auto commander = GetAICommander(groupID)) commander->SetAI_Enable(_Enable);
    SetAISaved(groupID, isEnable(groupID));
}

bool AIManager::isEnable(int groupID) const {
    HOOK_RETURN(this, groupID);
    const auto commander = GetAICommander(groupID);
    return commander && commander->AI_Enable();
}

bool AIManager::isReadyStart(int groupID) const {
    HOOK_RETURN(this, groupID);
    const auto commander = GetAICommander(groupID);
    return commander && commander->isReadyStart();
}

void AIManager::ResumeAutoPlay() {
    HOOK(this);
    if (isReadyStart(GetPlayerGroup())) SetAIEnable(GetPlayerGroup(), true);
}

Ref<AICommander> AIManager::GetAICommander(int groupID) const {
    HOOK_RETURN(this, groupID);
    const auto found = AICommanders.find(groupID);
    return found == AICommanders.end() ? nullptr : found->second;
}

Ref<AICommander> AIManager::GetCurrentAICommander() const {
    HOOK_RETURN(this);
    return GetAICommander(BattleCache::Inst().actGroup());
}

void AIManager::OnRoundStart(const Value::List& _param) {
    HOOK(this, _param);
    const auto commander = GetAICommander(_param.at(0).To<int>());
    if (!commander) return;
    if (commander->AI_Enable()) {
        commander->RefreshGetALL_AIUnits();
        commander->ReadyALLUnits();
        commander->AIStart();
    } else if (GamePlayerInfomation::AIAutoPathFinding() && Tol::inst().battleManager->isPlayerGroup()) {
        commander->AutoPathfinding();
    }
}

// ---- sides, and the player's switch

bool AIManager::GetAISaved(int groupID) {
    HOOK_RETURN(groupID);
    return !isPlayerGroup(groupID) || engine::Preferences::GetInt(SwitchOf(groupID)) == 1;
}

void AIManager::SetAISaved(int groupID, bool isEnable) {
    HOOK(groupID, isEnable);
    if (isPlayerGroup(groupID)) engine::Preferences::SetInt(SwitchOf(groupID), isEnable);
}

int AIManager::GetPlayerGroup() {
    HOOK_RETURN();
    return 0;
}

int AIManager::GetEnemyGroup() {
    HOOK_RETURN();
    return 1;
}

int AIManager::GetNeutralGroup() {
    HOOK_RETURN();
    return RoleNews::NeutralSide;
}

bool AIManager::isPlayerGroup(int groupID) {
    HOOK_RETURN(groupID);
    return groupID == GetPlayerGroup();
}

bool AIManager::isQuiting() {
    HOOK_RETURN();
    return engine::Game::Quitting();
}

size_t AIManager::GetBattleRandomIndex(size_t count) {
    HOOK_RETURN(count);
    return std::min(size_t(Tol::inst().battleManager->RandomRange(0, int(count))), count - 1);
}
