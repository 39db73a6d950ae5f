#include "game/battle/board/TerrainNews.h"

#include "engine/script/HookKept.h"
#include "game/battle/Battle.h"
#include "game/battle/board/PropNews.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleStatistics.h"
#include "game/battle/effects/BaseSkillEff.h"
#include "game/battle/effects/EFFECT.h"
#include "game/battle/effects/SkillEffPlay.h"
#include "game/battle/effects/SkillTools.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/TerrainMono.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/facade/NotifyConst.h"

CLASS(TerrainNews, Base<Component>, KEEPS(TerrainNews, m_roleNews, m_propNews, SkillEffDic),
      Call<&TerrainNews::UpdateTerrain>, Call<&TerrainNews::FirstTerrain>, Call<&TerrainNews::m_place>,
      Call<&TerrainNews::CurrentID>);

namespace {
enum { OnEntry = 0 };                    // a terrain's type
enum { UnderAUnit = 0, WhileEmpty = 1 }; // its trigger; any other means always
enum { SpecialEvent = 2 };

bool IsAloft(const RoleNews& unit) { return unit.IsHaveEffect(EFFECT::PLANES) || unit.IsHaveEffect(EFFECT::FLY); }
int StopOf(const Ptr<TerrainData>& terrain) { return terrain ? terrain->isStop : 0; }
bool Blocks(const Ptr<TerrainData>& terrain) { return terrain && terrain->stay == 1; }
} // namespace

const NetInfo& TerrainNews::m_info() const {
    HOOK_RETURN_KEPT(NetInfo, this);
    return info_;
}

void TerrainNews::Setm_info(const NetInfo& info) {
    HOOK(this, info);
    info_ = info;
    Owner().SetName(info.NetCode);
    GetTransform().SetLocalPosition({Tol::Dir * info.X, Tol::Dir * info.Y, 10});
}

void TerrainNews::Start() {
    HOOK(this);
    FirstTerrain(info_.Id);
}

Vector2 TerrainNews::m_place() const {
    HOOK_RETURN(this);
    return {info_.X, info_.Y};
}

int TerrainNews::CurrentID() const {
    HOOK_RETURN(this);
    return info_.CurrentId;
}

int TerrainNews::m_group() const {
    HOOK_RETURN(this);
    return info_.Group;
}

float TerrainNews::duration() const {
    HOOK_RETURN(this);
    return info_.Duration;
}

int TerrainNews::RemainingTime() const {
    HOOK_RETURN(this);
    return info_.Duration <= 0 ? 0
                               : int(std::ceil(info_.StartRound + info_.Duration - BattleCache::Inst().m_halfRound));
}

Ptr<TerrainData> TerrainNews::m_terrainData() const {
    HOOK_RETURN(this);
    return info_.CurrentId < 1 ? nullptr : Tol::inst().dataManager.TryGet<TerrainData>(info_.CurrentId);
}

Ref<TerrainMono> TerrainNews::m_terrainMono() const {
    HOOK_RETURN(this);
    return Owner().Get<TerrainMono>();
}

// ---- its terrain

void TerrainNews::FirstTerrain(int _terrainId) {
    HOOK(this, _terrainId);
    info_.Id = _terrainId;
    TakeTerrain(_terrainId, 0, 0, 0);
}

void TerrainNews::UpdateTerrain(const NetParam& _param) {
    HOOK(this, _param);
    const auto before = m_terrainData();
    if (before && before->change == 0) return;
    SkillEffInvalid();
    TakeTerrain(_param.Int_1, _param.Float_2, _param.Float_1, _param.Int_2);
    if (StopOf(before) != StopOf(m_terrainData())) Tol::inst().Notify(NotifyConst::REFRESH_MOVE_STATE, {m_place()});
}

void TerrainNews::TakeTerrain(int id, float startRound, float duration, int group) {
    info_.CurrentId = id;
    info_.StartRound = startRound;
    info_.Duration = duration;
    info_.Group = group;
    if (id > 0) Tol::inst().GetExcelData<TerrainData>(id); // logs once if there is no such row; it is plain ground then
    if (auto view = m_terrainMono()) view->RefreshShow();
    RefreshSkillEff();
    EnterSkillEff();
}

void TerrainNews::RoundTurnHalf() {
    HOOK(this);
    if (info_.Duration <= 0 || BattleCache::Inst().m_halfRound < info_.StartRound + info_.Duration) return;
    SkillEffInvalid();
    FirstTerrain(info_.Id);
}

// ---- units

