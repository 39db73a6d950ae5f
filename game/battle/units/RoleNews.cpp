// How a unit is made from its rows, and its values.
#include "game/battle/units/RoleNews.h"

#include "engine/base/Strings.h"
#include "game/battle/Battle.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/effects/BaseBuff.h"
#include "game/battle/effects/BaseSkillEff.h"
#include "game/battle/effects/EFFECT.h"
#include "game/battle/hud/BattleMainMono.h"
#include "game/battle/units/PartNews.h"
#include "game/battle/view/RoleMono.h"
#include "game/config/TextList.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/data/DataCenter.h"
#include "game/data/HeroInfo.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/net/wire/BattleRecords.h"
#include "game/net/wire/SocialRecords.h"

CLASS(RoleNews, engine::Kept<RoleNews::Private>,
      KEEPS(RoleNews, m_HeroInfo, m_lastTarget, m_lastTargetPlace, criticalLevel, dodgeLevel, m_usedSkillEff, actor,
            actorShow, fashion, weapon, normalSkill, uniqueSkill, m_passiveSkill, m_skillRelease, m_actorReleaseList,
            m_partIDs, m_partDic, m_tollgateID, m_lastPlace, RoundMoveRange, m_Movables, m_MovablesAndSelf,
            m_normalBeforeDir, currentSkill, m_currentSkillId, m_lastTargetBodys, m_lastSkillNameId, CDUpNum,
            dic_trigger, dic_buffEffect, dic_skillEffDic, m_effectList, m_InvalidTriggerList, acceptEffectDic,
            m_startRound_4000, m_duration_4000, m_roleMono, m_initModelName, m_enterAni, dic_aniDuration,
            isReadyForUseSkill, m_ShowALLMoveRange, m_ShowCanAttackMoveRange, m_attackVectors, list_foreshow,
            AI_Initiative_Factor_index, AI_Safe_Factor_index, AI_uniqueSkill_index, ai_shapeshift_back, ai_move_back),
      Member<&RoleNews::m_place>, Member<&RoleNews::modelName>, Member<&RoleNews::ID_4000>, Call<&RoleNews::newsID>,
      Call<&RoleNews::FirstActorID>, Call<&RoleNews::group>, Call<&RoleNews::lv>, Call<&RoleNews::Hp>,
      Call<&RoleNews::HpMax>, Call<&RoleNews::isLive>, Call<&RoleNews::Property>, Call<&RoleNews::cdTime>,
      Call<&RoleNews::SetcdTime>, Call<&RoleNews::HPChange>, Call<&RoleNews::ShieldChange>, Call<&RoleNews::PlaceTo>,
      Call<&RoleNews::TurnAround>);

namespace {
enum { Intrusion = 2 };                                 // a wave's terrianType
enum { Health, Attack, Defence, MagicDefence, Shield }; // the mission's factors
enum { HoldUniqueSkill = 2 };                           // the third plan
constexpr float NoCap = 10;                             // the limit of one blow, as a share of the health

template <class T> const Ptr<T>& NeededRow(int id, int actorId) {
    auto& row = Tol::inst().GetExcelData<T>(id);
    if (!row) throw std::runtime_error(Format("the actor {0} lacks the row {1}", actorId, id));
    return row;
}

// The row of a weapon's skill at this level, or else at the first. `complaint` says that the level has none.
Ptr<SkillData> WeaponSkill(const WeaponData& weapon, int firstId, int level, const char* complaint,
                           const char* failure) {
    auto& rows = Tol::inst().dataManager;
    if (auto& row = rows.TryGet<SkillData>(firstId + level)) return row;
    engine::LogError(complaint, weapon.id, firstId, level);
    if (auto& row = rows.TryGet<SkillData>(firstId + 1)) return row;
    throw std::runtime_error(Format(failure, weapon.id, firstId, level));
}

int PlanDetail(int index) {
    const auto details = DataCenter::Instance()->AIPlanDetailDic();
    return details.contains(index) ? details.at(index) : 0;
}
} // namespace

