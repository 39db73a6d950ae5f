// From one wave to the next, and what each begins with: weather, banner, bosses.
#include "game/battle/director/BattleManager_steps.h"

#include "game/assets/loading/PreLoad.h"
#include "game/battle/Battle.h"
#include "game/battle/BattleConfigExtra.h"
#include "game/battle/hud/BattleUIMono.h"
#include "game/battle/view/EffInfo.h"
#include "game/battle/view/EffLiveMono.h"
#include "game/battle/view/EffManager.h"
#include "game/battle/view/testAni.h"
#include "game/framework/base/Constants.h"
#include "game/net/wire/BattleRecords.h"

#include "engine/picture/Camera.h"

#include <cmath>

using namespace director;

namespace {
enum { WarningWave = 1, IntrusionWave = 2 }; // a wave's `terrianType`
constexpr const char* BossEntrance = AniConst::SHOW;

void ShowWeather(BattleManager& director, bool shown) {
    for (auto& weather : director.weatherEffes)
        if (weather) weather->SetActive(shown);
}

void ShowWaveNumber() {
    if (Hud()) Hud()->RefreshWaveNum();
}

void TravelOn(BattleManager& director) {
    Centre().HideUICamera();
    BaseMono::Notify(NotifyConst::BATTLE_MAIN_SHOW, {true});
    if (auto* way = director.currentMap ? director.currentMap->Get<testAni>() : nullptr)
        return way->DoFA(Step<&BattleManager::CutscenesEnd>(&director));
    director.ShowAllInitChange();
    Tol::inst().nodeManager->DestroyTemp();
    director.Invoke(Step<&BattleManager::CutscenesEnd>(&director), 0);
}
} // namespace

float BattleManager::m_wave() {
    HOOK_RETURN(this);
    return m_protoCampaign().Wave;
}

void BattleManager::Setm_wave(float wave) {
    HOOK(this, wave);
    m_protoCampaign().Wave = Session().m_wave = wave;
}

bool BattleManager::isFinalWave() {
    HOOK_RETURN(this);
    return m_wave() >= float(tollgateIDs.size());
}

void BattleManager::InitSenceNodeEnd() {
    HOOK(this);
    tollgateIDs = engine::Split(m_mission()->tollgateId, "|");
    Setm_wave(0);
    NextWave();
}

bool BattleManager::HaveNextTollgate(float& nextWave, int& nextTollgateId) {
    HOOK_RETURN(this, engine::hook::Out(nextWave), engine::hook::Out(nextTollgateId));
    nextTollgateId = 0;
    nextWave = m_wave() + 0.5f;
    const bool isHalf = nextWave != std::floor(nextWave);
    if (isHalf && m_mission()->chaos == nextWave && Session().chaosId > 0) {
        nextTollgateId = Session().chaosId;
        return true;
    }
    nextWave = std::ceil(nextWave);
    if (const size_t entry = size_t(nextWave - 1); entry < tollgateIDs.size())
        nextTollgateId = engine::ToInt(tollgateIDs[entry]);
    return nextTollgateId > 0;
}

void BattleManager::NextWave() {
    HOOK(this);
    float wave = 0;
    int id = 0;
    if (!HaveNextTollgate(wave, id) || !Tol::inst().GetExcelData<TollgateData>(id)) return TellNoBattle(*this);
    Setm_wave(wave);
    m_tollgateId = id;
    m_tollgate = Tol::inst().GetExcelData<TollgateData>(id);
    Tol::inst().nodeManager->SaveTempItem();
    ResetBattleData();
    InitTollgate();
    // Drops the INIT effects of heroes who just got their own bodies back, because those of all units run once the
    // views are ready.
    m_skillStack.clear();
    if (GetGroupRoleNews(PlayerSide).empty()) return TellNoBattle(*this);
    InitSencePrefab();
    ShowWaveNumber();
}

void BattleManager::ResetBattleData() {
    HOOK(this);
    list_deadTrigger.clear();
    list_killTrigger.clear();
    list_playDead.clear();
    m_readyRoles.clear();
    m_newRoleNewsIDs.clear(); // of units that the end of the last wave has removed
    m_preload->Unload();
    propNumDic.clear();
    propRefreshDic.clear();
    Setm_halfRound(1);
    act_battleEnd2 = {};
    SetisActing(true);
    SkillPlayReset();
    State().Reset();
    Tol::inst().m_battleConfigExtra().ResetReadySlow();
}

void BattleManager::BattleStartGoon() {
    HOOK(this);
    if (Hud()) Hud()->RoundZero();
    ShowWeather(*this, false);
    if (IsFlyed)
        TravelOn(*this);
    else {
        IsFlyed = true;
        SoundPlay(m_tollgate->backgroundMusic);
        if (m_isPlayAniOrDialog && m_mission()->openDialogId >= 1)
            PlayDialogue(*this, m_mission()->openDialogId);
        else if (m_isPlayAniOrDialog && !m_mission()->openShow.empty())
            PlayShow(*this, m_mission()->openShow);
        else
            BattleStartCutscene();
        ShowAllInitChange();
    }
    ShowWaveNumber();
}

