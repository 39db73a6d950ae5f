// What the director's sources share.
#pragma once
#include "game/battle/director/BattleManager.h"

#include "game/battle/board/NodeManager.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleStatistics.h"
#include "game/battle/hud/BattleMainMono.h"
#include "game/battle/hud/BattlePanelMono.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/BattleCenter.h"
#include "game/battle/view/RoleMono.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/data/DataCache.h"
#include "game/facade/NotifyConst.h"

#include <algorithm>

namespace director {

constexpr int PlayerSide = RoleNews::PlayerSide, EnemySide = RoleNews::EnemySide;
constexpr int TrialMission = 3; // a mission's type

inline BattleCache& State() { return BattleCache::Inst(); }
inline BattleCenter& Centre() { return *Tol::inst().battleCenter; }
inline BattleStatistics& Statistics() { return *Tol::inst().m_battleStatistics; }

// These two are null if the screen couldn't be opened. The battle goes on without it.
inline BattlePanelMono* Panel() { return Tol::inst().battleCenter ? Centre().m_battlePanelMono.get() : nullptr; }
inline BattleMainMono* Hud() { return Panel() ? Panel()->battleMainMono.get() : nullptr; }

inline bool IsHero(const RoleNews& unit) { // even while it has another body
    if (unit.group() != PlayerSide) return false;
    auto& first = Tol::inst().GetExcelData<ActorData>(unit.FirstActorID());
    return first && first->IsHero();
}

// Makes a callback of one of the director's steps.
template <auto Method> Action<> Step(BattleManager* director) { return Action<>::Of<Method>(director); }

// ---- BattleManager_opening.cpp. Both end in PlayAniEnd, even if an asset is missing.
void PlayDialogue(BattleManager& director, int dialogueId);
void PlayShow(BattleManager& director, const std::string& show);

// ---- BattleManager_result.cpp
void TellNoBattle(BattleManager& director); // tells the player that the battle can't be laid out, and leaves it

} // namespace director
