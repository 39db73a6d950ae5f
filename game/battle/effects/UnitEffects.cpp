#include "game/battle/effects/UnitEffects.h"

#include "engine/base/Strings.h"
#include "game/battle/board/NodeManager.h"
#include "game/battle/effects/EFFECT.h"
#include "game/battle/effects/Outcome.h"
#include "game/battle/effects/SkillTexts.h"
#include "game/battle/hud/VALUETYPE.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/RoleMono.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/facade/Tol.h"

CLASS(SkillEff_4000, Base<BaseSkillEff>, Member<&SkillEff_4000::m_ID>, Member<&SkillEff_4000::m_duration>);
CLASS(SkillEff_4002, Base<BaseSkillEff>, Member<&SkillEff_4002::IDs>);
CLASS(SkillEff_4003, Base<BaseSkillEff>, Member<&SkillEff_4003::ID>);
CLASS(SkillEff_4004, Base<BaseSkillEff>, KEEPS(SkillEff_4004, m_skillBuffIDs), Member<&SkillEff_4004::m_skillAttackID>);
CLASS(SkillEff_4008, Base<BaseSkillEff>, Member<&SkillEff_4008::CD>);
CLASS(SkillEff_4009, Base<BaseSkillEff>);

SkillEff_4000::SkillEff_4000(int _skillEffID, engine::Object* _raider) : BaseSkillEff(_skillEffID, _raider) {
    ReadGuarded("SkillEff_4000", [this] { ReadIdAndDuration(m_ID, m_duration); });
}

void SkillEff_4000::ExecuteSpecial(SkillTarget _target) {
    HOOK(this, _target);
    BaseSkillEff::ExecuteSpecial(_target);
    RoleNews* unit = _target.role;
    if (!unit) return;
    if (m_ID < 1) return unit->ChangeBody(0, 0, EnterAni());
    if (!Tol::inst().GetExcelData<ActorData>(m_ID)) return;

    Vector2 place = unit->m_realPlace();
    unit->ChangeBody(m_ID, m_duration, EnterAni());
    if (!GetValidPlace(unit, place, place)) {
        unit->ChangeBodyEnd();
        return engine::LogError("{0} >>>> zhao bu dao he shi de wei zhi", m_skillEffID);
    }
    unit->MoveTo(place);
    unit->ChangeReset();
    unit->SetModel(m_ID, m_raiderRole);
}

bool SkillEff_4000::GetValidPlace(RoleNews* _role, Vector2 _place, Vector2& _validPlace) const {
    HOOK_RETURN(this, _role, _place, engine::hook::Out(_validPlace));
    _validPlace = _place;
    return _role->FindRoom(_validPlace);
}

SkillEff_4002::SkillEff_4002(int _skillEffID, engine::Object* _raider)
    : BaseSkillEff(_skillEffID, _raider), IDs(engine::Split(m_skillEff()->parameterA, "|")) {}

void SkillEff_4002::ExecuteSpecial(SkillTarget _target) {
    HOOK(this, _target);
    BaseSkillEff::ExecuteSpecial(_target);
    if (_target.role)
        for (const std::string& id : IDs) _target.role->TriggerSetting(id);
}

SkillEff_4003::SkillEff_4003(int _skillEffID, engine::Object* _raider)
    : BaseSkillEff(_skillEffID, _raider), ID(Extension::IntParse(m_skillEff()->parameterA)) {}

void SkillEff_4003::ExecuteSpecial(SkillTarget _target) {
    HOOK(this, _target);
    BaseSkillEff::ExecuteSpecial(_target);
    RoleNews* unit = _target.role;
    if (!unit) return;
    unit->uniqueSkill = ID >= 1 ? Tol::inst().GetExcelData<SkillData>(ID) : nullptr;
    if (unit->m_roleMono) unit->m_roleMono->RefreshCD();
}

SkillEff_4004::SkillEff_4004(int _skillEffID, engine::Object* _raider)
    : BaseSkillEff(_skillEffID, _raider), m_skillAttackID(Extension::IntParse(m_skillEff()->parameterA)),
      m_skillBuffIDs(BaseData::SplitToInt32Dict(m_skillEff()->parameterB, '|', '*')) {
    if (m_skillAttackID > 0) m_skillAttak = Tol::inst().GetExcelData<SkillattackData>(m_skillAttackID);
}

void SkillEff_4004::Execute(SkillTarget _target) {
    HOOK(this, _target);
    BaseSkillEff::Execute(_target);
    if (_target.role && m_skillAttak) AddAttack(m_skillAttackID, _target.role);
}

void SkillEff_4004::ExecuteSpecial(SkillTarget _target) {
    HOOK(this, _target);
    BaseSkillEff::ExecuteSpecial(_target);
    if (!_target.role) return;
    RoleNews& unit = *_target.role;
    for (const auto& [id, stacks] : m_skillBuffIDs) {
        const auto& buff = Tol::inst().GetExcelData<SkillbuffData>(id);
        if (!buff) continue;
        VALUETYPE shown = VALUETYPE::BUFF;
        if (IsResistedBy(unit))
            shown = m_skillEff()->failureTips != 0 ? VALUETYPE::SKILLINVALID : VALUETYPE::NOPLAY;
        else if (IsDodgedBy(unit) || unit.IsHaveEffect(EFFECT::IMMUNE))
            shown = VALUETYPE::DODGE;
        else
            unit.AcceptBuff(id, stacks, this);
        if (stacks > 0 && shown != VALUETYPE::NOPLAY && buff->describe1Id >= 1)
            ShowOver(unit, shown, buff->type, 0, buff.get());
    }
}

SkillEff_4008::SkillEff_4008(int _skillEffID, engine::Object* _raider)
    : BaseSkillEff(_skillEffID, _raider), CD(Extension::IntParse(m_skillEff()->parameterA)) {}

void SkillEff_4008::ExecuteSpecial(SkillTarget _target) {
    HOOK(this, _target);
    BaseSkillEff::ExecuteSpecial(_target);
    if (_target.role) _target.role->SetcdTime(_target.role->cdTime() + CD);
}

void SkillEff_4009::ExecuteSpecial(SkillTarget _target) {
    HOOK(this, _target);
    BaseSkillEff::ExecuteSpecial(_target);
    RoleNews* unit = _target.role;
    if (!unit) return;
    const bool spared = unit->IsHaveEffect(EFFECT::GOD);
    if (!spared) {
        unit->HPChange(-unit->Hp(), true);
        KillAbout(unit);
    }
    ShowOver(*unit, spared ? VALUETYPE::GOD : VALUETYPE::BEHEADED, m_skillEff()->type);
}
