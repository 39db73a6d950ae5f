// The stack of plays, what surrounds each effect, and what is settled after a play.
#include "game/battle/director/BattleManager_steps.h"

#include "engine/tween/Tween.h"
#include "game/battle/board/PropNews.h"
#include "game/battle/effects/BaseSkillEff.h"
#include "game/battle/effects/Outcome.h"
#include "game/battle/effects/SkillEffPlay.h"
#include "game/battle/hud/PassiveSkillMono.h"
#include "game/battle/view/EffInfo.h"
#include "game/battle/view/EffManager.h"
#include "game/battle/view/PropPlayMono.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/framework/extensions/RichTextExtension.h"

using namespace director;
using engine::Tween;

namespace {
enum { PoseEff = 33010030, KnockUpEff = 33010065 };
constexpr int GuideWaitsForPlays = 1;
constexpr float KnockUpHeight = 5;

bool PushTrigger(BattleManager& director, RoleNews* unit, TRIGGER trigger, int skillSource) {
    SkillEffPlay* play = nullptr;
    if (!unit || !unit->TriggerSkill(trigger, play, skillSource)) return false;
    director.m_skillStack.push_back(play);
    return true;
}

const char* StepAfter(TRIGGER trigger) {
    switch (trigger) {
    case TRIGGER::INIT: return "BattleStartGoon";
    case TRIGGER::LOADSHOW: return "NextRound";
    case TRIGGER::ROUNDSTART: return "RoundStart";
    case TRIGGER::ALLNORMALBEFORE: return "ClearRoleTime";
    case TRIGGER::ROUNDEND: return "RoundEnd";
    default: return "TriggerMoreRole";
    }
}

void PlaySkillSound(const SkillshowData& show, size_t part) {
    const auto sounds = engine::Split(show.skillsound, "|", true);
    if (part < sounds.size()) BaseMono::SoundPlay(engine::ToInt(sounds[part]));
}

void ShowSpeedLine(Ref<SceneObject>& speedLine, const EffData& row) {
    if (speedLine && speedLine->Name() == row.effModel) BaseMono::DestroyEnhance(std::exchange(speedLine, {}).get());
    if (speedLine) return;
    speedLine = BaseMono::AddChildSync(row.effModel, Centre().zeroParent.get());
    if (!speedLine) return;
    speedLine->SetName(row.effModel);
    if (row.effModel.find("eff1_") != std::string::npos) return;
    speedLine->GetTransform().SetLocalScale({1.3f, 1.3f, 1});
    BaseMono::PlaySkeletonAni(speedLine.get(), 0, row.effAni, true);
}

bool IsPassive(int skillSource) { return skillSource == 1 || (skillSource >= 3 && skillSource <= 6); }

// Only the view flies: the unit is already on its new cell, where the view lands.
void Fly(RoleMono& view, Vector3 from) {
    view.GetTransform().SetPosition(from);
    view.Ani_hurt();
    view.Rotate();
    auto fall = [&view] {
        Transform& place = view.GetTransform();
        place.SetPosition({0, KnockUpHeight, 0});
        place.SetLocalPosition({0, place.LocalPosition().y, 0});
        Tween::LocalY(place, 0, 1).Ease(engine::Ease::Linear).OnComplete(Action<>::Of<&RoleMono::StopRotate>(&view));
    };
    Tween::Height(view.GetTransform(), KnockUpHeight, 0.5f).OnComplete({&view, fall});
}
} // namespace

// ---- the stack

void BattleManager::PlayStackThen(Action<> next, std::string_view step) {
    m_skillPlayEndAct = std::move(next);
    m_skillPlayEndName = step;
    StartSkillPlay();
}

void BattleManager::TriggerMoreRole(TRIGGER trigger, Action<> nextAct, bool isAllGroup, int skillSource) {
    HOOK(this, trigger, nextAct, isAllGroup, skillSource);
    Roles units = AllRoles();
    std::ranges::reverse(units); // so that the first one plays first
    for (RoleNews* unit : units)
        if (unit->isLive()) PushTrigger(*this, unit, trigger, skillSource);
    PushTrigger(*this, m_sceneMonitor, trigger, skillSource);
    PlayStackThen(std::move(nextAct), StepAfter(trigger));
}

void BattleManager::StartSkillPlay() {
    HOOK(this);
    if (m_currentPlay) return;
    if (m_skillStack.empty()) {
        if (m_newRoleNewsIDs.empty()) return SkillPlayEnd();
        StartRoutineSafeExt(WaitInitRoleEnd());
        return;
    }
    Centre().isSkillPlay = true;
    m_currentPlay = m_skillStack.back();
    m_skillStack.pop_back();
    m_currentPlay->Play();
}

void BattleManager::SkillPlayEnd() {
    HOOK(this);
    if (!m_skillPlayEndAct) return;
    Tol::inst().Log(std::string(m_skillPlayEndName) + "===>>>>m_skillPlayEndAct");
    Centre().isSkillPlay = false;
    std::exchange(m_skillPlayEndAct, {})();
}