void BattleManager::ShowAllInitChange() {
    HOOK(this);
    for (RoleNews* unit : AllRoles()) {
        if (!unit->isLive() || !unit->m_roleMono) continue;
        if (unit->group() == PlayerSide)
            SetParentZero(&unit->m_roleMono->Owner(), State().GetTerrain(unit->m_place));
        else
            unit->m_roleMono->HideOrShowBody(true);
    }
}

void BattleManager::CutscenesEnd() {
    HOOK(this);
    SoundPlay(m_tollgate->backgroundMusic);
    ShowWaveNumber();
    ShowWeather(*this, true);
    Centre().ShowAllNormal();
    LoadShowPoint();
}

// ---- weather

void BattleManager::WeatherManage() {
    HOOK(this);
    StopWeather();
    // This also runs when a skill's weather ends together with the scene: the camera may be gone by then.
    auto camera = Tol::inst().battleCenter ? Centre().mainCamera : nullptr;
    if (!camera) return;
    for (auto& [_, id] : BaseData::SplitToInt32List(m_mission()->weatherId, '|'))
        Tol::inst().effManager->PlayEff(battle.New<EffInfo>(id, &camera->Owner(), Value(), Value(),
                                                            Action<EffInfo*>::Of<&BattleManager::WeatherEnd>(this)));
}

void BattleManager::WeatherEnd(EffInfo* effInfo) {
    HOOK(this, effInfo);
    if (!effInfo->m_inst) return;
    weatherEffes.push_back(effInfo->m_inst);
    effInfo->m_inst->SetActive(true);
}

void BattleManager::StopWeather() {
    HOOK(this);
    for (auto& weather : std::exchange(weatherEffes, {})) {
        if (!weather) continue;
        if (auto* life = weather->Get<EffLiveMono>()) life->WeatherStop();
        DestroyEnhance(weather.get());
    }
}

// ---- the banner, the bosses, and the first half-round

void BattleManager::LoadShowPoint() {
    HOOK(this);
    ShowWaveNumber();
    if (Hud()) Hud()->MaskManage(false);
    BattleUIMono* overlay = Panel() ? Panel()->battleUIMono.get() : nullptr;
    if (overlay && m_tollgate->terrianType == WarningWave)
        overlay->SetShowWarning(true);
    else if (overlay && m_tollgate->terrianType == IntrusionWave)
        overlay->SetShowIntrusion(true);
    else
        LoadShowPoint2();
}

void BattleManager::LoadShowPoint2() {
    HOOK(this);
    if (m_tollgate->bossIds.empty()) return StartLoadShow({});
    const auto bosses = engine::Split(m_tollgate->bossIds, "|");
    std::vector<int> bossNewsIds(bosses.size());
    for (RoleNews* unit : AllRoles()) {
        auto listed = std::ranges::find(bosses, std::to_string(unit->actor->id));
        if (listed != bosses.end()) bossNewsIds[size_t(listed - bosses.begin())] = unit->newsID();
        if (unit->m_roleMono) unit->m_roleMono->HideOrShowBody(listed != bosses.end());
    }
    Notify(NotifyConst::BATTLE_MAIN_SHOW, {false});
    StartRoutineSafeExt(PlayBossShow(0, std::move(bossNewsIds)));
}

Routine BattleManager::PlayBossShow(int index, std::vector<int> bossNewsIds) {
    HOOK_ROUTINE(this, index, bossNewsIds);
    if (size_t(index) >= bossNewsIds.size()) {
        Centre().NomalCamera();
        NormalLayer();
        Centre().BossShowTime(false, nullptr);
        co_await Seconds(0.45f);
        Notify(NotifyConst::BATTLE_MAIN_SHOW, {true});
        StartLoadShow({});
        co_return;
    }
    if (auto found = roleDic.find(bossNewsIds[size_t(index)]); found != roleDic.end() && found->second->m_roleMono) {
        RoleNews* boss = found->second;
        Centre().BossShowTime(true, boss);
        Centre().SkillCamera(boss, 1);
        Notify(NotifyConst::BATTLE_BOSS_NAME, {true, boss->actor->NameByWord()});
        co_await Seconds(0.5f);
        if (boss->m_roleMono) boss->m_roleMono->RoleAni(0, BossEntrance, false, AniType::IDLE2);
        co_await Seconds(boss->GetAniDuration(BossEntrance) + 1.5f);
    }
    StartRoutineSafeExt(PlayBossShow(index + 1, std::move(bossNewsIds)));
}

void BattleManager::StartLoadShow(const Value::List& args) {
    HOOK(this, args);
    TriggerMoreRole(TRIGGER::LOADSHOW, Step<&BattleManager::NextRound>(this), true);
}

Routine BattleManager::PlayFrameOpen(Ref<SceneObject> opening) {
    HOOK_ROUTINE(this, opening);
    co_await Seconds(0.52f);
    NextRound2();
    co_await Seconds(1.15f);
    DestroyEnhance(opening.get());
}
