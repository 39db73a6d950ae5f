// The ways to stronger heroes, and which hero each of them leads to.
#include "game/screens/settings/SysSettingPanelMono.h"

#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/ui/stack/GUIScreenManager.h"

#include <algorithm>

namespace {
using Tolvan::W5::Common::HeroState, Tolvan::W5::Common::ItemGroup;

constexpr const char *LevelTabOfHero = "{0}*3", *EquipmentTab = "4";

// Makes the first hero who would gain the current one, or else the first of all. 0 for a player without heroes.
int ChooseHero(bool (*wouldGain)(const HeroInfo&)) {
    int chosen = 0;
    for (auto& [id, hero] : DataCenter::Instance()->Heros) {
        if (hero->State != HeroState::Opened) continue;
        const bool gains = wouldGain(*hero);
        if (gains || !chosen) chosen = hero->Id;
        if (gains) break;
    }
    if (chosen) Tol::inst().dataCache->m_currentHeroId = chosen;
    return chosen;
}

const ActorbreachData* BreachOf(const HeroInfo& hero) {
    if (auto rows = Tol::inst().GetExcelDic<ActorbreachData>())
        for (auto& [id, row] : *rows)
            if (row->actorId == hero.Id && row->breachLevel == hero.Star) return row.get();
    return nullptr;
}

bool CanLevelUp(const HeroInfo& hero) {
    auto* row = BreachOf(hero);
    return row && hero.Level < row->maxLevel;
}

bool HasBetterEquipment(const HeroInfo& hero) {
    struct Candidate {
        const EquipInfo* piece;
        const EquipmentData* row;
    };
    const EquipDic& pieces = DataCenter::Instance()->Equips;
    std::vector<Candidate> candidates;
    for (auto& [id, piece] : pieces)
        if (auto* row = Tol::inst().dataManager.Find<EquipmentData>(piece->EquipmentId))
            if ((piece->HeroId == 0 || piece->HeroId == hero.Id) && (*row)->demandLevel <= hero.Level)
                candidates.push_back({piece.get(), row->get()});
    std::ranges::stable_sort(candidates, {}, [](auto& one) { return std::pair(one.row->order, -one.piece->Level); });

    const std::string wornByType[] = {hero.Belt, hero.Armor, hero.Emblem};
    for (int type = 0; type < std::ssize(wornByType); ++type) {
        const auto best = std::ranges::find(candidates, type, [](auto& one) { return one.row->type; });
        if (best == candidates.end()) continue;
        const auto worn = pieces.find(wornByType[type]);
        if (worn == pieces.end() || best->piece->EquipmentId != worn->second->EquipmentId ||
            best->piece->Level > worn->second->Level)
            return true;
    }
    return false;
}

bool CanTakeStigma(const HeroInfo& hero) {
    auto& items = DataCenter::Instance()->ItemCache;
    const auto owned = items.find(ItemGroup::Stigmata);
    auto* row = BreachOf(hero);
    if (!row || owned == items.end()) return false;
    bool ownsOne = false;
    for (auto& [id, item] : owned->second) ownsOne |= item->Count > 0;
    for (int hole = 0; ownsOne && hole < row->stigmataNum; ++hole)
        if (!hero.StigmataInfo.IsStigmataPlugIn(hole)) return true;
    return false;
}

bool CanRaiseWeaponSkill(const HeroInfo& hero) {
    const auto& weapon = hero.WeaponInfomation;
    auto& row = Tol::inst().GetExcelData<WeaponData>(hero.Weapon);
    if (!weapon || !row) return false;
    for (auto [skillLevel, weaponLevel] : BaseData::SplitToInt32List(row->MaxWeaponSkillLevel, '|'))
        if (weaponLevel == weapon->Level && skillLevel >= weapon->SkillLevel) return true;
    return false;
}

// In place of all that is open.
void TurnTo(const std::string& name, const std::string& param = "") {
    auto demand = [param](Ref<GUIScreen> screen) {
        if (screen && !param.empty()) screen->DemandOpen(param);
    };
    GUIScreenManager::ShowScreen(name, demand, nullptr, true);
}
} // namespace

void SysSettingPanelMono::ClickTurnTo1() {
    HOOK(this);
    if (const int hero = ChooseHero(CanLevelUp)) TurnTo("HeroPanel", Format(LevelTabOfHero, hero));
}

void SysSettingPanelMono::ClickTurnTo2() {
    HOOK(this);
    if (ChooseHero(HasBetterEquipment)) TurnTo("HeroPanel");
}

void SysSettingPanelMono::ClickTurnTo3() {
    HOOK(this);
    if (ChooseHero(CanTakeStigma)) TurnTo("HeroPanel");
}

void SysSettingPanelMono::ClickTurnTo4() {
    HOOK(this);
    if (ChooseHero(CanRaiseWeaponSkill)) TurnTo("WeaponPanel");
}

void SysSettingPanelMono::ClickTurnTo5() {
    HOOK(this);
    TurnTo("WarehousePanel", EquipmentTab);
}

void SysSettingPanelMono::ClickTurnTo6() {
    HOOK(this);
    TurnTo("EquipDevPanel");
}

void SysSettingPanelMono::ClickTurnTo7() {
    HOOK(this);
    TurnTo("BoxShopPanel");
}
