// A half-round from its banner to the next one's, and the props on the board.
#include "game/battle/director/BattleManager_steps.h"

#include "engine/picture/Renderer.h"
#include "game/battle/Battle.h"
#include "game/battle/board/PropNews.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/effects/BaseBuff.h"
#include "game/battle/effects/EFFECT.h"
#include "game/battle/hud/BattleUIMono.h"
#include "game/config/rows/SkillRows.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/net/wire/BattleRecords.h"
#include "game/story/guide/GuideCheck.h"
#include "game/ui/stack/GUIScreenManager.h"

using namespace director;

namespace {

// Closes the half-round once the present cast has ended. Closing it earlier would replace the cast's next step.
Routine ClearAfterCast(Ref<BattleManager> director) {
    while (State().IsSkillTime) co_await NextFrame();
    director->RoundClear({});
}
} // namespace

float BattleManager::m_halfRound() {
    HOOK_RETURN(this);
    return m_protoCampaign().Round;
}

void BattleManager::Setm_halfRound(float halfRound) {
    HOOK(this, halfRound);
    m_protoCampaign().Round = State().m_halfRound = halfRound;
}

int BattleManager::actGroup() {
    HOOK_RETURN(this);
    return State().actGroup();
}

int BattleManager::Round() {
    HOOK_RETURN(this);
    return State().Round();
}

bool BattleManager::isPlayerGroup() {
    HOOK_RETURN(this);
    return actGroup() == PlayerSide;
}

bool BattleManager::isActing() const {
    HOOK_RETURN(this);
    return State().isActing();
}

void BattleManager::SetisActing(bool value) {
    HOOK(this, value);
    State().SetisActing(value);
}

// ---- its opening

void BattleManager::NextRound() {
    HOOK(this);
    if (m_halfRound() != 1) return NextRound2();
    auto opening = AddChildSync("t_eff_opening");
    if (opening) {
        if (auto* renderer = opening->Get<engine::Renderer>()) renderer->order = 15;
        opening->GetTransform().SetLocalPosition({0, -0.26f, 0});
        opening->GetTransform().SetLocalScale({1.09f, 1.09f, 0});
        PlaySkeletonAni(opening.get(), 0, "in", false);
    }
    StartRoutineSafeExt(PlayFrameOpen(opening));
}

void BattleManager::NextRound2() {
    HOOK(this);
    for (RoleNews* unit : AllRoles()) {
        if (!unit->isLive() || unit->group() == actGroup() || !unit->m_roleMono) continue;
        unit->m_roleMono->Ani_Idle();
        unit->SetlastRaider(0);
    }
    if (auto due = propRefreshDic.find(m_halfRound()); due != propRefreshDic.end()) {
        for (auto& prop : due->second)
            CreatProp(engine::ToInt(prop.at(0)), {engine::ToFloat(prop.at(2)), engine::ToFloat(prop.at(3))}, 0);
        propRefreshDic.erase(due);
    }
    if (!Hud()) Invoke(Step<&BattleManager::PlayRoundTurnAniEnd>(this), 0); // without a HUD no banner will call it
    Notify(NotifyConst::TURN_ROUND, {actGroup(), Round()});
}

void BattleManager::PlayRoundTurnAniEnd() {
    HOOK(this);
    for (auto& [_, dead] : deadRoleDic)
        if (dead->m_roleMono && !dead->m_roleMono->Owner().Active()) DestroyEnhance(&dead->m_roleMono->Owner());
    for (TerrainNews* cell : AllCells()) {
        cell->RoundTurnHalf();
        if (SkillEffPlay* play = nullptr; cell->m_propNews && cell->m_propNews->RoundTurnHalf(play))
            m_skillStack.push_back(play);
    }
    PlayStackThen<&BattleManager::RoundTurnAniEnd2>(this);
}

void BattleManager::RoundTurnAniEnd2() {
    HOOK(this);
    StartRoutineSafeExt(RoundTurnAniEnd_ROLE());
}

Routine BattleManager::RoundTurnAniEnd_ROLE() {
    HOOK_ROUTINE(this);
    const Roles units = AllRoles();
    for (RoleNews* unit : units) unit->RoundStart();
    float longest = 0;
    for (RoleNews* unit : units) {
        RoleMono* view = unit->m_roleMono.get();
        if (!view) continue;
        view->m_isMoveComplete = false;
        view->Ani_Idle();
        if (unit->group() == actGroup()) {
            longest = std::max(longest, view->Ani_ReadyFight());
            if (unit->group() == EnemySide) unit->HideForeShow();
        }
        view->ActionTip(true);
    }
    co_await Seconds(longest);
    m_skillPlayEndName = "RoundStartTrigger";
    CheckLive(Step<&BattleManager::RoundStartTrigger>(this));
}

