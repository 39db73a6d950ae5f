// The shop: a tab for each shop that the server offers, except the draw boxes. A tab shows goods for the game's own
// currencies, or goods for real money. It is opened with a ShopType: "10" for crystals.
#pragma once
#include "game/ui/kit/Screen.h"

class LeftBtnGroupMono;
struct ShopcommodityData;
struct ShopData;

namespace Tolvan::W5::Common {
struct ProtoCharge;
struct ProtoShop;
} // namespace Tolvan::W5::Common

WIDGET_MAP(ShopnewpanelNode, "ShopNewPanel", leftBtnGroup_Parent, ScrollView_Shop, Grid_Shop, ScrollView_Recharge,
           Grid_Recharge, ScrollView_RechargeSpeical, Group_RechargeSpecial, spr_shopBg, spr_midLine, btn_refreshShop,
           obj_openTime, lbl_openTime, kr_tips, btn_krTips, right, ScrollbarVertical, ScrollbarVertical_1,
           ScrollbarVertical_2, goon);
WIDGET_MAP(ShopitemNode, "ShopItem", lbl_namelab, equipItemParent, lbl_goldCost, spr_good_type, lbl_progress, valueOff,
           lbl_valueOff, spr_dibg);
WIDGET_MAP(ShoprechargeitemNode, "ShopRechargeItem", spr_rechargeicon, spr_earn_icontype, lbl_earncount, lbl_content,
           lbl_earn_description, lbl_rechargeprice, spr_bonus_bg, lbl_rechargetab, cardTime, lbl_cardTime);
WIDGET_MAP(Shoprechargeitem_SpecialNode, "ShopRechargeItem_Special", spr_rechargeicon, lbl_earn_name,
           lbl_earn_description, lbl_rechargeprice, earn_Items_bg, lbl_timesShow, cardTime, lbl_cardTime);

class ShopNewPanelMono : public Screen<ShopNewPanelMono, ShopnewpanelNode> {
public:
    using ProtoCharge = Tolvan::W5::Common::ProtoCharge;
    using ProtoShop = Tolvan::W5::Common::ProtoShop;
    static constexpr ScreenInfo Info{.asset = "ShopNewPanel", .title = 80320016, .background = "uibg_task"};

    struct ShopItemDetail {
        int ItemIndex = 0;
        Ref<ShopitemNode> shopItemNode;
        Ptr<::ShopcommodityData> ShopcommodityData;
        int RecordNum = 0; // bought in this period
        using Members = MEMBERS(ShopItemDetail, ItemIndex, shopItemNode, ShopcommodityData, RecordNum);

        int LimitNum() const; // left to buy
        bool IsSellOut() const;
        bool IsHaveMax() const; // the player owns the maximum
    };

    // ---- tabs
    void DemandOpen(const std::string& param) override;
    void BtnGroupSetting();
    bool IsActivityShop(const ShopData& row) const;
    void OnClickShopType(int shopType);
    void OnClickBtn(Ref<SceneObject> tab);
    Routine ShowRefreshTime();
    Ptr<ProtoShop> CurrentShop() const; // null if there is none

    // ---- goods
    void ConfigShopContents();
    void SetItemInfo(ShopItemDetail detail);
    void ClickShopItem(ShopItemDetail detail);
    void OnShoppingCallback(Ptr<Tolvan::W5::Net::Request> request);
    void OnClickRefreshShop();
    void ConfirmOKRefresh();
    void OnRefreshShopBack();

    // ---- for real money
    void OnGetCharge();
    void RefreshUI_Recharge();
    std::vector<Ptr<ProtoCharge>> rechargelist() const;
    void SetRechargeItem(ShoprechargeitemNode& node, Ptr<ProtoCharge> charge);
    void SetRechargeSpeicalItem(Shoprechargeitem_SpecialNode& node, Ptr<ProtoCharge> charge);
    void ClickCharge(Ptr<ProtoCharge> charge);
    void ShowCharge(Ptr<ProtoCharge> charge);
    bool isMonthShopLimit(const RechargeData& offer) const;
    bool isSingleShopLimit(const RechargeData& offer) const;
    void OnClickKRTips();

    std::vector<std::string> PreloadAssets() const override;
    void PreloadAssetComplete() override;
    void RegisterCallBack() override;
    void OnClickClose() override;

    Ptr<ShopData> m_shopData; // of the current tab
    int m_firstType = 0;      // the kind of shop to select when the tabs are built
    std::vector<Ptr<ShopData>> l_shops;
    Ref<LeftBtnGroupMono> m_leftBtnGroup;
    UINode m_ShopItemList; // holds the cards of the goods

private:
    RoutineHandle countdown_;
    bool asksForNextPeriod_ = false; // the last period of the goods is over, and the next has been requested
};
