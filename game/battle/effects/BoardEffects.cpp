#include "game/battle/effects/BoardEffects.h"

#include "engine/base/Strings.h"
#include "engine/picture/Camera.h"
#include "game/battle/Battle.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/effects/Factors.h"
#include "game/battle/effects/SkillTexts.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/BattleCenter.h"
#include "game/battle/view/EffInfo.h"
#include "game/battle/view/EffManager.h"
#include "game/config/TextList.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/facade/Tol.h"

#include <cmath>

CLASS(SkillEff_9000, Base<BaseSkillEff>, KEEPS(SkillEff_9000, extraMaxHpPer, extraAtkPer, extraPdefPer, extraMdefPer),
      Member<&SkillEff_9000::m_actorID>, Member<&SkillEff_9000::m_duration>, Member<&SkillEff_9000::m_callGroup>,
      Call<&SkillEff_9000::BattleAttrPro>);
CLASS(SkillEff_9001, Base<BaseSkillEff>, Member<&SkillEff_9001::m_ID>, Member<&SkillEff_9001::m_duration>);
CLASS(SkillEff_9002, Base<BaseSkillEff>, Member<&SkillEff_9002::m_ID>, Member<&SkillEff_9002::m_duration>);
CLASS(SkillEff_9004, Base<BaseSkillEff>, Member<&SkillEff_9004::weatherIds>, Member<&SkillEff_9004::m_duration>);

SkillEff_9000::SkillEff_9000(int _skillEffID, engine::Object* _raider) : BaseSkillEff(_skillEffID, _raider) {
    ReadGuarded("SkillEff_9000", [this] {
        ReadIdAndDuration(m_actorID, m_duration);
        const std::string& text = m_skillEff()->parameterB;
        for (int place = 1; float* share : {&extraMaxHpPer, &extraAtkPer, &extraPdefPer, &extraMdefPer})
            *share = Extension::FloatParse(Strict::Part(text, place++));
        const int otherSide = m_raiderGroup == RoleNews::PlayerSide ? RoleNews::EnemySide : RoleNews::PlayerSide;
        m_callGroup = Extension::IntParse(Strict::Part(text, 0)) == 1 ? otherSide : m_raiderGroup;
    });
}

float SkillEff_9000::BattleAttrPro(int _attrType) const {
    HOOK_RETURN(this, _attrType);
    return m_raiderRole ? Tol::inst().battleManager->GetAttrPro(_attrType, m_raiderRole->group()) : 1;
}

void SkillEff_9000::ExecuteSpecial(SkillTarget _target) {
    HOOK(this, _target);
    BaseSkillEff::ExecuteSpecial(_target);
    if (!_target.IsCell()) return;
    BattleManager& director = *Tol::inst().battleManager;
    const int level = m_raiderRole ? m_raiderRole->lv() : director.m_mission()->monsterLevel;
    RoleNews* unit = RoleNews::Create(m_actorID, m_callGroup, nullptr, level);
    if (!unit) return;
    unit->Setduration(m_duration);
    unit->SetstartRound(BattleCache::Inst().m_halfRound);

    // The user's values include its side's factor, and the new unit's side will add its own.
    const auto bonus = [this](PROPERTY property, float share, int attrType) {
        const float factor = BattleAttrPro(attrType);
        return factor == 0 ? 0 : Factors::Whole(std::floor(Property(m_raiderRole, property) * share / factor));
    };
    unit->SetextraMaxHp(bonus(PROPERTY::HPSHOW, extraMaxHpPer, 0));
    unit->SetextraAtk(bonus(PROPERTY::ATKSHOW, extraAtkPer, 1));
    unit->SetextraPdef(bonus(PROPERTY::DEFSHOW, extraPdefPer, 2));
    unit->SetextraMdef(bonus(PROPERTY::MAGICDEFSHOW, extraMdefPer, 3));
    unit->HPChange(unit->HpMax(), false);

    Vector2 place = _target.place;
    if (!unit->IsGroundFor(place) && !unit->FindRoom(place)) {
        unit->Withdraw();
        return engine::LogError("{0}: there is no room for the actor {1}", m_skillEffID, m_actorID);
    }
    unit->PlaceTo(place);
    unit->m_enterAni = EnterAni();
    unit->ChangeReset();
    unit->SetModel(m_actorID, m_raiderRole);
    director.AddNewRole(unit);
}

SkillEff_9001::SkillEff_9001(int _skillEffID, engine::Object* _raider) : BaseSkillEff(_skillEffID, _raider) {
    ReadGuarded("SkillEff_9001", [this] { ReadIdAndDuration(m_ID, m_duration); });
}

void SkillEff_9001::ExecuteSpecial(SkillTarget _target) {
    HOOK(this, _target);
    BaseSkillEff::ExecuteSpecial(_target);
    const BattleCache& cache = BattleCache::Inst();
    if (TerrainNews* cell = _target.IsCell() ? cache.GetTerrainNews(_target.place) : nullptr)
        cell->UpdateTerrain(
            {.Int_1 = m_ID, .Int_2 = m_raiderGroup, .Float_1 = m_duration, .Float_2 = cache.m_halfRound});
}

SkillEff_9002::SkillEff_9002(int _skillEffID, engine::Object* _raider) : BaseSkillEff(_skillEffID, _raider) {
    ReadGuarded("SkillEff_9002", [this] { ReadIdAndDuration(m_ID, m_duration); });
}

void SkillEff_9002::ExecuteSpecial(SkillTarget _target) {
    HOOK(this, _target);
    BaseSkillEff::ExecuteSpecial(_target);
    if (_target.IsCell()) Tol::inst().battleManager->CreatProp(m_ID, _target.place, m_duration);
}

SkillEff_9004::SkillEff_9004(int _skillEffID, engine::Object* _raider) : BaseSkillEff(_skillEffID, _raider) {
    ReadGuarded("SkillEff_9004", [this] {
        const std::string& text = m_skillEff()->parameterA;
        weatherIds = engine::Split(Strict::Part(text, 0), "*", true);
        m_duration = Extension::FloatParse(Strict::Part(text, 1));
    });
}

void SkillEff_9004::ExecuteSpecial(SkillTarget _target) {
    HOOK(this, _target);
    BaseSkillEff::ExecuteSpecial(_target);
    BattleManager* director = &*Tol::inst().battleManager;
    director->StopWeather();
    const auto camera = Tol::inst().battleCenter->mainCamera;
    if (!camera) return;
    const Action<EffInfo*> keep{director, [director](EffInfo* shown) { director->WeatherEnd(shown); }};
    // When the first of these ends, the mission's own weather comes back, unless the whole scene is ending.
    Action<> restore{director, [director] {
                         if (Tol::inst().battleCenter) director->WeatherManage();
                     }};
    for (const std::string& id : weatherIds) {
        auto* weather = battle.New<EffInfo>(Extension::IntParse(id), &camera->Owner(), Value(), Value(), keep,
                                            std::exchange(restore, {}));
        weather->durationRound = m_duration;
        Tol::inst().effManager->PlayEff(weather);
    }
}