void BattleManager::SkillPlayReset() {
    HOOK(this);
    m_skillStack.clear();
    m_skillPlayEndAct = {};
    m_currentPlay = nullptr;
}

// ---- before and after an effect

void BattleManager::PlaySkillShow(SkillEffPlay* play) {
    HOOK(this, play);
    BaseSkillEff& effect = *play->m_seInfo;
    RoleNews* caster = effect.m_raiderRole;
    if (TolvanExtensions::IsHaveMono(caster)) {
        caster->m_roleMono->OrderActBody();
        if (caster->currentToRight() != play->CurrentToRight()) caster->TurnAround(play->CurrentToRight());
    }
    if (auto show = effect.m_skillShow(); show->speedId >= 1) {
        if (!Centre().isShowTime) {
            Centre().HideUICamera();
            Centre().ShowTimeSkill();
        }
        if (auto& line = Tol::inst().GetExcelData<EffData>(show->speedId)) ShowSpeedLine(speedLine, *line);
        ShowTime(&effect.m_targetList, caster, true, !show->speedRetain);
    }
    StartRoutineSafeExt(SpeedLinePlayEnd(play));
}

Routine BattleManager::SpeedLinePlayEnd(SkillEffPlay* play) {
    HOOK_ROUTINE(this, play);
    BaseSkillEff& effect = *play->m_seInfo;
    RoleNews* caster = effect.m_raiderRole;
    const Ptr<SkillshowData> show = effect.m_skillShow();
    if (!Centre().isShowCamera && show->specialEff >= 1 && TolvanExtensions::IsHaveMono(caster)) {
        Centre().SkillCamera(caster, show->specialEff);
        co_await Seconds(0.6f);
    }
    Ptr<FashionData> outfit;
    if (effect.m_executeNum == 0 && effect.skillSource == BaseSkillEff::UniqueSkill && show->speedId > 0 &&
        TolvanExtensions::HaveSkillShow(caster, outfit)) {
        PlaySkillSound(*show, 1);
        PlayEffOn(*caster, PoseEff, caster, caster);
        caster->m_roleMono->SpineTimeScale(0);
        Notify(NotifyConst::SKILL_POSE_SHOW, {caster, outfit});
        const Ptr<EffData> moving = Tol::inst().GetExcelData<EffData>(std::max(outfit->skillSpineID, 0));
        co_await Seconds(moving ? moving->time : 0.9f);
    }
    PlaySkillShowGoon(play);
}

void BattleManager::PlaySkillShowGoon(SkillEffPlay* play) {
    HOOK(this, play);
    BaseSkillEff& effect = *play->m_seInfo;
    const Ptr<SkillshowData> show = effect.m_skillShow();
    if (show->ActorSound > 0) SoundPlay(show->ActorSound);
    PlaySkillSound(*show, 0);

    if (RoleNews* caster = effect.m_raiderRole; TolvanExtensions::IsHaveMono(caster)) {
        if (!show->fireAni.empty())
            caster->m_roleMono->RoleAni(0, show->fireAni, false,
                                        State().IsActRole(caster) ? AniType::IDLE2 : AniType::IDLE1);
        const int name = effect.m_skillEff()->nameId;
        if (name != 0 && name != caster->m_lastSkillNameId && IsPassive(effect.skillSource) && Panel() &&
            Panel()->m_passiveSkillMono)
            Panel()->m_passiveSkillMono->PlaySkillUI(&effect);
        caster->m_lastSkillNameId = name;
    } else if (effect.m_raiderProp && effect.m_raiderProp->m_propPlayMono)
        effect.m_raiderProp->m_propPlayMono->Ani_Use();
    StartRoutineSafeExt(play->Updata());
}

void BattleManager::PlaySkillShowEnd(SkillEffPlay* play) {
    HOOK(this, play);
    HideAllAtkTip();
    StartRoutineSafeExt(PlaySkillShowEnd2(play));
}

Routine BattleManager::PlaySkillShowEnd2(SkillEffPlay* play) {
    HOOK_ROUTINE(this, play);
    const bool wasCloseUp = Centre().isShowCamera;
    if (wasCloseUp) {
        Centre().NomalCamera();
        co_await Seconds(0.5f);
    }
    NormalLayer();
    if (Centre().isShowTime) Centre().ShowBattleNormal();
    DestroyEnhance(std::exchange(speedLine, {}).get());
    if (wasCloseUp) co_await Seconds(0.5f);
    Centre().ShowAllNormal();
    CheckLive();
}

// ---- after a play

void BattleManager::CheckLive(Action<> nextAct) {
    HOOK(this, nextAct);
    m_skillPlayEndAct = std::move(nextAct);
    CheckBreak();
}

void BattleManager::CheckLive() {
    HOOK(this);
    CheckBreak();
}

