#include "game/battle/effects/DisplacementEffects.h"

#include "game/battle/director/BattleManager.h"
#include "game/battle/effects/EFFECT.h"
#include "game/battle/effects/SkillTexts.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/RoleMono.h"
#include "game/config/TextList.h"
#include "game/config/rows/SkillRows.h"
#include "game/facade/Tol.h"

CLASS(SkillEff_1015, Base<BaseSkillEff>);
CLASS(SkillEff_1016, Base<BaseSkillEff>, KEEPS(SkillEff_1016, konckV2Dic), Member<&SkillEff_1016::m_distance>,
      Member<&SkillEff_1016::m_skillAttackID>);
CLASS(SkillEff_1018, Base<SkillEff_1016>);
CLASS(SkillEff_4005, Base<BaseSkillEff>, Member<&SkillEff_4005::m_place>);
CLASS(SkillEff_4010, Base<BaseSkillEff>);

static void Displace(RoleNews& unit, Vector2 cell, bool glides, float seconds = 0) {
    unit.MoveTo(cell, false, glides, seconds);
    unit.CheckRoundMoveRange();
}

// An effect whose source isn't a unit faces right.
static bool FacesRight(const RoleNews* raider) { return !raider || raider->currentToRight(); }

void SkillEff_1015::ExecuteSpecial(SkillTarget _target) {
    HOOK(this, _target);
    BaseSkillEff::ExecuteSpecial(_target);
    if (!m_raiderRole || !_target.IsCell() || !m_raiderRole->IsCanEnter(_target.place)) return;
    const Vector2 way = m_raiderRole->m_realPlace() - _target.place;
    const float seconds = Extension::FloatParse(m_skillEff()->parameterA) * (std::abs(way.x) + std::abs(way.y));
    Displace(*m_raiderRole, _target.place, seconds > 0, seconds);
}

SkillEff_1016::SkillEff_1016(int _SkillEffID, engine::Object* _raider)
    : BaseSkillEff(_SkillEffID, _raider), m_distance(Extension::IntParse(m_skillEff()->parameterB)),
      m_skillAttackID(Extension::IntParse(m_skillEff()->parameterA)) {}

Vector2 SkillEff_1016::Walk(RoleNews* unit) const {
    const Vector2 step{FacesRight(m_raiderRole) == (m_distance >= 1) ? 1.0f : -1.0f, 0};
    Vector2 at = unit->m_place;
    for (int64_t left = std::abs(int64_t(m_distance)); left > 0 && unit->IsCanEnter(at + step); --left) at += step;
    return at;
}

void SkillEff_1016::Execute(SkillTarget _target) {
    HOOK(this, _target);
    BaseSkillEff::Execute(_target);
    RoleNews* unit = _target.role;
    if (!unit) return;
    const Vector2 end = Walk(unit);
    konckV2Dic[unit] = end;
    const bool collides = std::abs(end.x - unit->m_place.x) < std::abs(float(m_distance));
    if (collides && m_skillAttackID >= 1) AddAttack(m_skillAttackID, unit);
}

void SkillEff_1016::ExecuteSpecial(SkillTarget _target) {
    HOOK(this, _target);
    BaseSkillEff::ExecuteSpecial(_target);
    RoleNews* unit = _target.role;
    const auto end = konckV2Dic.find(unit);
    if (end == konckV2Dic.end() || end->second == unit->m_place) return;
    Displace(*unit, end->second, true);
    if (unit->m_roleMono) unit->m_roleMono->Ani_hurt();
}

void SkillEff_1016::ExecuteEnd() {
    HOOK(this);
    BaseSkillEff::ExecuteEnd();
    konckV2Dic.clear();
}

void SkillEff_1018::Execute(SkillTarget _target) {
    HOOK(this, _target);
    SkillEff_1016::Execute(_target);
}

void SkillEff_1018::ExecuteSpecial(SkillTarget _target) {
    HOOK(this, _target);
    SkillEff_1016::ExecuteSpecial(_target);
}

void SkillEff_1018::SelfExecuteSpecial(SkillTarget _target) {
    HOOK(this, _target);
    BaseSkillEff::SelfExecuteSpecial(_target);
    if (!m_raiderRole) return;
    if (const Vector2 end = Walk(m_raiderRole); end != m_raiderRole->m_place) Displace(*m_raiderRole, end, true);
}

void SkillEff_1018::ExecuteEnd() {
    HOOK(this);
    SkillEff_1016::ExecuteEnd();
}

SkillEff_4005::SkillEff_4005(int _SkillEffID, engine::Object* _raider) : BaseSkillEff(_SkillEffID, _raider) {
    ReadGuarded("SkillEff_4005", [this] {
        if (m_skillEff()->parameterA.empty()) return;
        const std::string& text = m_skillEff()->parameterA;
        m_place = {Extension::FloatParse(Strict::Part(text, 0)), Extension::FloatParse(Strict::Part(text, 1))};
    });
}

void SkillEff_4005::ExecuteSpecial(SkillTarget _target) {
    HOOK(this, _target);
    BaseSkillEff::ExecuteSpecial(_target);
    const Vector2 from = m_raiderRole ? m_raiderRole->m_place : m_raiderPlace;
    const Vector2 cell = from + Vector2(FacesRight(m_raiderRole) ? m_place.x : -m_place.x, m_place.y);
    if (_target.role && _target.role->IsCanEnter(cell)) Displace(*_target.role, cell, false);
}

void SkillEff_4010::ExecuteSpecial(SkillTarget _target) {
    HOOK(this, _target);
    BaseSkillEff::ExecuteSpecial(_target);
    if (!_target.role || _target.role->IsHaveEffect(EFFECT::DIGNITY)) return;
    Tol::inst().battleManager->HitFly(_target.role, FacesRight(m_raiderRole) ? &toRightRange : &toLeftRange);
}
