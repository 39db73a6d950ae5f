// The names under which the assets of units and skills are loaded.
#include "game/battle/director/BattleCache.h"
#include "game/battle/effects/SkillTexts.h"
#include "game/battle/units/RoleNews.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/config/rows/StoryRows.h"
#include "game/data/HeroInfo.h"
#include "game/facade/Tol.h"

#include <algorithm>

namespace {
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

// Empty for a text that can't be read. That is logged, and the show itself fails to read it in the same way.
std::vector<SkillShowEvent> EventsOf(const SkillshowData& show, const std::string& text) {
    try {
        return Extension::ToSkillShowEvents(show.id, text);
    } catch (const std::exception&) { return {}; }
}
} // namespace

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
