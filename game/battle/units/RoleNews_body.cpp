// A unit's changes of body, its start into a new wave, and its looks.
#include "game/battle/units/RoleNews.h"

#include "engine/skeleton/Figure.h"
#include "engine/skeleton/Skeleton.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/effects/BaseBuff.h"
#include "game/battle/effects/BaseSkillEff.h"
#include "game/battle/hud/BattleMainMono.h"
#include "game/battle/view/RoleMono.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/data/HeroInfo.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/TolvanExtensions.h"

namespace {
std::vector<BaseSkillEff*> Passives(const RoleNews& unit) {
    std::vector<BaseSkillEff*> all;
    for (auto& [trigger, effects] : unit.dic_trigger)
        for (auto& [id, effect] : effects) all.push_back(effect);
    return all;
}
} // namespace

void RoleNews::ChangeBody(int _actorID, float _duration, const std::string& _enterAni) {
    HOOK(this, _actorID, _duration, _enterAni);
    if (_actorID > 0) RequireRows(_actorID); // throws before anything has changed
    Leave();
    m_enterAni = _enterAni;
    for (auto& [id, buff] : OrderedMap(dic_buffEffect))
        if (buff->m_skillBuff->changeIsClear == 0) RemoveEffect(*buff->m_skillBuff);
    if (_actorID < 1) {
        ID_4000 = 0;
        NormalRoleInit(FirstActorID());
        Vector2 place = m_place;
        if (!IsGroundFor(place)) FindRoom(place);
        MoveTo(place, false, false, 0);
        ChangeReset();
        SetModel(FirstActorID(), nullptr);
    } else {
        if (ID_4000 == 0) m_recordUniqueID = uniqueSkill ? uniqueSkill->id : 0;
        ID_4000 = _actorID;
        m_startRound_4000 = BattleCache::Inst().m_halfRound;
        m_duration_4000 = _duration;
        NormalRoleInit(_actorID);
    }
    ChangeCheckTrigger();
    if (auto hud = Hud(); hud && (hud->currentSelf() == this || hud->currentEnemy() == this))
        Tol::inst().Notify(NotifyConst::CLICK_ROLE, {this});
}

void RoleNews::ChangeBodyEnd() {
    HOOK(this);
    ChangeBody(0, 0, "");
    if (m_roleMono) m_roleMono->SetSkinExt("uneffall");
}

void RoleNews::ChangeReset() {
    HOOK(this);
    ForgetTargets();
    m_lastSkillNameId = 0;
    SetactionTimes(actor->actionTimes);
    CheckRoundMoveRange();
    ResetInitCD();
}

void RoleNews::ChangeCheckTrigger() {
    HOOK(this);
    for (BaseSkillEff* passive : Passives(*this)) passive->PassiveEffActive(passive->IsValidRaider());
}

void RoleNews::RoleReset() {
    HOOK(this);
    if (m_roleMono) m_roleMono->DestroyLoopEff();
    m_partIDs.clear();
    m_partDic.clear();
    m_skillRelease.clear();
    m_actorReleaseList.clear();
    for (BaseSkillEff* passive : Passives(*this)) passive->DestoryPassiveEff();
    dic_trigger.clear();
    m_isTriggerInit = false;
    m_effectList.clear();
    for (auto& [id, buff] : std::exchange(dic_buffEffect, {})) buff->StateDestroy();
    dic_skillEffDic.clear();
    isBattleBuff = false;
    TurnAround(group() == PlayerSide);
    m_enterAni.clear();
    if (ID_4000 < 1)
        NormalRoleInit(FirstActorID());
    else
        ChangeBodyEnd();
    RefreshBuffShowUI();
}

// ---- looks

void RoleNews::SetModel(int _actorID, RoleNews* _raider) {
    HOOK(this, _actorID, _raider);
    modelName = BattleCache::Inst().GetModelName(_actorID, _raider, this);
    if (m_initModelName.empty()) m_initModelName = modelName;
    if (m_roleMono) m_roleMono->CreateBody();
}

void RoleNews::RefreshFashion() {
    HOOK(this);
    int id = m_HeroInfo ? m_HeroInfo->FashionId : 0;
    if (id < 1) {
        id = actor->IsHero() ? actorShow->fashionID : 0;
        if (actor->IsHero() && id == 0)
            engine::LogError("actorID:{0} location == 0 and actorShowID: {1} fashionID == 0", actor->id, actorShow->id);
    }
    ChangeFashion(Tol::inst().GetExcelData<FashionData>(id));
}

void RoleNews::ChangeFashion(Ptr<FashionData> _fashion) {
    HOOK(this, _fashion);
    fashion = std::move(_fashion);
}

std::string RoleNews::GetAniName(AniType _aniType) const {
    HOOK_RETURN(this, _aniType);
    return actorShow ? TolvanExtensions::GetAniName(*actorShow, _aniType) : "";
}

float RoleNews::GetAniDuration(const std::string& _aniName) const {
    HOOK_RETURN(this, _aniName);
    if (!m_roleMono) return 0;
    if (auto known = dic_aniDuration.find(_aniName); known != dic_aniDuration.end()) return known->second;
    engine::LogError("{0} not have Ani {1}", modelName, _aniName);
    return 0;
}

float RoleNews::GetAniDuration(AniType _aniType) const {
    HOOK_RETURN(this, _aniType);
    return GetAniDuration(GetAniName(_aniType));
}

void RoleNews::AniDurationSave(const std::string& _aniName, float _duration) {
    HOOK(this, _aniName, _duration);
    dic_aniDuration[_aniName] = _duration;
}

void RoleNews::CheckSkillAni(engine::Figure& _figure) { HOOK(this, _figure); }

void RoleNews::CheckSkillEffAni(engine::Figure& _figure, int _skillEffId) {
    HOOK(this, _figure, _skillEffId);
    auto& effect = Tol::inst().GetExcelData<SkilleffData>(_skillEffId);
    if (!effect || effect->skillShowId < 1) return;
    auto& show = Tol::inst().GetExcelData<SkillshowData>(effect->skillShowId);
    if (!show || show->fireAni.empty() || (_figure.skeleton && _figure.skeleton->FindAnimation(show->fireAni))) return;
    engine::LogError("{0} no have animation <{1}>==skilleffID:{2}==skillShowID:{3}", modelName, show->fireAni,
                     _skillEffId, show->id);
}

void RoleNews::ShowSkillShowEff() {
    HOOK(this);
    for (auto& [id, buff] : dic_buffEffect) buff->ShowLongEff();
    for (BaseSkillEff* passive : Passives(*this)) passive->PassiveShowEff(this);
}