RoleNews::RoleNews() = default;
RoleNews::~RoleNews() = default;

RoleNews* RoleNews::Create(int _actorID, int _group, Ptr<HeroInfo> _HeroInfo, int _lv) {
    HOOK_RETURN(_actorID, _group, _HeroInfo, _lv);
    auto* unit = battle.New<RoleNews>();
    try {
        unit->Init(_actorID, _group, std::move(_HeroInfo), _lv);
    } catch (...) {
        engine::LogException(Format("making a unit of the actor {0}", _actorID));
        unit->Withdraw();
        return nullptr;
    }
    return unit;
}

void RoleNews::Withdraw() {
    HOOK(this);
    std::erase(Tol::inst().battleManager->m_protoCampaign().FightUnitList, m_fightUnit);
}

void RoleNews::Init(int _actorID, int _group, Ptr<HeroInfo> _HeroInfo, int _lv) {
    BattleManager& director = *Tol::inst().battleManager;
    m_fightUnit = engine::New<Tolvan::W5::Common::FightUnit>();
    director.SetFightUnit(m_fightUnit);
    m_HeroInfo = std::move(_HeroInfo);
    m_fightUnit->Group = _group;
    SetcurrentToRight(_group == PlayerSide);
    m_fightUnit->Id = director.NextNewsID();
    if (_lv >= 1)
        m_fightUnit->Lv = _lv;
    else if (m_HeroInfo)
        m_fightUnit->Lv = m_HeroInfo->Level;
    else if (director.m_tollgate && director.m_tollgate->terrianType == Intrusion)
        m_fightUnit->Lv = director.m_chaosLevel;
    else
        m_fightUnit->Lv = director.m_mission()->monsterLevel;

    NormalRoleInit(m_HeroInfo ? m_HeroInfo->Id : _actorID);
    m_fightUnit->ActorId1 = actor->id;
    m_fightUnit->Weapon1 = weapon->id;
    m_fightUnit->RandomPlus = director.RandomRange(0, Tol::inst().m_randomCount);
    RefreshAIPlan();
}

void RoleNews::RequireRows(int _actorID) const {
    auto& row = NeededRow<ActorData>(_actorID, _actorID);
    NeededRow<ActorshowData>(row->actorShowId, _actorID);
    NeededRow<WeaponData>(WeaponIn(*row), _actorID);
}

int RoleNews::WeaponIn(const ActorData& body) const {
    if (m_HeroInfo && m_HeroInfo->WeaponInfomation && m_HeroInfo->Id == body.id) return m_HeroInfo->Weapon;
    return engine::ToInt(engine::Split(body.weaponId + "*", "*")[0]);
}

void RoleNews::NormalRoleInit(int _actorID) {
    HOOK(this, _actorID);
    auto& tol = Tol::inst();
    tol.Log(Format("{0}---- Being initialized...", _actorID));
    RequireRows(_actorID);
    m_tollgateID = tol.battleManager->m_tollgateId;
    actor = tol.GetExcelData<ActorData>(_actorID);
    actorShow = tol.GetExcelData<ActorshowData>(actor->actorShowId);
    RefreshFashion();

    const auto usual = engine::Split(actor->weaponId, "*"); // weapon, level, skill level
    const WeaponInfo* worn = m_HeroInfo ? m_HeroInfo->WeaponInfomation.get() : nullptr;
    weapon = NeededRow<WeaponData>(WeaponIn(*actor), _actorID);
    if (m_HeroInfo && m_HeroInfo->StigmataInfo.ChainId > 0)
        if (auto& chain = tol.GetExcelData<StigmatacombiData>(m_HeroInfo->StigmataInfo.ChainId))
            m_stigmaSkillId = chain->skillId;
    if (normalSkillLv == 0 && worn && worn->SkillLevel > 0) normalSkillLv = worn->SkillLevel;
    if (normalSkillLv == 0) normalSkillLv = std::max(1, usual.size() > 2 ? engine::ToInt(usual[2]) : 0);

    if (m_fightUnit->Weapon1 == 0) {
        m_normalRole.Init(*actor, lv(), m_HeroInfo.get());
        ShieldChange(int(std::floor(Property(PROPERTY::SHIELD) * tol.battleManager->GetAttrPro(Shield, group()))), 0);
        ResetInitCD();
        HPChange(HpMax(), false);
    }
    CheckRange();
    if (!std::exchange(isBattleBuff, true)) tol.battleManager->BattleBuffCheck(this);
}