void BattleManager::RoundStartTrigger() {
    HOOK(this);
    SendNewsToServer();
    TriggerMoreRole(TRIGGER::ROUNDSTART, Step<&BattleManager::RoundStart>(this));
}

void BattleManager::RoundStart() {
    HOOK(this);
    if (Ptr<GuidenoviceData> step;
        isPlayerGroup() && Tol::inst().m_guideCheck().CheckTriggerPoint(GuideCheck::PlayersTurn, step)) {
        if (Hud()) Hud()->AutoExecute(false);
        if (auto menu = GUIScreenManager::GetScreenFromName("BattleMenuPanel"))
            GUIScreenManager::CloseScreen(menu.get());
        Tol::inst().OpenGuide(step);
    }
    SetisActing(false);
    State().IsSkillTime = false;
    Notify(NotifyConst::ROUND_START, {actGroup()});
}

// ---- its close

void BattleManager::RoundClear(const Value::List& param) {
    HOOK(this, param);
    if (isActing() || State().m_checkBattleEndResult) return;
    if (State().IsSkillTime) {
        StartRoutineSafeExt(ClearAfterCast(this));
        return;
    }
    SetisActing(true);
    HideCurrentChoose();
    for (auto& [_, unit] : roleDic)
        if (unit->m_roleMono) unit->m_roleMono->ActionTip(false);
    ClearPropTime();
}

void BattleManager::ClearPropTime() {
    HOOK(this);
    for (TerrainNews* cell : AllCells()) {
        PropNews* prop = cell->m_propNews;
        RoleNews* unit = cell->m_roleNews;
        if (!prop || prop->m_propData()->actionType != 0) continue;
        if (!IsActRole(unit) || unit->IsHaveEffect(EFFECT::PLANES)) continue;
        Statistics().PropTrigger(unit->newsID(), prop->CurrentID());
        m_skillStack.push_back(prop->GetSkillEffPlay());
    }
    PlayStackThen<&BattleManager::ClearTerrainTime>(this);
}

void BattleManager::ClearTerrainTime() {
    HOOK(this);
    const auto cells = AllCells();
    for (TerrainNews* cell : cells) cell->RecordStatistics();
    for (TerrainNews* cell : cells) {
        SkillEffPlay* play = nullptr;
        if (!cell->HaveSkillEffPlay(play)) continue;
        m_skillStack.push_back(play);
        if (cell->m_roleNews) Statistics().TerrainTrigger(cell->m_roleNews->newsID(), cell->CurrentID());
    }
    PlayStackThen<&BattleManager::AllnormalBefore>(this);
}

void BattleManager::AllnormalBefore() {
    HOOK(this);
    TriggerMoreRole(TRIGGER::ALLNORMALBEFORE, Step<&BattleManager::ClearRoleTime>(this));
}

// ---- the normal attacks

void BattleManager::ClearRoleTime() {
    HOOK(this);
    m_readyRoles = AllRoles();
    std::erase_if(m_readyRoles, [&](RoleNews* unit) { return unit->group() != actGroup() || !unit->IsCanAttack(); });
    NextRole();
}

RoleNews* BattleManager::actingRole() const {
    HOOK_RETURN(this);
    return m_readyRoles.empty() ? nullptr : m_readyRoles.front();
}

void BattleManager::NextRole() {
    HOOK(this);
    RoleNews* unit = actingRole();
    if (!unit) return TriggerRoundEnd();
    if (!unit->isLive()) return RoleUseEnd();
    unit->m_normalBeforeDir = unit->currentToRight();
    UseNormalSkill();
}

void BattleManager::UseNormalSkill() {
    HOOK(this);
    RoleNews* unit = engine::Checked(actingRole());
    if (!unit->IsCanAttack() || !unit->IsCanUseSkill(unit->normalSkill->id)) return BuffCheck();
    Notify(NotifyConst::CLICK_ROLE, {unit});
    unit->UseSkillAndPlayAni(RoleNews::NormalSkillId, Step<&BattleManager::BuffCheck>(this));
}