void BattleManager::CheckBreak() {
    HOOK(this);
    while (!m_newBreakIds.empty()) {
        RoleMono* view = GetRoleMono(m_newBreakIds.front());
        m_newBreakIds.erase(m_newBreakIds.begin());
        if (view) return view->Ani_BreakPart(Step<&BattleManager::CheckBreak>(this));
    }
    CheckLive2();
}

void BattleManager::CheckLive2() {
    HOOK(this);
    for (int id : std::exchange(list_playDead, {})) StartPlayDead(GetRoleNews(id));
    for (auto& entry : std::exchange(list_killTrigger, {})) {
        const auto fields = engine::Split(entry, "|");
        PushTrigger(*this, GetRoleNews(engine::ToInt(fields.at(0))), TRIGGER::KILL, engine::ToInt(fields.at(1)));
    }
    for (int id : std::exchange(list_deadTrigger, {}))
        if (!PushTrigger(*this, GetRoleNews(id), TRIGGER::DEAD, 0)) StartPlayDead(GetRoleNews(id));
    m_currentPlay = nullptr;

    BattleCache& state = State();
    if (m_skillStack.empty()) {
        if (Session().HaveWaitGuide(GuideWaitsForPlays)) Notify(NotifyConst::UIGUIDE_GOON, {GuideWaitsForPlays});
        if (!state.m_checkBattleEndResult) BattleEndCheck(state.m_checkBattleEndResult, state.m_checkBattleEndWinGroup);
    }
    if (state.m_checkBattleEndResult)
        BattleEnd(state.m_checkBattleEndWinGroup);
    else
        StartSkillPlay();
}

void BattleManager::PartNewBreak(int newsId) {
    HOOK(this, newsId);
    m_newBreakIds.push_back(newsId);
}

// ---- deaths

void BattleManager::RoleGoToDead(int newsId, bool isTrigger) {
    HOOK(this, newsId, isTrigger);
    RoleNews* unit = GetRoleNews(newsId);
    if (!unit || !deadRoleDic.emplace(newsId, unit).second) return;
    roleDic.erase(newsId);
    if (unit->m_roleMono) unit->m_roleMono->ColorDarker(false); // `Brighten` no longer reaches it
    if (unit->actor->location == ActorData::Monitor) return unit->Leave();
    (isTrigger && unit->IsHaveTrigger(TRIGGER::DEAD) ? list_deadTrigger : list_playDead).push_back(newsId);
}

void BattleManager::KillTriggerCheck(int newsId, int triggerSkillSource) {
    HOOK(this, newsId, triggerSkillSource);
    if (RoleNews* killer = GetRoleNews(newsId); killer && killer->IsHaveTrigger(TRIGGER::KILL))
        list_killTrigger.push_back(Format("{0}|{1}", newsId, triggerSkillSource));
}

void BattleManager::StartPlayDead(RoleNews* roleNews, Action<> act) {
    HOOK(this, roleNews, act);
    if (!roleNews) return;
    if (!roleNews->m_roleMono) return roleNews->Leave();
    ++m_deading;
    roleNews->m_roleMono->Ani_Dead(std::move(act));
}

void BattleManager::RoleDeadEnd(const Value::List& param) {
    HOOK(this, param);
    if (m_deading > 0) --m_deading;
}

bool BattleManager::IsDeadDic(int newsId) const {
    HOOK_RETURN(this, newsId);
    return deadRoleDic.contains(newsId);
}

void BattleManager::QuickRoleDead(int group) { HOOK(this, group); }

// ---- what effects ask for

void BattleManager::HitFly(RoleNews* role, const OrderedSet<Vector2>* v2s) {
    HOOK(this, role, v2s);
    Vector2 place;
    if (!GetRandomPlace(role, v2s, place)) {
        role->HPChange(0, false); // sets 0, because subtracting would trigger the unit's effects on death
        if (auto statistics = Tol::inst().m_battleStatistics) statistics->MinHp(role->newsID(), 0);
        role->GotoDead(false);
        using TolvanEngine::Extensions::RichTextExtension::Color;
        return Tol::inst().Log(Color(role->actor->NameByWord() + " HitFly To Die!", "#FFAEB9"));
    }
    const Ref<RoleMono> view = role->m_roleMono;
    const Vector3 from = view ? view->GetTransform().Position() : Vector3{0, 0, 0};
    role->MoveTo(place);
    role->CheckRoundMoveRange();
    if (!view) return;
    PlayEffOn(*role, KnockUpEff, role, role);
    Fly(*view, from);
}

float BattleManager::PlayRoleEff(float waitTime) {
    HOOK_RETURN(this, waitTime);
    for (RoleNews* unit : AllRoles())
        for (auto& [_, effects] : std::exchange(unit->acceptEffectDic, {}))
            for (int id : effects) {
                PlayEffOn(*unit, id, unit, unit);
                if (auto& row = Tol::inst().dataManager.TryGet<EffData>(id)) waitTime = std::max(waitTime, row->time);
            }
    return waitTime;
}

void BattleManager::ClearSkillEffFightInfo() {
    HOOK(this);
    for (auto& [_, unit] : roleDic) unit->ClearSkillEffFightInfo();
}
