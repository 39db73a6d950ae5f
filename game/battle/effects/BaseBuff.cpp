#include "game/battle/effects/BaseBuff.h"

#include "game/battle/director/BattleCache.h"
#include "game/battle/effects/EFFECT.h"
#include "game/battle/effects/Factors.h"
#include "game/battle/effects/Outcome.h"
#include "game/battle/effects/SkillTexts.h"
#include "game/battle/hud/VALUETYPE.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/EffInfo.h"
#include "game/battle/view/RoleMono.h"
#include "game/config/rows/SkillRows.h"
#include "game/facade/Tol.h"

#include <cmath>

CLASS(BaseBuff,
      KEEPS(BaseBuff, m_skillBuff, Source, m_raiderExcelId, m_raider, m_raiderRole, m_skillPlus, m_target, m_effInfo),
      Member<&BaseBuff::ID>, Member<&BaseBuff::BuffValue>, Member<&BaseBuff::m_startRound>, Call<&BaseBuff::ReAccept>,
      Call<&BaseBuff::m_overlying>, Call<&BaseBuff::Setm_overlying>, Call<&BaseBuff::RemainingTime>,
      Call<&BaseBuff::m_property>, Call<&BaseBuff::Computational>, Call<&BaseBuff::Execute>);

static constexpr float HiddenAlpha = 0.5f;

BaseBuff::BaseBuff(int id, RoleNews* target, int skillPlus)
    : ID(id), m_skillBuff(Tol::inst().GetExcelData<SkillbuffData>(id)), m_skillPlus(skillPlus), m_target(target),
      valuePerStack_(Extension::FloatParse(m_skillBuff->parameterA)) {}

bool BaseBuff::ReAccept(int num) {
    HOOK_RETURN(this, num);
    Setm_overlying(m_overlying() + num);
    if (m_overlying() < 1) return false;
    m_startRound = BattleCache::Inst().m_halfRound;
    ShowLongEff();
    BuffStateShow();
    return true;
}

int BaseBuff::m_overlying() const {
    HOOK_RETURN(this);
    return overlying_;
}

void BaseBuff::Setm_overlying(int value) {
    HOOK(this, value);
    overlying_ = std::max(0, std::min(value, m_skillBuff->parameterH));
    if (m_target) m_target->RefreshBuffShowUI();
}

float BaseBuff::m_duration() const {
    HOOK_RETURN(this);
    return m_skillBuff->parameterD;
}

int BaseBuff::RemainingTime() const {
    HOOK_RETURN(this);
    return m_duration() <= 0 ? 0 : int(std::ceil(m_startRound + m_duration() - BattleCache::Inst().m_halfRound));
}

EFFECT BaseBuff::m_effect() const {
    HOOK_RETURN(this);
    return EFFECT(m_skillBuff->type);
}

float BaseBuff::CountedStacks() const { return m_skillBuff->stackedSystem != 0 ? 1 : float(m_overlying()); }

float BaseBuff::m_property() const {
    HOOK_RETURN(this);
    return valuePerStack_ * CountedStacks();
}

void BaseBuff::Compute() {
    HOOK(this);
    Computational();
}

int BaseBuff::Computational_Int() {
    HOOK_RETURN(this);
    Computational();
    return Factors::Whole(std::floor(BuffValue));
}

void BaseBuff::Computational() {
    HOOK(this);
    if (m_effect() == EFFECT::DOT) BuffValue = -(BaseParam() * (HurtSkill() + 1 + OtherParam()) * CountedStacks());
    if (m_effect() == EFFECT::HOT) BuffValue = BaseParam() * (HelpSkill() + 1 + OtherParam()) * CountedStacks();
}

void BaseBuff::Execute() {
    HOOK(this);
    const bool heals = m_effect() == EFFECT::HOT;
    if (!m_target || (!heals && m_effect() != EFFECT::DOT)) return;
    RoleNews& holder = *m_target;
    if (m_skillBuff->hitEffects > 0) PlayEffOn(holder, m_skillBuff->hitEffects, &holder, m_raiderRole);
    if (m_skillBuff->sound > 0) BaseMono::SoundPlay(m_skillBuff->sound);

    int value = Computational_Int();
    VALUETYPE shown = heals ? VALUETYPE::HELP : VALUETYPE::NORMAL;
    if (holder.IsHaveEffect(heals ? EFFECT::BLEED : EFFECT::GOD)) {
        value = 0;
        shown = heals ? VALUETYPE::NOHELP : VALUETYPE::GOD;
    } else if (!heals && holder.ShieldValue() >= 1) {
        value -= TakeFromShield(holder, value);
        shown = VALUETYPE::ABSORPTION;
    }
    if (value != 0) holder.HPChange(value, true);
    CreditKill(holder, m_raiderRole, Source, m_raider, m_raiderExcelId);
    ShowOver(holder, shown, m_skillBuff->type, value);
}

void BaseBuff::ShowLongEff() {
    HOOK(this);
    if (m_target && m_skillBuff->longEffId > 0 && !m_effInfo)
        m_effInfo = PlayEffOn(*m_target, m_skillBuff->longEffId, m_target, m_raiderRole);
}

void BaseBuff::BuffStateShow() {
    HOOK(this);
    if (!m_target) return;
    if (m_effect() == EFFECT::SLOWDOWN) m_target->CheckRoundMoveRange();
    if (m_effect() == EFFECT::HIDE && m_target->m_roleMono) m_target->m_roleMono->BodyAlpha(HiddenAlpha);
}

void BaseBuff::StateDestroy() {
    HOOK(this);
    if (m_target && m_effect() == EFFECT::SLOWDOWN) m_target->CheckRoundMoveRange();
    if (m_target && m_effect() == EFFECT::HIDE && m_target->m_roleMono) m_target->m_roleMono->BodyAlpha(1);
    DestoryEffInfo();
    m_raiderRole = m_target = nullptr;
}

void BaseBuff::DestoryEffInfo() {
    HOOK(this);
    if (m_effInfo) std::exchange(m_effInfo, nullptr)->End();
}

float BaseBuff::BaseParam() const {
    HOOK_RETURN(this);
    return Property(m_raiderRole, PROPERTY::ATKSHOW) * valuePerStack_ + m_skillBuff->parameterB;
}

float BaseBuff::HurtSkill() const {
    HOOK_RETURN(this);
    return Factors::HurtSkill(*this, m_raiderRole, m_target, m_skillPlus);
}

float BaseBuff::HelpSkill() const {
    HOOK_RETURN(this);
    return Factors::HelpSkill(*this, m_raiderRole, m_target, m_skillPlus);
}

float BaseBuff::NormalParam() const {
    HOOK_RETURN(this);
    return Factors::General(*this, m_raiderRole, m_target);
}

float BaseBuff::OtherParam() const {
    HOOK_RETURN(this);
    return Factors::Limited(NormalParam());
}

float BaseBuff::Property(RoleNews* role, PROPERTY property) const {
    HOOK_RETURN(this, role, property);
    return Factors::Of(role, property);
}