void RoleNews::CheckRange() {
    HOOK(this);
    auto& tol = Tol::inst();
    auto installSkill = [&](int id) {
        auto& skill = tol.GetExcelData<SkillData>(id);
        if (skill) TriggerSetting(skill->skillEff);
        return skill;
    };
    m_partIDs.clear();
    m_actorReleaseList.clear();
    m_skillRelease.clear();
    moveRange = TolvanExtensions::StrToHashSetRangeV2(actor->moveRange, true);
    LoadWeaponSkills();
    for (int id : Strict::Numbers(actor->skillRelease))
        if (auto& chain = tol.GetExcelData<SkillreleaseData>(id)) m_actorReleaseList.push_back(chain);
    for (int id : Strict::Numbers(actor->plug)) {
        if (!m_partDic.contains(id)) m_partDic.emplace(id, battle.New<PartNews>(this, id, HpMax()));
        m_partIDs.push_back(id);
    }
    if (m_HeroInfo && m_HeroInfo->exploreFloor)
        for (int id : m_HeroInfo->exploreFloor->PassiveSkillIDList) installSkill(id);
    CheckUniqueSkill();
    if (auto hud = Hud(); hud && hud->currentSelf() == this) hud->RefreshSkillCD();

    if (actor->skillId2.empty()) m_passiveSkill = nullptr;
    for (int id : Strict::Numbers(actor->skillId2))
        if (auto skill = installSkill(id); !m_passiveSkill) m_passiveSkill = skill;
    if (std::exchange(m_isTriggerInit, true)) return;
    if (m_HeroInfo)
        for (int id : m_HeroInfo->Suits)
            if (auto& suit = tol.GetExcelData<SuitData>(id)) TriggerSetting(suit->skillEffId);
    if (m_stigmaSkillId > 0) installSkill(m_stigmaSkillId);
}

void RoleNews::LoadWeaponSkills() {
    if (weapon->skillId > 0) {
        normalSkill = WeaponSkill(*weapon, weapon->skillId, normalSkillLv,
                                  "Error: WeaponID {0} can not find skill by skillId {1} weaponLv {2}",
                                  "Error: WeaponID {0} can not find skill by skillId {1} and weaponLv {2}");
        RecordSkillEff(normalSkill->skillEff);
    }
    if (weapon->skillId2 > 0) {
        const char* missing = "Error: WeaponID {0} can not find skill by skillId2 {1} and weaponLv {2}";
        TriggerSetting(WeaponSkill(*weapon, weapon->skillId2, normalSkillLv, missing, missing)->skillEff);
    }
}

// ---- values

float RoleNews::Property(PROPERTY _proType) const {
    HOOK_RETURN(this, _proType);
    using enum PROPERTY;
    auto shown = [this](int factor, PROPERTY base, PROPERTY share, int extra) {
        auto director = Tol::inst().battleManager; // the result screens may outlast it
        return (director ? director->GetAttrPro(factor, group()) : 1) *
               (m_normalRole.Item(base) + GetExtraProperty(base) + float(extra)) *
               (m_normalRole.Item(share) + 1 + GetExtraProperty(share));
    };
    switch (_proType) {
    case HPCURRENT: return float(Hp());
    case HPSHOW: return shown(Health, HP, HPPCT, extraMaxHp());
    case ATKSHOW: return shown(Attack, ATK, ATKPCT, extraAtk());
    case DEFSHOW: return shown(Defence, DEF, DEFPCT, extraPdef());
    case MAGICDEFSHOW: return shown(MagicDefence, MAGICDEF, MAGICDEFPCT, extraMdef());
    case HURTMIN: return std::min(m_normalRole.Item(HURTMIN), GetExtraProperty(HURTMIN));
    default: return m_normalRole.Item(_proType) + GetExtraProperty(_proType);
    }
}

