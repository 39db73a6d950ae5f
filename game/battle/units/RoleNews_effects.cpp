// A unit's effects, those that wait for a trigger, and its buffs.
#include "game/battle/units/RoleNews.h"

#include "engine/base/Sort.h"
#include "game/battle/Battle.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleStatistics.h"
#include "game/battle/effects/BaseBuff.h"
#include "game/battle/effects/BaseSkillEff.h"
#include "game/battle/effects/EFFECT.h"
#include "game/battle/effects/SkillEffPlay.h"
#include "game/battle/effects/SkillTools.h"
#include "game/battle/effects/TRIGGER.h"
#include "game/battle/hud/BattleMainMono.h"
#include "game/battle/view/RoleMono.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/SkillRows.h"

namespace {
template <class Wanted> std::vector<BaseBuff*> BuffsWhere(const OrderedMap<int, BaseBuff*>& buffs, Wanted wanted) {
    std::vector<BaseBuff*> found;
    for (auto& [id, buff] : buffs)
        if (wanted(*buff)) found.push_back(buff);
    return found;
}
} // namespace

BaseSkillEff* RoleNews::GetBaseSkillEff(int _skillEffID) {
    HOOK_RETURN(this, _skillEffID);
    if (auto known = dic_skillEffDic.find(_skillEffID); known != dic_skillEffDic.end()) return known->second;
    if (_skillEffID == 0 || leftOut_.contains(_skillEffID)) return nullptr;
    BaseSkillEff* effect = BattleCache::Inst().NewBaseSkillEff(_skillEffID, this);
    if (effect)
        dic_skillEffDic[_skillEffID] = effect;
    else
        leftOut_.insert(_skillEffID);
    return effect;
}

std::vector<BaseSkillEff*> RoleNews::EffectsOf(const SkillData& skill) {
    std::vector<BaseSkillEff*> effects;
    for (int id : SkillTools::inst().EffectIds(skill.skillEff))
        if (BaseSkillEff* effect = GetBaseSkillEff(id)) effects.push_back(effect);
    return effects;
}

void RoleNews::RecordSkillEff(const std::string& _skillEffStrs) {
    HOOK(this, _skillEffStrs);
    for (int id : SkillTools::inst().EffectIds(_skillEffStrs)) GetBaseSkillEff(id);
}

// ---- triggers

void RoleNews::TriggerSetting(const std::string& _skillEffIdStrs) {
    HOOK(this, _skillEffIdStrs);
    for (int id : SkillTools::inst().EffectIds(_skillEffIdStrs)) TriggerSetting(id);
}

void RoleNews::TriggerSetting(int _skillEffId) {
    HOOK(this, _skillEffId);
    auto& row = Tol::inst().GetExcelData<SkilleffData>(_skillEffId);
    if (!row) return;
    if (row->trigger == 0) return Tol::inst().Log(Format("Error: NOT Trigger SKILL : {0}", _skillEffId));
    BaseSkillEff* effect = BattleCache::Inst().NewBaseSkillEff(_skillEffId, this);
    if (!effect) return;
    if (BaseSkillEff* before = std::exchange(dic_trigger[row->trigger][_skillEffId], effect))
        effect->m_longEffInfo = before->m_longEffInfo;
    effect->PassiveShowEff(this);
}

bool RoleNews::IsHaveTrigger(TRIGGER _trigger) const {
    HOOK_RETURN(this, _trigger);
    const auto effects = dic_trigger.find(int(_trigger));
    return effects != dic_trigger.end() && !effects->second.empty();
}

bool RoleNews::TriggerSkill(TRIGGER _trigger, SkillEffPlay*& _skillEffPlay, int _skillSource) {
    HOOK_RETURN(this, _trigger, engine::hook::Out(_skillEffPlay), _skillSource);
    if (_trigger == TRIGGER::INIT)
        for (auto& skill : {normalSkill, uniqueSkill})
            if (skill) RecordSkillEff(skill->skillEff);
    std::vector<BaseSkillEff*> due;
    GetTriggerSkill(_trigger, due, _skillSource);
    std::stable_sort(due.begin(), due.end(), [](auto* a, auto* b) { return SortSEInfo(a, b) < 0; });
    _skillEffPlay = due.empty() ? nullptr : battle.New<SkillEffPlay>(std::move(due));
    return _skillEffPlay != nullptr;
}

void RoleNews::GetTriggerSkill(TRIGGER _trigger, std::vector<BaseSkillEff*>& _baseList, int _skillSource) {
    HOOK(this, _trigger, engine::hook::Out(_baseList), _skillSource);
    if (!IsHaveTrigger(_trigger) || !Tol::inst().resManager || BattleCache::Inst().m_checkBattleEndResult) return;
    if ((_trigger != TRIGGER::DEAD && !isLive()) || IsHaveEffect(EFFECT::PALSY)) return;
    for (auto& [id, effect] : dic_trigger.at(int(_trigger)))
        if (effect->IsValidRaider() && effect->TriggerCheck(_trigger, _skillSource)) _baseList.push_back(effect);
}

int RoleNews::SortSEInfo(const BaseSkillEff* se1, const BaseSkillEff* se2) {
    HOOK_RETURN(se1, se2);
    const int first = se1->m_skillEff()->priority, second = se2->m_skillEff()->priority;
    return first < second ? -1 : first > second;
}

void RoleNews::TriggerSkillRemove(int _skillEffId) {
    HOOK(this, _skillEffId);
    auto& row = Tol::inst().GetExcelData<SkilleffData>(_skillEffId);
    if (!row || !dic_trigger.contains(row->trigger)) return;
    auto& effects = dic_trigger.at(row->trigger);
    if (!effects.contains(_skillEffId)) return;
    effects.at(_skillEffId)->DestoryPassiveEff();
    effects.erase(_skillEffId);
}

