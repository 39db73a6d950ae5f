// What is seen of an effect: on its targets, on the owner of a passive, and on the cells of its range. Nothing here
// changes a value of the battle.
#include "game/battle/Battle.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/effects/BaseSkillEff.h"
#include "game/battle/effects/Outcome.h"
#include "game/battle/units/PartNews.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/EffInfo.h"
#include "game/battle/view/EffManager.h"
#include "game/battle/view/RoleMono.h"
#include "game/battle/view/TerrainMono.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/facade/Tol.h"

static RoleMono* ViewOf(const RoleNews* unit) { return unit ? unit->m_roleMono.get() : nullptr; }

static void PlayEffOnCell(Vector2 place, int effID, Value target, Value raider) {
    if (TerrainMono* cell = BattleCache::Inst().GetTerrainMono(place))
        Tol::inst().effManager->PlayEff(battle.New<EffInfo>(effID, &cell->Owner(), target, raider));
}

void BaseSkillEff::PlayEffToTarget(SkillTarget target, const SkillShowEvent* showEvent) {
    HOOK(this, target, showEvent);
    if (!showEvent) return;
    const int effID = showEvent->Param_int0;
    if (target.IsCell()) return PlayEffOnCell(target.place, effID, target.place, m_raider);

    RoleNews& unit = *target.role;
    const auto body = GetTargetBody(&unit);
    if (body.empty() || showEvent->eventType != SkillShowEvent::EffOnTargets) {
        PlayEffOn(unit, effID, &unit, m_raider);
        return;
    }
    for (Vector2 cell : body)
        for (const PartNews* part : unit.GetPartNewsALL())
            if (part->isPart(cell)) PlayEffOn(unit, effID, &unit, m_raider, part->m_bossPart->effBone);
}

void BaseSkillEff::PlayEffOnRaider(int effID) {
    if (ViewOf(m_raiderRole))
        PlayEffOn(*m_raiderRole, effID, {}, m_raiderRole);
    else
        PlayEffOnCell(m_raiderPlace, effID, {}, m_raider);
}

// The number that `RoleMono::Ani_partHurt` takes for the struck parts of a boss; `parts` names their bones.
static int PartHurtNumber(const std::string& parts) {
    const auto struck = [&](const char* bone) { return parts.find(bone) != parts.npos; };
    const bool second = struck("part2b"), third = struck("part3b");
    if (struck("part1b")) return second ? 12 : third ? 13 : 1;
    return !second ? 3 : third ? 23 : 2;
}

void BaseSkillEff::HitEffPlay(RoleNews* target, const std::string& parts, bool isHurt,
                              const SkillShowEvent* showEvent) {
    HOOK(this, target, parts, isHurt, showEvent);
    RoleMono* view = ViewOf(target);
    if (!view) return;
    view->PlayHpBar(true);
    if (!isHurt) return;
    const auto& outfit = target->fashion;
    if (showEvent && showEvent->Type1Start && target->actor->IsHero() && outfit && outfit->hitAudio > 0)
        BaseMono::SoundPlay(outfit->hitAudio);
    if (parts.empty())
        view->Ani_hurt();
    else
        view->Ani_partHurt(PartHurtNumber(parts));
}

void BaseSkillEff::PassiveShowEff(RoleNews* role) {
    HOOK(this, role);
    RoleMono* view = ViewOf(role);
    const auto show = view ? m_skillShow() : nullptr;
    if (!show) return;
    if (!m_longEffInfo && show->passiveEffid > 0) m_longEffInfo = PlayEffOn(*role, show->passiveEffid, role, role);
    if (!show->passiveSkin.empty()) view->SetSkinExt(show->passiveSkin);
    if (show->ghost == 1) view->m_ghostPassive.insert(m_skillEffID);
}

void BaseSkillEff::PassiveEffActive(bool active) {
    HOOK(this, active);
    if (m_longEffInfo && m_longEffInfo->m_inst) m_longEffInfo->m_inst->SetActive(active);
    RoleMono* view = ViewOf(m_raiderRole);
    const auto show = view ? m_skillShow() : nullptr;
    if (!show || show->ghost != 1) return;
    if (active)
        view->m_ghostPassive.insert(m_skillEffID);
    else
        view->m_ghostPassive.erase(m_skillEffID);
}

void BaseSkillEff::DestoryPassiveEff() {
    HOOK(this);
    if (m_longEffInfo) std::exchange(m_longEffInfo, nullptr)->End();
    if (RoleMono* view = ViewOf(m_raiderRole)) view->m_ghostPassive.erase(m_skillEffID);
    DesSkin();
}

void BaseSkillEff::DesSkin() {
    HOOK(this);
    RoleMono* view = ViewOf(m_raiderRole);
    if (const auto show = view ? m_skillShow() : nullptr; show && !show->desSkin.empty())
        view->SetSkinExt(show->desSkin);
}

std::string BaseSkillEff::EnterAni() const {
    const auto& show = m_skillShow();
    return show ? show->enterAni : "";
}

void BaseSkillEff::ShowSkillEffRange(bool showSign) {
    HOOK(this, showSign);
    BattleManager& director = *Tol::inst().battleManager;
    const SkilleffData& row = *m_skillEff();
    for (const TerrainNews* cell : director.AllCells()) {
        const auto view = cell->m_terrainMono();
        if (!view) continue;
        if (const auto state = rangeState.find(cell->m_place()); state != rangeState.end())
            view->ShowSkillTip(state->second, row.actionType);
        else
            view->HideAttackTip();
    }
    director.HideAllSign();

    std::vector<int> lit;
    for (const SkillTarget& each : m_targetList) {
        RoleMono* view = ViewOf(each.role);
        if (!view) continue;
        lit.push_back(each.role->newsID());
        if (!showSign) continue;
        const int kind = each.role->actor->Isplug == 1 && row.actionType == 1;
        if (!each.role->isHavePart()) view->SignEffManager(kind, Vector2::Zero, row.breakType);
        for (Vector2 cell : GetTargetBody(each.role))
            view->SignEffManager(kind, cell + each.role->m_place, row.breakType);
    }
    if (m_raiderRole) lit.push_back(m_raiderRole->newsID());
    director.SetDarker(&lit);
}