void BattleManager::BuffCheck() {
    HOOK(this);
    RoleNews* unit = engine::Checked(actingRole());
    auto buffs = unit->GetExecuteBuff();
    if (buffs.empty()) return RoleUseEnd();
    StartRoutineSafeExt(ExecuteBuffTrigger(std::move(buffs), unit));
}

Routine BattleManager::ExecuteBuffTrigger(std::vector<BaseBuff*> buffs, RoleNews* unit) {
    HOOK_ROUTINE(this, buffs, unit);
    for (BaseBuff* buff : buffs) {
        buff->Compute();
        buff->Execute();
        co_await Seconds(0.5f);
        if (!unit->isLive()) break;
    }
    m_skillPlayEndName = "RoleUseEnd";
    CheckLive(Step<&BattleManager::RoleUseEnd>(this));
}

void BattleManager::RoleUseEnd() {
    HOOK(this);
    if (!m_readyRoles.empty()) m_readyRoles.erase(m_readyRoles.begin());
    NextRole();
}

// ---- its end

void BattleManager::TriggerRoundEnd() {
    HOOK(this);
    TriggerMoreRole(TRIGGER::ROUNDEND, Step<&BattleManager::RoundEnd>(this));
}

void BattleManager::RoundEnd() {
    HOOK(this);
    if (actGroup() == EnemySide && !IsCVC())
        StartRoutineSafeExt(BossShowNextRange());
    else
        RoundEnd2();
}

Routine BattleManager::BossShowNextRange() {
    HOOK_ROUTINE(this);
    const Ref<BattleUIMono> overlay = Panel() ? Panel()->battleUIMono : nullptr;
    bool shown = false;
    for (RoleNews* boss : AllRoles()) {
        if (!boss->IsShowNextSkill()) continue;
        shown = true;
        if (boss->currentToRight() != boss->m_normalBeforeDir) boss->TurnAround(boss->m_normalBeforeDir);
        boss->ShowSkillRange(true);
        if (overlay)
            overlay->CreateSkillLabel(boss->uniqueSkill->NameByWord(), boss->m_roleMono->GetTransform().Position());
    }
    if (shown) {
        co_await Seconds(1.5f);
        if (overlay) overlay->KillSkillLab();
    }
    RoundEnd2();
}

void BattleManager::RoundEnd2() {
    HOOK(this);
    const Roles units = AllRoles();
    for (RoleNews* unit : units) unit->UniqueCD();
    Tol::inst().Log(Format("{0} RoundEnd", m_halfRound()));
    Setm_halfRound(m_halfRound() + 0.5f);
    for (RoleNews* unit : units) unit->RoundEnd();

    BattleCache& state = State();
    if (!state.m_checkBattleEndResult) BattleEndCheck(state.m_checkBattleEndResult, state.m_checkBattleEndWinGroup);
    if (state.m_checkBattleEndResult)
        BattleEnd(state.m_checkBattleEndWinGroup);
    else
        NextRound();
}

// ---- props

void BattleManager::CreatProp(int propID, Vector2 place, float liveRound) {
    HOOK(this, propID, place, liveRound);
    if (!Tol::inst().GetExcelData<PropData>(propID)) return;
    if (place == Vector2{-1, -1} && !Tol::inst().nodeManager->GetRandomPropPlace(place)) return;
    CreatePropFinal(battle.New<PropNews>(propID, place, liveRound));
}

void BattleManager::CreatProp_load(const Ptr<Tolvan::W5::Common::PropInfo>& propInfo) {
    HOOK(this, propInfo);
    CreatePropFinal(battle.New<PropNews>(propInfo));
}

void BattleManager::CreatePropFinal(PropNews* prop) {
    HOOK(this, prop);
    TerrainNews* cell = GetTerrain(prop->m_place());
    if (!cell || !prop->m_propData()) return;
    auto count = propNumDic.find(prop->CurrentID());
    if (count != propNumDic.end() && count->second >= prop->m_propData()->refreshMax) return;
    ++propNumDic[prop->CurrentID()];
    if (cell->m_propNews) cell->m_propNews->DestroyProp();
    cell->m_propNews = prop;
    prop->CreateProp();
}

void BattleManager::PropUsed(int propId) {
    HOOK(this, propId);
    if (auto count = propNumDic.find(propId); count != propNumDic.end()) --count->second;
}