RoleNews* TerrainNews::Enter(RoleNews* _roleNews) {
    HOOK_RETURN(this, _roleNews);
    RoleNews* before = m_roleNews;
    if (before == _roleNews) return nullptr;
    if (before && before->IsHaveEffect(EFFECT::DIGNITY)) return _roleNews;
    if (before) before->Leave();
    m_roleNews = _roleNews;
    EnterSkillEff();
    return before;
}

void TerrainNews::Leave(RoleNews* _roleNews) {
    HOOK(this, _roleNews);
    if (m_roleNews != _roleNews) return;
    SkillEffInvalid();
    m_roleNews = nullptr;
}

bool TerrainNews::isEnter(const RoleNews* _roleNews, bool _isPart) const {
    HOOK_RETURN(this, _roleNews, _isPart);
    if (m_roleNews && m_roleNews != _roleNews)
        if (m_roleNews->IsHaveEffect(EFFECT::DIGNITY) || !_roleNews->IsHaveEffect(EFFECT::TITANSTEP)) return false;
    return Carries(*_roleNews) && (_isPart || _roleNews->IsPartEnter(m_place()));
}

bool TerrainNews::isEnter() const {
    HOOK_RETURN(this);
    return !m_roleNews && !Blocks(m_terrainData());
}

bool TerrainNews::Carries(const RoleNews& unit) const {
    HOOK_RETURN(this, unit);
    return !Blocks(m_terrainData()) || IsAloft(unit);
}

bool TerrainNews::IsCanRefreshProp() const {
    HOOK_RETURN(this);
    return isEnter() && !m_propNews;
}

bool TerrainNews::IsCanThrough() const {
    HOOK_RETURN(this);
    return StopOf(m_terrainData()) != 1;
}

// ---- the terrain's effects

bool TerrainNews::HaveSkillEffPlay(SkillEffPlay*& _skillEffPlay) {
    HOOK_RETURN(this, engine::hook::Out(_skillEffPlay));
    _skillEffPlay = nullptr;
    const auto terrain = m_terrainData();
    if (!terrain || SkillEffDic.empty() || terrain->type == OnEntry) return false;
    if (terrain->trigger == WhileEmpty && m_roleNews) return false;
    if (terrain->trigger == UnderAUnit)
        if (!m_roleNews || m_roleNews->group() != BattleCache::Inst().actGroup() || IsAloft(*m_roleNews)) return false;
    std::vector<BaseSkillEff*> effects;
    for (auto& [id, effect] : SkillEffDic) effects.push_back(effect);
    _skillEffPlay = battle.New<SkillEffPlay>(std::move(effects));
    return true;
}

void TerrainNews::RecordStatistics() {
    HOOK(this);
    auto& statistics = Tol::inst().m_battleStatistics;
    if (statistics && ActsOnOccupant() && BattleCache::Inst().IsActRole(m_roleNews))
        statistics->TerrainTrigger(m_roleNews->newsID(), CurrentID());
}

BaseSkillEff* TerrainNews::GetBaseSkillEff(int _skillEffID) {
    HOOK_RETURN(this, _skillEffID);
    if (SkillEffDic.contains(_skillEffID)) return SkillEffDic.at(_skillEffID);
    BaseSkillEff* effect = BattleCache::Inst().NewBaseSkillEff(_skillEffID, this);
    if (effect) SkillEffDic[_skillEffID] = effect;
    return effect;
}

void TerrainNews::RefreshSkillEff() {
    HOOK(this);
    SkillEffDic.clear();
    const auto terrain = m_terrainData();
    if (!terrain) return;
    for (int id : SkillTools::inst().EffectIds(terrain->skillEff)) GetBaseSkillEff(id);
}

bool TerrainNews::ActsOnOccupant() const {
    if (!m_roleNews || SkillEffDic.empty()) return false;
    const auto terrain = m_terrainData();
    return terrain && terrain->type == OnEntry && !IsAloft(*m_roleNews);
}

void TerrainNews::EnterSkillEff() {
    HOOK(this);
    if (!ActsOnOccupant()) return;
    for (auto& [id, effect] : OrderedMap(SkillEffDic)) {
        effect->CheckRangeCurrentAll();
        effect->ExecuteAll(SpecialEvent, nullptr);
    }
}

void TerrainNews::SkillEffInvalid() {
    HOOK(this);
    if (!ActsOnOccupant()) return;
    for (auto& [id, effect] : SkillEffDic) {
        if (effect->m_skillEff()->type != AttackWithBuffs) continue;
        for (auto& [buffId, stacks] : BaseData::SplitToInt32Dict(effect->m_skillEff()->parameterB, '|', '*'))
            if (auto& buff = Tol::inst().GetExcelData<SkillbuffData>(buffId)) m_roleNews->RemoveEffect(*buff);
    }
}
