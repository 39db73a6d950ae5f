#include "game/battle/director/BattleCache.h"

#include "engine/io/Preferences.h"
#include "game/battle/board/NodeManager.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/effects/SkillEffCache.h"
#include "game/battle/effects/SkillEffects.h"
#include "game/battle/effects/SkillTexts.h"
#include "game/battle/hud/BattleHitNum.h"
#include "game/battle/hud/BattlePanelMono.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/BattleCenter.h"
#include "game/battle/view/TerrainMono.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/config/rows/StoryRows.h"
#include "game/data/DataCenter.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/utils/TemplatePools.h"
#include "game/net/wire/Enumerations.h"

#include <algorithm>
#include <cmath>

CLASS(BattleCache, engine::Kept<BattleCache::Private>, KEEPS(BattleCache, SendInfoKey, m_skillEffCacheDic),
      Call<&BattleCache::Inst>, Call<&BattleCache::Round>, Call<&BattleCache::actGroup>, Call<&BattleCache::isActing>,
      Call<&BattleCache::SetisActing>, Call<&BattleCache::Winner>, Call<&BattleCache::IsMainBoss>,
      Call<&BattleCache::IsCVC>, Call<&BattleCache::GetTerrainNews>, Member<&BattleCache::m_halfRound>,
      Member<&BattleCache::AutoType>, Member<&BattleCache::TotalRound>, Member<&BattleCache::IsBattleEnd>,
      Member<&BattleCache::IsSkillTime>, Member<&BattleCache::IsReadyUniqueSkill>, Member<&BattleCache::m_terrainClick>,
      Member<&BattleCache::m_checkBattleEndResult>, Member<&BattleCache::m_checkBattleEndWinGroup>);

namespace {
constexpr const char* HitNumPool = "HitNum";
enum { OwnModel = 0, FirstModelOfTarget = 1, ModelOfRaider = 2 }; // an actor show's `stateIds`

// The parts of a model's name.
struct Model {
    Ptr<ActorshowData> show;
    int resources = 0, weaponId = 0;

    explicit Model(int actorID) {
        auto& actor = Tol::inst().GetExcelData<ActorData>(actorID);
        if (actor) show = Tol::inst().GetExcelData<ActorshowData>(actor->actorShowId);
        if (!show) return;
        weaponId = engine::ToInt(actor->weaponId.substr(0, actor->weaponId.find('*')));
        resources = show->resources;
        if (actor->IsHero()) Wear(show->fashionID);
    }
    void Wear(int fashionId) {
        if (auto& outfit = Tol::inst().GetExcelData<FashionData>(fashionId)) resources = outfit->resources;
    }
    std::string Name() const {
        if (!show) return "";
        auto& weapon = Tol::inst().GetExcelData<WeaponData>(weaponId);
        return Format("{0}_{1}_{2}", show->roleBefore, resources, weapon ? weapon->code : 0);
    }
};

void AddName(const std::string& name, std::vector<std::string>& names) {
    if (!name.empty() && !std::ranges::count(names, name)) names.push_back(name);
}

void AddSound(int id, std::vector<std::string>& names) {
    if (auto& sound = Tol::inst().GetExcelData<SoundData>(id)) AddName(sound->cn, names);
}

// None of a text that can't be read. That is logged, and the show's own reading fails the same way.
std::vector<SkillShowEvent> EventsOf(const SkillshowData& show, const std::string& text) {
    try {
        return Extension::ToSkillShowEvents(show.id, text);
    } catch (const std::exception&) { return {}; }
}
} // namespace

// Not the battle's own: scripts ask for ranges at any time.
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

// ---- names of assets

std::string BattleCache::GetModelName(int actorID, RoleNews* raider, RoleNews* target) const {
    HOOK_RETURN(this, actorID, raider, target);
    Model model(actorID);
    const int state = model.show ? model.show->stateIds : OwnModel;
    if (state == ModelOfRaider && raider && !raider->modelName.empty()) {
        if (target) target->ChangeFashion(raider->fashion);
        return raider->modelName;
    }
    if (state == FirstModelOfTarget && target) {
        if (!target->m_initModelName.empty()) return target->m_initModelName;
        if (auto& hero = target->m_HeroInfo) {
            if (hero->WeaponInfomation && hero->WeaponInfomation->Id > 0) model.weaponId = hero->WeaponInfomation->Id;
            if (hero->FashionId > 0) model.Wear(hero->FashionId);
        }
    }
    return model.Name();
}

std::string BattleCache::GetModelName(int actorID, const HeroInfo* heroInfo, RoleNews* rolenews) const {
    HOOK_RETURN(this, actorID, heroInfo, rolenews);
    if (rolenews) return rolenews->modelName;
    Model model(actorID);
    if (heroInfo) {
        model.Wear(heroInfo->FashionId);
        model.weaponId = heroInfo->Weapon;
    }
    return model.Name();
}

void BattleCache::CheckSkillEffRes(const std::vector<int>& skillEffIds, std::vector<std::string>& resNames) const {
    HOOK(this, skillEffIds, engine::hook::Out(resNames));
    for (int id : skillEffIds) CheckSkillEffRes(id, resNames);
}

void BattleCache::CheckSkillEffRes(int skillEffId, std::vector<std::string>& resNames) const {
    HOOK(this, skillEffId, engine::hook::Out(resNames));
    auto& effect = Tol::inst().GetExcelData<SkilleffData>(skillEffId);
    if (!effect) return;
    if (effect->skillShowId < 1) return engine::LogError("Error: {0} is not contains skillShowId", skillEffId);
    auto& show = Tol::inst().GetExcelData<SkillshowData>(effect->skillShowId);
    if (!show) return;
    for (auto& event : EventsOf(*show, show->sound)) AddSound(event.Param_int0, resNames);
    for (auto& [_, id] : BaseData::SplitToInt32List(show->skillsound, '|')) AddSound(id, resNames);
    for (auto& event : EventsOf(*show, show->effEventGroup))
        if (event.eventType == SkillShowEvent::EffOnTargets || event.eventType == SkillShowEvent::EffOnRaider)
            CheckEffId(event.Param_int0, resNames);
    if (show->ActorSound > 0) AddSound(show->ActorSound, resNames);
    CheckEffId(show->atkEffId, resNames);
}

void BattleCache::CheckEffId(int effId, std::vector<std::string>& resNames) const {
    HOOK(this, effId, engine::hook::Out(resNames));
    if (auto& row = Tol::inst().dataManager.TryGet<EffData>(effId)) AddName(row->effModel, resNames);
}
