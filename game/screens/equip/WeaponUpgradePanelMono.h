// Raises the skill of the weapon DataCache::m_currentWeaponId by one level, or resets it to the first and refunds
// what the others have cost. Either way the player can browse the skill's levels.
#pragma once
#include "game/ui/kit/Screen.h"

class WeaponInfo;
struct WeaponData;

namespace gear {
struct Cost;
}

WIDGET_MAP(WeaponupgradepanelNode, "WeaponUpgradePanel", lbl_title, lbl_downTitle, btn_up, lbl_up, btn_close,
           obj_showLevel, lbl_currentLevel, lbl_nextLevel, spr_goldCost, lbl_goldCost, lbl_requiredLevel, maxTip,
           materialGrid, btn_left, btn_right, lbl_skillName, lbl_skillLevel, lbl_skillDesc, spr_fake, spr_true,
           spr_fakeweaponmask, spr_trueweaponmask, obj_deveffect_ray, ui_eff_develop, ui_eff_develop_line,
           ui_eff_develop_show, obj_cost, spr_weapon, mask, obj_arrow, forgemiddle, ScrollView, ScrollView_1,
           ui_eff_weaponLight_parent);

class WeaponUpgradePanelMono : public Screen<WeaponUpgradePanelMono, WeaponupgradepanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "WeaponUpgradePanel", .layer = GUILayerType::Popup};
    enum { Upgrade, Reset };

    void RegisterCallBack() override;
    void Preload() override;
    void Check(); // reads the weapon
    std::vector<std::string> PreloadAssets() const override;
    void PreloadAssetComplete() override;
    void OnOpening() override;
    void CloseUpgradeWeapon();

    // ---- the step and its price
    void RefreshUpgradeBoard();
    void CheckBtnState();
    void ConfigMatGrid();
    void RefreshMaterial();           // the cost of the next level
    void RefreshMaterial_Downgrade(); // what a reset refunds

    // ---- the skill's levels
    void ShowSkillDetail();
    void OnClickLeft();
    void OnClickRight();

    void ClickUpgradeWeapon();
    void UpgradeBack();
    void Play();
    Routine PlayLine();
    void ClickQuitForge(); // hides the picture of the strengthened weapon
    void ClickDowngradeWeapon();
    void OnUpgradeResetCallback(Ptr<Tolvan::W5::Net::Request> request);

    Ptr<WeaponInfo> m_weaponInfo;
    Ptr<WeaponData> m_weaponData;
    OrderedMap<int, int> m_weaponwslv; // by skill level - 1: the weapon level needed to go beyond it
    int m_maxSlv = 0;
    int m_currentSlv = 0; // the level on display
    int ui_type = Upgrade;

private:
    gear::Cost CostFrom(int skillLevel) const;
    bool AtMaximum() const;

    bool prepared_ = false;
    RoutineHandle playing_;
};
