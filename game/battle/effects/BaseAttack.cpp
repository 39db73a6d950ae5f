#include "game/battle/effects/BaseAttack.h"

#include "game/battle/director/BattleCache.h"
#include "game/battle/effects/BaseSkillEff.h"
#include "game/battle/effects/EFFECT.h"
#include "game/battle/effects/Factors.h"
#include "game/battle/units/RoleNews.h"
#include "game/config/TextList.h"
#include "game/config/rows/SkillRows.h"
#include "game/facade/Tol.h"

using enum PROPERTY;

CLASS(BaseAttack,
      KEEPS(BaseAttack, m_skillAttack, m_target, m_raider, m_targetCount, m_partCount, m_partValues, m_baseSkillEff,
            m_skillPlus, m_goneValue),
      Member<&BaseAttack::m_attackID>, Member<&BaseAttack::m_isCrit>, Member<&BaseAttack::m_totalValue>,
      Member<&BaseAttack::m_totalInt>, Call<&BaseAttack::Computational>, Call<&BaseAttack::Computational_Int>,
      Call<&BaseAttack::BaseParam>, Call<&BaseAttack::HurtSkill>, Call<&BaseAttack::CritParam>);

static constexpr float LeastShareOfAttack = 0.15f; // however high the defence

BaseAttack::BaseAttack(int attackID, RoleNews* target, RoleNews* raider, int targetCount, BaseSkillEff* baseSkillEff,
                       int partCount, int skillPlus)
    : m_attackID(attackID), m_skillAttack(Tol::inst().GetExcelData<SkillattackData>(attackID)), m_target(target),
      m_raider(raider), m_targetCount(targetCount), m_partCount(std::max(1, partCount)), m_baseSkillEff(baseSkillEff),
      m_skillPlus(skillPlus) {
    m_partValues = Strict::Numbers<float>(m_skillAttack->parameterK);
}

int BaseAttack::ResultValue(const SkillShowEvent* showEvent) {
    HOOK_RETURN(this, showEvent);
    if (!showEvent || showEvent->eventType != SkillShowEvent::Hit) return 0;
    if (showEvent->Type1Start) Computational_Int();
    if (showEvent->Type1End) return m_totalInt - m_goneValue;
    const int share = Factors::Whole(showEvent->Param_float0 * float(m_totalInt));
    m_goneValue += share;
    return share;
}

int BaseAttack::Computational_Int() {
    HOOK_RETURN(this);
    Computational();
    m_goneValue = 0;
    m_totalInt = Factors::Whole(m_totalValue);
    return m_totalInt;
}

// The factors are multiplied in a fixed order, because float rounding can change the result by a point.
void BaseAttack::Computational() {
    HOOK(this);
    const auto damage = [](float total) { return -std::max(total, 1.0f); };
    const SkillattackData& row = *m_skillAttack;
    switch (EFFECT(row.type)) {
    case EFFECT::PHYSICALDAMAGE: m_totalValue = damage(AgainstDefence(BaseParam_1001(), PhysicsParam())); break;
    case EFFECT::MAGICDAMAGE: m_totalValue = damage(AgainstDefence(BaseParam_1002(), MagicParam())); break;
    case EFFECT::TRUEDAMAGE:
        m_totalValue = damage(PartParam() * (HitParam() * (BattleDynamicParam() * (BaseParam() * (HurtSkill() + 1)))) +
                              ForceParam());
        break;
    case EFFECT::FORCEHURT:
        m_totalValue = damage(BaseParam() * BattleDynamicParam() * HitParam() * PartParam() + ForceParam());
        break;
    case EFFECT::HELPONE:
        m_totalValue = std::max(ForceParam() + BattleDynamicParam() * (BaseParam() * (HelpSkill() + 1)), 1.0f);
        break;
    case EFFECT::HELPBIG: m_totalValue = std::max(BaseParam() + ForceParam(), 1.0f); break;
    case EFFECT::SHIELD: {
        const float shield = row.parameterF * float(LV(m_raider)) + row.parameterB + row.parameterE * HP(m_raider) +
                             row.parameterA * Property(m_raider, ATKSHOW) +
                             row.parameterC * Property(m_raider, DEFSHOW) +
                             row.parameterD * Property(m_target, MAGICDEFSHOW);
        m_totalValue = std::max(shield * (Property(m_raider, SKILLPLUS) + 1), 0.0f);
        break;
    }
    default: m_totalValue = 0;
    }
}

float BaseAttack::AgainstDefence(float base, float hurtFactor) {
    const float bonus = std::max(0.1f, HurtSkill() + 1 + hurtFactor);
    const float raw = base * bonus * BattleDynamicParam() * CritParam() * HitParam() * PartParam();
    return std::min(raw, HurtToplimit()) + ForceParam();
}

