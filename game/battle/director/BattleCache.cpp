#include "game/battle/director/BattleCache.h"

#include "engine/io/Preferences.h"
#include "game/battle/board/NodeManager.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/effects/SkillEffCache.h"
#include "game/battle/effects/SkillEffects.h"
#include "game/battle/hud/BattleHitNum.h"
#include "game/battle/hud/BattlePanelMono.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/BattleCenter.h"
#include "game/battle/view/TerrainMono.h"
#include "game/config/rows/MissionRows.h"
#include "game/data/DataCenter.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/utils/TemplatePools.h"
#include "game/net/wire/Enumerations.h"

#include <algorithm>

CLASS(BattleCache, engine::Kept<BattleCache::Private>, Call<&BattleCache::Inst>, Call<&BattleCache::Round>,
      Call<&BattleCache::actGroup>, Call<&BattleCache::isActing>, Call<&BattleCache::SetisActing>,
      Call<&BattleCache::Winner>, Call<&BattleCache::IsMainBoss>, Call<&BattleCache::IsCVC>,
      Call<&BattleCache::GetTerrainNews>, Member<&BattleCache::m_halfRound>, Member<&BattleCache::AutoType>,
      Member<&BattleCache::TotalRound>, Member<&BattleCache::IsBattleEnd>, Member<&BattleCache::IsSkillTime>,
      Member<&BattleCache::IsReadyUniqueSkill>, Member<&BattleCache::m_terrainClick>,
      Member<&BattleCache::m_checkBattleEndResult>, Member<&BattleCache::m_checkBattleEndWinGroup>);

static constexpr const char* HitNumPool = "HitNum";

// Not owned by the battle, as scripts ask for ranges even outside of one.
static PerGame<std::vector<std::unique_ptr<SkillEffCache>>> skillEffCaches;

BattleCache::BattleCache() : SendInfoKey("sik") {
    if (DataCenter::hasInstance() && DataCenter::Instance()->User) SendInfoKey += std::to_string(DataCenter::UserId());
}

BattleCache& BattleCache::Inst() {
    HOOK_RETURN();
    static PerGame<BattleCache> one;
    return *one;
}

// ---- the half-round

int BattleCache::Round() const {
    HOOK_RETURN(this);
    return int(m_halfRound);
}

int BattleCache::actGroup() const {
    HOOK_RETURN(this);
    return m_halfRound != float(int(m_halfRound));
}

bool BattleCache::IsActRole(const RoleNews* unit) const {
    HOOK_RETURN(this, unit);
    return unit && unit->group() == actGroup();
}

bool BattleCache::isActing() const {
    HOOK_RETURN(this);
    return p_isActing;
}

void BattleCache::SetisActing(bool value) {
    HOOK(this, value);
    p_isActing = value;
    Tol::inst().Notify(NotifyConst::REFRESH_ACTIONBTN);
}

// ---- the end

void BattleCache::Winner(int winGroup) {
    HOOK(this, winGroup);
    IsBattleEnd = m_checkBattleEndResult = true;
    m_checkBattleEndWinGroup = winGroup;
}

void BattleCache::Reset() {
    HOOK(this);
    IsSkillTime = IsBattleEnd = m_checkBattleEndResult = m_terrainClick = IsReadyUniqueSkill = false;
    m_checkBattleEndWinGroup = 0;
    m_skillEffCacheDic.clear();
    skillEffCaches->clear();
}

int BattleCache::lastSendDay() {
    HOOK_RETURN(this);
    if (p_lastSendDay == 0) p_lastSendDay = engine::Preferences::GetInt(SendInfoKey);
    return p_lastSendDay;
}

void BattleCache::SetlastSendDay(int day) {
    HOOK(this, day);
    p_lastSendDay = day;
    engine::Preferences::SetInt(SendInfoKey, day);
    engine::Preferences::Save();
}

// ---- skill effects

