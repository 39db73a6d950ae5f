// Shows what the player's boxes held, one card after the other, then hands the whole list to the reward manager. After
// "skip" only weapons and special items get a card.
#pragma once
#include "game/screens/rewards/RewardManager.h"
#include "game/ui/kit/Screen.h"

class ItemShowNormalMono;
class ItemShowWeaponMono;

WIDGET_MAP(OpenboxshowpanelNode, "OpenBoxShowPanel", ItemShow_NormalParent, ItemShow_WeaponParent, btn_nextshow,
           btn_skip, ui_eff_open1, ui_eff_open2, ui_eff_open3, obj_open);

class OpenBoxShowPanelMono : public Screen<OpenBoxShowPanelMono, OpenboxshowpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "OpenBoxShowPanel", .layer = GUILayerType::Popup};

    using Screen::DemandOpen;
    void DemandOpen(Ptr<Tolvan::W5::Net::Request> request);
    void InitOther();
    void ShowEffOpen();
    Routine OpenEnd(float wait);

    void ClickShowNext();
    Ptr<BaseData> GetNext(); // moves `singleshowindex` to the next item that gets a card; null if there is none
    void WeaponShowEff();
    void NormalShowEff();
    void ClickSkipShow();
    void CallPlayEnd();
    void ShowFinish();
    void PlayFinalEnd();

    using Screen::CloseThis;
    void CloseThis() override; // the back key
    std::vector<std::string> PreloadAssets() const override;
    void PreloadAssetComplete() override;
    void RegisterCallBack() override;
    void OnOpening() override;

    ViewItems finishlist;
    int openEffInex = 0; // 1 if there is something of five stars, 2 if there is a weapon
    std::array<UINode, 3> eff_open;
    int singleshowindex = 0;
    bool m_allSkip = false;
    Ref<ItemShowNormalMono> ItemShow_Normal;
    Ref<ItemShowWeaponMono> ItemShow_Weapon;

private:
    RoutineHandle opening_;
    bool ended_ = false;
};