static float Pierced(float attack, float defence, const SkillattackData& row) {
    return std::max(attack - defence, attack * LeastShareOfAttack) * row.parameterA + row.parameterB;
}

float BaseAttack::BaseParam_1001() const {
    HOOK_RETURN(this);
    return Pierced(Property(m_raider, ATKSHOW), Property(m_target, DEFSHOW), *m_skillAttack);
}

float BaseAttack::BaseParam_1002() const {
    HOOK_RETURN(this);
    return Pierced(Property(m_raider, ATKSHOW), Property(m_target, MAGICDEFSHOW), *m_skillAttack);
}

float BaseAttack::BaseParam() const {
    HOOK_RETURN(this);
    return Property(m_raider, ATKSHOW) * m_skillAttack->parameterA + m_skillAttack->parameterB;
}

float BaseAttack::HurtSkill() const {
    HOOK_RETURN(this);
    return Factors::Limited(Factors::HurtSkill(*this, m_raider, m_target, m_skillPlus));
}

float BaseAttack::HelpSkill() const {
    HOOK_RETURN(this);
    return Factors::HelpSkill(*this, m_raider, m_target, m_skillPlus);
}

float BaseAttack::NormalParam() const {
    HOOK_RETURN(this);
    return Factors::General(*this, m_raider, m_target);
}

float BaseAttack::PhysicsParam() const {
    HOOK_RETURN(this);
    return Factors::Limited(NormalParam() + Property(m_raider, PHURTPLUS) - Property(m_target, PHURTDEF));
}

float BaseAttack::MagicParam() const {
    HOOK_RETURN(this);
    return Factors::Limited(NormalParam() + Property(m_raider, MHURTPLUS) - Property(m_target, MHURTDEF));
}

float BaseAttack::OtherParam() const {
    HOOK_RETURN(this);
    return Factors::Limited(NormalParam());
}

float BaseAttack::BattleDynamicParam() const {
    HOOK_RETURN(this);
    const SkillattackData& row = *m_skillAttack;
    float factor = 1 + row.parameterC;
    if (m_raider) factor += m_raider->HPPercent() * row.parameterD;
    if (m_target) factor += m_target->HPPercent() * row.parameterE;
    return std::clamp(factor + row.parameterF * float(BattleCache::Inst().Round()), 0.25f, 4.0f);
}

float BaseAttack::CritParam() {
    HOOK_RETURN(this);
    const float chance = Property(m_raider, CRITCHANCE);
    m_isCrit = RandomValue() <= std::min({chance, chance / (chance + 1) + 0.15f, 1.0f});
    if (!m_isCrit) return 1;
    if (m_baseSkillEff) m_baseSkillEff->CritAttack = true;
    return std::clamp(Property(m_raider, CRITCOEFFICIENT) + 1.5f - Property(m_target, CRITDEF), 0.25f, 4.0f);
}

float BaseAttack::HitParam() const {
    HOOK_RETURN(this);
    return std::min(m_skillAttack->parameterG * float(m_targetCount), m_skillAttack->parameterH) + 1;
}

float BaseAttack::PartParam() const {
    HOOK_RETURN(this);
    const auto index = size_t(std::min(m_partCount, 4) - 1);
    return index < m_partValues.size() ? m_partValues[index] : 1;
}

float BaseAttack::HurtToplimit() const {
    HOOK_RETURN(this);
    return Property(m_target, HPSHOW) * Property(m_target, HURTMIN);
}

float BaseAttack::ForceParam() const {
    HOOK_RETURN(this);
    const auto share = [this](RoleNews* unit, float ofFull, float ofPresent) {
        return unit ? ofFull * float(unit->HpMax()) + ofPresent * HP(unit) : 0;
    };
    const SkillattackData& row = *m_skillAttack;
    return share(m_raider, row.parameterL, row.parameterM) + share(m_target, row.parameterN, row.parameterO);
}

float BaseAttack::RandomValue() {
    HOOK_RETURN(this);
    return Factors::Draw(m_raider);
}

int BaseAttack::LV(RoleNews* role) const {
    HOOK_RETURN(this, role);
    return role ? role->lv() : 0;
}

float BaseAttack::HP(RoleNews* role) const {
    HOOK_RETURN(this, role);
    return role ? float(role->Hp()) : 0;
}

float BaseAttack::Property(RoleNews* role, PROPERTY property) const {
    HOOK_RETURN(this, role, property);
    return Factors::Of(role, property);
}
