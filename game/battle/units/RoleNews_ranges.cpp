// What a unit shows on the board: where it can go, what it would hit, what it announces.
#include "game/battle/units/RoleNews.h"

#include "game/battle/ai/PositionTargetHelper.h"
#include "game/battle/board/NodeManager.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/effects/BaseSkillEff.h"
#include "game/battle/effects/SkillTargetInfo.h"
#include "game/battle/hud/BattleMainMono.h"
#include "game/battle/hud/BattlePanelMono.h"
#include "game/battle/view/BattleCenter.h"
#include "game/battle/view/TerrainMono.h"
#include "game/config/rows/SkillRows.h"

Ref<BattleMainMono> RoleNews::Hud() {
    return BattleCache::Inst().IsHaveMainUI() ? Tol::inst().battleCenter->m_battlePanelMono->battleMainMono : nullptr;
}

void RoleNews::ShowMoveRange() {
    HOOK(this);
    m_ShowALLMoveRange = false;
    if (!isLive()) return;
    Tol::inst().nodeManager->ShowMoveRange(this);
    m_ShowALLMoveRange = true;
    m_ShowCanAttackMoveRange = false;
}

void RoleNews::ShowCanAttackMoveRange(Ptr<std::vector<Vector2>> _attackVectors) {
    HOOK(this, _attackVectors);
    if (!isLive() || (m_ShowCanAttackMoveRange && m_attackVectors == _attackVectors)) return;
    m_attackVectors = std::move(_attackVectors);
    Tol::inst().nodeManager->ShowMoveRange(this);
    m_ShowALLMoveRange = false;
    m_ShowCanAttackMoveRange = true;
}

void RoleNews::HideMoveRange() {
    HOOK(this);
    m_ShowALLMoveRange = m_ShowCanAttackMoveRange = false;
}

void RoleNews::ShowAtkRange(bool _showArrow) {
    HOOK(this, _showArrow);
    if (isLive() && normalSkill) ShowRangeOf(*normalSkill, false);
}

void RoleNews::ShowSkillRange(bool _isForeShow) {
    HOOK(this, _isForeShow);
    if (!isLive() || !uniqueSkill) return;
    ShowRangeOf(*uniqueSkill, _isForeShow);
    if (auto hud = Hud(); hud && group() == PlayerSide) hud->RefreshArrow();
}

void RoleNews::ShowRangeOf(const SkillData& skill, bool foreshow) {
    BaseSkillEff* main = GetBaseSkillEff(skill.mainSkillEff);
    if (!main) return;
    main->CheckWholeRange(m_place, currentToRight());
    if (!foreshow) return main->ShowSkillEffRange(true);
    for (auto& [place, reached] : main->rangeState)
        if (TerrainMono* cell = BattleCache::Inst().GetTerrainMono(place)) {
            if (std::ranges::count(list_foreshow, place)) continue;
            list_foreshow.push_back(place);
            cell->ForeShowRange();
        }
}

void RoleNews::HideForeShow() {
    HOOK(this);
    for (Vector2 place : std::exchange(list_foreshow, {}))
        if (TerrainMono* cell = BattleCache::Inst().GetTerrainMono(place)) cell->HideForeShowRange(false);
}

void RoleNews::ShowATKInfoRoleDarkerTip() {
    HOOK(this);
    if (!isLive() || group() != PlayerSide) return;
    if (BattleCache::Inst().actGroup() == PlayerSide) {
        CalMovableIndexs();
        if (isReadyForUseSkill)
            CalTargetInfoSkillATK();
        else
            CalTargetInfoNormalATK();
    }
    const auto info = CurrentUseATKinfo();
    if (!info) return;
    const auto reached = PositionTargetHelper::GetUniqueRoles(info->PositionTargets_InRange);
    BattleManager& director = *Tol::inst().battleManager;
    auto beyond = director.GetGroupRoleNews(EnemySide);
    std::erase_if(beyond, [&](RoleNews* enemy) { return std::ranges::count(reached, enemy) > 0; });
    director.SetRoleDarker(&beyond);
}