float RoleNews::GetExtraProperty(PROPERTY _property) const {
    HOOK_RETURN(this, _property);
    const bool isCap = _property == PROPERTY::HURTMIN;
    float value = isCap ? NoCap : 0;
    if (m_effectList.empty()) return value;
    for (auto& [id, buff] : dic_buffEffect)
        if (buff->m_skillBuff->type == int(_property))
            value = isCap ? std::min(value, buff->m_property()) : value + buff->m_property();
    return value;
}

int RoleNews::HpMax() const {
    HOOK_RETURN(this);
    return int(std::floor(Property(PROPERTY::HPSHOW)));
}

int RoleNews::Atk() const {
    HOOK_RETURN(this);
    return int(std::floor(Property(PROPERTY::ATKSHOW)));
}

float RoleNews::HPPercent() const {
    HOOK_RETURN(this);
    const int most = HpMax();
    return most < 1 ? 0 : float(Hp()) / float(most);
}

bool RoleNews::isBoss() const {
    HOOK_RETURN(this);
    return actor->IsBoss();
}

bool RoleNews::isLive() const {
    HOOK_RETURN(this);
    if (Hp() < 1 || m_isDead) return false;
    auto& director = Tol::inst().battleManager;
    return !director || !director->IsDeadDic(newsID());
}

// ---- random numbers

float RoleNews::RandomValue() {
    HOOK_RETURN(this);
    float value = 0;
    m_fightUnit->RandomPlus = Tol::inst().RandomValue(m_fightUnit->RandomPlus, value);
    return value;
}

int RoleNews::RandomRange(int _min, int _max) {
    HOOK_RETURN(this, _min, _max);
    return _min + int(std::floor(RandomValue() * float(_max - _min)));
}

float RoleNews::RandomRange(float _min, float _max) {
    HOOK_RETURN(this, _min, _max);
    return (_max - _min) * RandomValue() + _min;
}

// ---- the computer player's plans

void RoleNews::RefreshAIPlan() {
    HOOK(this);
    std::array<int, 3> plans = DataCenter::GetDefaultAIPlan(FirstActorID());
    if (m_HeroInfo && group() != PlayerSide)
        plans = {m_HeroInfo->AIStrage1, m_HeroInfo->AIStrage2, m_HeroInfo->AIStrage3};
    else if (m_HeroInfo)
        for (int i = 0; i < 3; ++i) plans[size_t(i)] = DataCenter::Instance()->GetHeroAIStrategy(FirstActorID(), 0, i);
    AI_Initiative_Factor_index = plans[0];
    AI_Safe_Factor_index = plans[1];
    AI_uniqueSkill_index = plans[2];
}

int RoleNews::GetInitiativeFactor() const {
    HOOK_RETURN(this);
    return PlanDetail(AI_Initiative_Factor_index);
}

int RoleNews::GetSafeFactor() const {
    HOOK_RETURN(this);
    return PlanDetail(AI_Safe_Factor_index);
}

bool RoleNews::AutoUniqueSkill() const {
    HOOK_RETURN(this);
    auto& director = Tol::inst().battleManager;
    return AI_uniqueSkill_index != HoldUniqueSkill || !director || director->IsCVC();
}

int RoleNews::SkillTendency() const {
    HOOK_RETURN(this);
    return uniqueSkill ? uniqueSkill->tendency : 0;
}

int RoleNews::AttackTendency() const {
    HOOK_RETURN(this);
    return normalSkill ? normalSkill->tendency : 0;
}
