// All weapons of one hero in a carousel. The one in the middle is described, and can be forged, equipped, strengthened
// or reset. The hero is DataCache::m_currentHeroId, unless the caller names another.
#pragma once
#include "game/ui/kit/Screen.h"

class MorloScrollSnap;
class TipsWeaponMono;
struct SysconfData;
struct WeaponData;

WIDGET_MAP(WeaponpanelNode, "WeaponPanel", obj_weaponscroll, obj_weapongrid, obj_weaponpt, spr_point, btn_left,
           btn_right, rightOther, tipsParent, lbl_weaponName, obj_lock, lbl_progress, spr_progress, lbl_lockTips,
           lbl_weaponTips, obj_unlock, lbl_unlockLv, lbl_expProgress, lbl_unlockTips, spr_expProgress, btn_downgrade,
           btn_remake, lbl_remake, btn_dev, lbl_dev, spr_material, obj_animmask, center, spr_point_active, obj_leftrp,
           obj_rightrp, rightStarGrid, spr_star_1, spr_star_2, spr_star_3, spr_star_4, spr_star_5, spr_star_6);
WIDGET_MAP(WeaponitemNode, "WeaponItem", obj_animwig, spr_w_s);

class WeaponPanelMono : public Screen<WeaponPanelMono, WeaponpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "WeaponPanel", .title = 80130048, .background = "uibg_homebackground1"};

    // ---- opening
    void DemandOpen(const std::string& param) override; // what DemandByID takes, optionally followed by "*weapon"
    void DemandByID(int id);                            // an index into the roster, or the id of a hero or a weapon
    Color BackgroundColorMask() const override;
    std::vector<std::string> PreloadAssets() const override;
    void Start() override;
    void PreloadAssetComplete() override;
    void Init(); // called by Start and PreloadAssetComplete; the later call builds the screen
    void AddTipsEnd(Ref<SceneObject> body);
    void OnClickClose() override;

    // ---- the carousel
    void ConfigWeaponWidget();
    void LayWeaponItem(SceneObject& item);
    void OnWeaponItemSnapCenter(Ref<SceneObject> item);
    void RefreshWP(); // dots and arrows
    void OnDragBegin();
    void OnClickLeft();
    void OnClickRight();
    void OnClickWeapon(SceneObject& item); // the one in the middle plays its animation
    void ScrollHide(const Value::List& args);

    // ---- the weapon in the middle
    void RefreshWeaponInfoBoard(SceneObject& item);
    void RefreshWpBtns();
    void OpenWeaponForgePanel(); // forges it
    void WeaponForgeBack(Ptr<Tolvan::W5::Net::Request> request);
    void OnCLickShowTurn(); // shows where to find its material
    void ClickSwitch();
    void ChangeWeaponBack();
    void OpenWeaponUpgradePanel();
    void OpenWeaponDownPanel();
    void UpgradeBack();
    void UFWeaponBack(); // refreshes it

    std::vector<Ptr<WeaponData>> weaponlist;
    Ptr<WeaponData> p_wdata; // the one described
    Ptr<SysconfData> scd;    // names the animation that a weapon plays when tapped
    Ref<TipsWeaponMono> m_tipsWeapon;
    int demandWeaponID = 0; // moves to the middle at the next layout; 0 is the one in the hero's hand
    int m_initCount = 0;
    int m_currentShowWeaponId = 0;

private:
    void ListWeapons();
    void AddFigure(SceneObject& item, const std::string& name);
    void Turn(int by);
    void ShowTips();
    void ShowForging();
    void ShowGrowth();
    void OpenSkillPopup(int mode);

    Ref<MorloScrollSnap> carousel_;
    int listedHero_ = 0;
    OrderedSet<int> withFigure_; // weapons whose figure is loaded or loading
};
