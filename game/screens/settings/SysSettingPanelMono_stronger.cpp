// The ways to stronger heroes, and which hero each of them leads to.
#include "game/screens/settings/SysSettingPanelMono.h"

#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/data/Growth.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/stack/GUIScreenManager.h"

namespace {
using Tolvan::W5::Common::HeroState;

constexpr const char *LevelTabOfHero = "{0}*3", *EquipmentTab = "4";

// Makes the first hero who would gain the current one, or else the first of all. 0 if the player has no heroes.
int ChooseHero(bool (*wouldGain)(const HeroInfo&)) {
    int chosen = 0;
    for (auto& [id, hero] : DataCenter::Instance()->Heros) {
        if (hero->State != HeroState::Opened) continue;
        const bool gains = wouldGain(*hero);
        if (gains || !chosen) chosen = hero->Id;
        if (gains) break;
    }
    if (chosen) Session().m_currentHeroId = chosen;
    return chosen;
}

// Replaces all open screens.
void TurnTo(const std::string& name, const std::string& param = "") {
    auto demand = [param](Ref<GUIScreen> screen) {
        if (screen && !param.empty()) screen->DemandOpen(param);
    };
    GUIScreenManager::ShowScreen(name, demand, nullptr, true);
}
} // namespace

void SysSettingPanelMono::ClickTurnTo1() {
    HOOK(this, UIEventListener::Clicked());
    if (const int hero = ChooseHero(growth::CanLevelUp)) TurnTo("HeroPanel", Format(LevelTabOfHero, hero));
}

void SysSettingPanelMono::ClickTurnTo2() {
    HOOK(this, UIEventListener::Clicked());
    if (ChooseHero(growth::HasBetterEquipment)) TurnTo("HeroPanel");
}

void SysSettingPanelMono::ClickTurnTo3() {
    HOOK(this, UIEventListener::Clicked());
    if (ChooseHero(growth::CanTakeMark)) TurnTo("HeroPanel");
}

void SysSettingPanelMono::ClickTurnTo4() {
    HOOK(this, UIEventListener::Clicked());
    if (ChooseHero(growth::CanRaiseWeaponSkill)) TurnTo("WeaponPanel");
}

void SysSettingPanelMono::ClickTurnTo5() {
    HOOK(this, UIEventListener::Clicked());
    TurnTo("WarehousePanel", EquipmentTab);
}

void SysSettingPanelMono::ClickTurnTo6() {
    HOOK(this, UIEventListener::Clicked());
    TurnTo("EquipDevPanel");
}

void SysSettingPanelMono::ClickTurnTo7() {
    HOOK(this, UIEventListener::Clicked());
    TurnTo("BoxShopPanel");
}