// ---- buffs

bool RoleNews::IsHaveEffect(EFFECT _effect) const {
    HOOK_RETURN(this, _effect);
    if (_effect == EFFECT::DIGNITY && actor->repel == 1) return true;
    if (_effect == EFFECT::PLANES && actor->takeEffect == 1) return true;
    if (_effect == EFFECT::TITANSTEP && actor->collision == 1) return true;
    for (size_t i = 0; i < m_effectList.size(); ++i)
        if (m_effectList[i] == _effect) return true;
    return false;
}

BaseBuff* RoleNews::GetBaseBuff(int _buffID) const {
    HOOK_RETURN(this, _buffID);
    const auto held = dic_buffEffect.find(_buffID);
    return held == dic_buffEffect.end() ? nullptr : held->second;
}

void RoleNews::AcceptBuff(int _skillBuffID, int _num, BaseSkillEff* _baseSkillEff) {
    HOOK(this, _skillBuffID, _num, _baseSkillEff);
    auto& tol = Tol::inst();
    if (_num == 0) return;
    BaseBuff* buff = GetBaseBuff(_skillBuffID);
    if (!buff) {
        if (_num < 1 || !tol.GetExcelData<SkillbuffData>(_skillBuffID)) return;
        buff = battle.New<BaseBuff>(_skillBuffID, this, _baseSkillEff ? _baseSkillEff->skillPlus : 0);
        dic_buffEffect[_skillBuffID] = buff;
        m_effectList.push_back(buff->m_effect());
    }
    if (!buff->ReAccept(_num)) return RemoveEffect(*buff->m_skillBuff);
    if (_baseSkillEff) {
        buff->m_raider = _baseSkillEff->m_raider;
        if (_baseSkillEff->m_raiderRole) buff->m_raiderRole = _baseSkillEff->m_raiderRole;
        buff->Source = _baseSkillEff->skillSource;
        buff->m_raiderExcelId = _baseSkillEff->m_raiderExcelId;
    }
    if (_num > 0 && tol.m_battleStatistics) tol.m_battleStatistics->SkillEffAccept(newsID(), buff);
    if (m_roleMono && IsHaveEffect(EFFECT::PALSY)) m_roleMono->Ani_Weak();
}

void RoleNews::RemoveEffect(const SkillbuffData& _se) {
    HOOK(this, _se);
    BaseBuff* buff = GetBaseBuff(_se.id);
    if (!buff) return;
    // It is taken off the lists first: the end of a slowdown computes the unit's moves anew, and must not find it.
    const EFFECT kind = buff->m_effect();
    if (auto entry = std::ranges::find(m_effectList, kind); entry != m_effectList.end()) m_effectList.erase(entry);
    dic_buffEffect.erase(_se.id);
    buff->StateDestroy();
    if (kind == EFFECT::PALSY && m_roleMono) m_roleMono->Ani_Idle();
    RefreshBuffShowUI();
}

void RoleNews::RemoveEffect(EFFECT _effect) {
    HOOK(this, _effect);
    for (auto& [id, buff] : dic_buffEffect)
        if (buff->m_effect() == _effect) return RemoveEffect(*buff->m_skillBuff);
}

void RoleNews::SkillEffFight(bool _isRaider) {
    HOOK(this, _isRaider);
    std::vector<BaseBuff*> spent;
    for (auto& [id, buff] : dic_buffEffect) {
        const int change = _isRaider ? buff->m_skillBuff->parameterE : buff->m_skillBuff->parameterF;
        if (change == 0) continue;
        buff->Setm_overlying(buff->m_overlying() + change);
        if (buff->m_overlying() < 1) spent.push_back(buff);
    }
    for (BaseBuff* buff : spent) RemoveEffect(*buff->m_skillBuff);
}

void RoleNews::SkillEffRoundEnd() {
    HOOK(this);
    const auto isOver = [](BaseBuff& buff) { return buff.m_duration() > 0 && buff.RemainingTime() < 1; };
    for (BaseBuff* buff : BuffsWhere(dic_buffEffect, isOver)) RemoveEffect(*buff->m_skillBuff);
    RefreshBuffShowUI();
    for (auto& [trigger, effects] : dic_trigger)
        for (auto& [id, effect] : effects)
            if (effect->IsInvalidTrigger()) m_InvalidTriggerList.push_back(id);
    for (int id : std::exchange(m_InvalidTriggerList, {})) TriggerSkillRemove(id);
}

std::vector<BaseBuff*> RoleNews::GetExecuteBuff() const {
    HOOK_RETURN(this);
    auto ticking = BuffsWhere(dic_buffEffect, [](BaseBuff& buff) {
        return buff.m_effect() == EFFECT::DOT || buff.m_effect() == EFFECT::HOT;
    });
    engine::SortBy(ticking, [](BaseBuff* buff) { return buff->m_skillBuff->priority; });
    return ticking;
}

std::vector<BaseBuff*> RoleNews::GetShowBuff() const {
    HOOK_RETURN(this);
    return BuffsWhere(dic_buffEffect, [](BaseBuff& buff) { return !buff.m_skillBuff->buffIcon.empty(); });
}

void RoleNews::RefreshBuffShowUI() {
    HOOK(this);
    if (auto hud = Hud()) hud->RefreshBuffUI(this);
}

void RoleNews::DestroyBuffEffInfo() {
    HOOK(this);
    for (auto& [id, buff] : dic_buffEffect) buff->DestoryEffInfo();
}

void RoleNews::ReadBuffToDic(OrderedMap<std::string, std::string>& _dic) const {
    HOOK(this, _dic);
    for (auto& [id, buff] : dic_buffEffect) _dic[std::to_string(id)] = std::to_string(buff->m_overlying());
}
