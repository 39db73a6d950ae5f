#include "game/battle/board/PropNews.h"

#include "engine/script/HookKept.h"
#include "game/battle/Battle.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/effects/BaseSkillEff.h"
#include "game/battle/effects/SkillEffPlay.h"
#include "game/battle/effects/SkillTools.h"
#include "game/battle/view/EffInfo.h"
#include "game/battle/view/EffManager.h"
#include "game/battle/view/PropPlayMono.h"
#include "game/config/rows/MissionRows.h"
#include "game/facade/Tol.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/net/wire/BattleRecords.h"

#include <cmath>

using Tolvan::W5::Common::PropInfo;

CLASS(PropNews, engine::Kept<PropNews::Private>, KEEPS(PropNews, m_propInfo, m_propPlayMono, m_eff),
      Call<&PropNews::CurrentID>, Call<&PropNews::m_place>, Call<&PropNews::RemainingTime>, Call<&PropNews::CreateProp>,
      Call<&PropNews::GetSkillEffPlay>, Call<&PropNews::DestroyProp>);

static constexpr Vector2 AnyFreeCell{-1, -1};

PropNews::PropNews(Ptr<PropInfo> _propInfo)
    : m_propInfo(std::move(_propInfo)), place(float(m_propInfo->X), float(m_propInfo->Y)) {}

PropNews::PropNews(int _propId, Vector2 _place, float _duration) : m_propInfo(engine::New<PropInfo>()) {
    SetCurrentID(_propId);
    Setduration(_duration == 0 && m_propData() ? float(m_propData()->liveRound) : _duration);
    Setm_startRound(BattleCache::Inst().m_halfRound);
    if (_place == AnyFreeCell) BattleCache::Inst().RandomPropPlace(_place);
    Setm_place(_place);
    if (TolvanExtensions::IsValidPlace(_place)) Tol::inst().battleManager->SetPropInfo(m_propInfo);
}

void PropNews::CreateProp() {
    HOOK(this);
    TerrainNews* cell = BattleCache::Inst().GetTerrainNews(place);
    if (!cell) return;
    EffManager& effects = *Tol::inst().effManager;
    if (const int arrival = m_propData()->comeEffId; arrival > 0)
        effects.PlayEff(battle.New<EffInfo>(arrival, &cell->Owner(), cell));
    const Action<EffInfo*> attach{this, [this](EffInfo* shown) {
                                      m_propPlayMono = &shown->m_inst->GetOrAdd<PropPlayMono>();
                                      m_propPlayMono->news = this;
                                  }};
    m_eff = battle.New<EffInfo>(m_propData()->effId, &cell->Owner(), cell, Value(), attach);
    effects.PlayEff(m_eff);
}

bool PropNews::RoundTurnHalf(SkillEffPlay*& _skillEffPlay) {
    HOOK_RETURN(this, engine::hook::Out(_skillEffPlay));
    _skillEffPlay = nullptr;
    if (duration() <= 0 || BattleCache::Inst().m_halfRound < m_startRound() + duration()) return false;
    if (m_propData()->actionType != 0)
        _skillEffPlay = GetSkillEffPlay();
    else
        DestroyProp();
    return _skillEffPlay;
}

SkillEffPlay* PropNews::GetSkillEffPlay() {
    HOOK_RETURN(this);
    auto& tools = SkillTools::inst();
    SkillEffPlay* play = tools.GetSkillEffPlay(this, tools.EffectIds(m_propData()->skilleff));
    if (play->m_seInfoList.empty()) DestroyProp(); // a play without effects can't remove its prop
    return play;
}

std::vector<BaseSkillEff*> PropNews::GetBaseSkillEffAll() {
    HOOK_RETURN(this);
    auto& tools = SkillTools::inst();
    return tools.GetSkillEffs(this, tools.EffectIds(m_propData()->skilleff));
}

void PropNews::DestroyProp() {
    HOOK(this);
    if (std::exchange(isDestroyed, true)) return;
    if (m_propPlayMono)
        m_propPlayMono->DestroyProp();
    else if (m_eff)
        m_eff->End();
    if (TerrainNews* cell = BattleCache::Inst().GetTerrainNews(place); cell && cell->m_propNews == this)
        cell->m_propNews = nullptr;
    Tol::inst().battleManager->PropUsed(CurrentID());
}

int PropNews::RemainingTime() const {
    HOOK_RETURN(this);
    return duration() <= 0 ? 0 : int(std::ceil(m_startRound() + duration() - BattleCache::Inst().m_halfRound));
}

const Ptr<PropData>& PropNews::m_propData() const {
    HOOK_RETURN_KEPT(Ptr<PropData>, this);
    return Tol::inst().GetExcelData<PropData>(CurrentID());
}

Vector2 PropNews::m_place() const {
    HOOK_RETURN(this);
    return place;
}
void PropNews::Setm_place(Vector2 value) {
    HOOK(this, value);
    place = value;
    m_propInfo->X = int(value.x);
    m_propInfo->Y = int(value.y);
}

int PropNews::CurrentID() const {
    HOOK_RETURN(this);
    return m_propInfo->Id;
}
void PropNews::SetCurrentID(int value) {
    HOOK(this, value);
    m_propInfo->Id = value;
}

float PropNews::duration() const {
    HOOK_RETURN(this);
    return m_propInfo->Duration;
}
void PropNews::Setduration(float value) {
    HOOK(this, value);
    m_propInfo->Duration = value;
}

float PropNews::m_startRound() const {
    HOOK_RETURN(this);
    return m_propInfo->StartRound;
}
void PropNews::Setm_startRound(float value) {
    HOOK(this, value);
    m_propInfo->StartRound = value;
}

int PropNews::m_group() const {
    HOOK_RETURN(this);
    return m_propInfo->Group;
}
void PropNews::Setm_group(int value) {
    HOOK(this, value);
    m_propInfo->Group = value;
}