SkillEffCache* BattleCache::GetSkillEffCache(int skillEffId) {
    HOOK_RETURN(this, skillEffId);
    SkillEffCache*& cache = m_skillEffCacheDic[skillEffId];
    if (!cache) cache = skillEffCaches->emplace_back(std::make_unique<SkillEffCache>(skillEffId)).get();
    return cache;
}

BaseSkillEff* BattleCache::NewBaseSkillEff(int skillEffId, engine::Object* raider) {
    HOOK_RETURN(this, skillEffId, raider);
    return MakeSkillEff(skillEffId, raider);
}

// ---- the board

TerrainNews* BattleCache::GetTerrainNews(Vector2 place) const {
    HOOK_RETURN(this, place);
    auto* board = Tol::inst().nodeManager.get();
    return board ? board->GetTerrainNews(place.x, place.y) : nullptr;
}

TerrainMono* BattleCache::GetTerrainMono(Vector2 place) const {
    HOOK_RETURN(this, place);
    auto* board = Tol::inst().nodeManager.get();
    return board ? board->GetTerrainMono(place.x, place.y).get() : nullptr;
}

SceneObject* BattleCache::GetTerrain(Vector2 place) const {
    HOOK_RETURN(this, place);
    auto* board = Tol::inst().nodeManager.get();
    return board ? board->GetTerrain(place.x, place.y) : nullptr;
}

bool BattleCache::RandomPropPlace(Vector2& place) const {
    HOOK_RETURN(this, engine::hook::Out(place));
    place = {-1, -1};
    auto director = Tol::inst().battleManager;
    if (!director) return false;
    auto cells = director->AllCells();
    std::erase_if(cells, [](TerrainNews* cell) { return cell->m_propNews || !cell->isEnter(); });
    if (cells.empty()) return false;
    place = cells.at(size_t(director->RandomRange(0, int(cells.size()))))->m_place();
    return true;
}

// ---- missions

int BattleCache::GetBattleWave(const MissionData& mission) const {
    HOOK_RETURN(this, mission);
    return mission.tollgateId.empty() ? 0 : int(std::ranges::count(mission.tollgateId, '|')) + 1;
}

bool BattleCache::IsMainBoss(int actorId) const {
    HOOK_RETURN(this, actorId);
    auto director = Tol::inst().battleManager;
    return director && director->m_tollgate &&
           director->m_tollgate->bossIds.find(std::to_string(actorId)) != std::string::npos;
}

bool BattleCache::IsCVC(int missionID) const {
    HOOK_RETURN(this, missionID);
    auto& mission = Tol::inst().GetExcelData<MissionData>(missionID);
    if (!mission || mission->chapter < 1) return false;
    auto& chapter = Tol::inst().GetExcelData<ChapterData>(mission->chapter);
    return chapter && chapter->Is(Tolvan::W5::Common::ChapterType::Exam);
}

// ---- the HUD

bool BattleCache::IsHaveMainUI() const {
    HOOK_RETURN(this);
    auto centre = Tol::inst().battleCenter;
    return centre && centre->m_battlePanelMono && centre->m_battlePanelMono->battleMainMono;
}

Ref<BattleHitNum> BattleCache::GetBattleHitNum() {
    HOOK_RETURN(this);
    auto& pools = SG::PoolTools::Instance();
    if (!pools.PoolIsInited(HitNumPool)) pools.InitPool(HitNumPool, 5, SG::PoolInflationType::INCREMENT);
    auto object = pools.GetObjectFromPool(HitNumPool, true, 0);
    return object ? &object->GetOrAdd<BattleHitNum>() : nullptr;
}

void BattleCache::ReturnBattleHitNum(BattleHitNum* hitNum) {
    HOOK(this, hitNum);
    if (hitNum) SG::PoolTools::Instance().ReturnObjectToPool(&hitNum->Owner());
}

void BattleCache::RemoveBattleHitNum() {
    HOOK(this);
    SG::PoolTools::Instance().Remove(HitNumPool);
}
