// The shop that sells draws: a tab for each kind of box, with its poster and a button for each way to pay. It also
// handles the answers when the draw result, which lies above it, keeps a draw or repeats it.
#pragma once
#include "game/config/KnownIds.h"
#include "game/ui/kit/Screen.h"

struct ShopcommodityData;

namespace Tolvan::W5::Common {
struct ProtoShop;
}

WIDGET_MAP(BoxshoppanelNode, "BoxShopPanel", leftBtnGrid, btn_detail, spr_poster, spr_promotionalPic, raw_cutscene,
           lbl_titile, lbl_time, lbl_video_describe, lbl_message, obj_BuyItemContent, btn_openBox, spr_bg, frame,
           spr_video_mask, spr_video_label, obj_message, cloneText1, cloneText2, cloneText3, cloneText4, cloneText5,
           cloneText6, LeftScrollView, boxinfo, spr_buyItem_bg, leftBtnGroup_Parent, bottom, point_supply,
           lbl_supplyBoxNum);
WIDGET_MAP(BoxshopbuybtnNode, "BoxShopBuyBtn", spr_btn_bg, obj_price, spr_good_buy_icon, lbl_good_buy, lbl_priceDesc,
           lbl_buy_describe);

class BoxShopMonoNew : public Screen<BoxShopMonoNew, BoxshoppanelNode> {
public:
    using ProtoShop = Tolvan::W5::Common::ProtoShop;
    using Request = Tolvan::W5::Net::Request;
    static constexpr ScreenInfo Info{.asset = "BoxShopPanel", .title = 80260001, .background = "BACKGROUND_NONE"};
    static constexpr int l_zyID = items::ParcelKey;
    static constexpr float buybtnspaceing_2 = 107, buybtnspaceing_3 = 13.6f;

    struct BuyDetail {
        Ptr<ProtoShop> ShopData;
        int Itemindex = 0; // for scripts
        Ptr<::ShopcommodityData> ShopcommodityData;
        using Members = MEMBERS(BuyDetail, ShopData, Itemindex, ShopcommodityData);
    };

    // ---- tabs
    void DemandOpen(const std::string& param) override; // the id of a shop
    void RefreshUI();
    std::vector<Ptr<ProtoShop>> GetShopList(bool isReGet);
    void RefreshShopContents();
    void RefreshBoxIndex();
    void OnClickShopItem(SceneObject& tab);
    void ShowShopItemWidget(SceneObject& tab);

    // ---- the moving poster. All cutscenes share one camera, so end this one before playing another.
    void ShowCutScene(const std::string& name);
    void DestoryCutscene();
    Routine HideLoading();

    // ---- buying
    void ConfigBuyItemContents(SceneObject& tab);
    void OnClickBuyBox(BuyDetail detail);
    void SendBuyBox();
    void OnClickFree();
    void OnShoppingCallback(Ptr<Request> request);
    void DestroyKeyCallback(Ptr<Request> request);

    void OnClickItemDetail();
    void OnClickOpenBoxPanel();
    void OnClickClose() override;
    void Scroll_cell_content(const Value::List& args);

    std::vector<std::string> PreloadAssets() const override;
    void RegisterCallBack() override;
    void OnOpening() override;
    void OnUpdate() override;
    void OnRegainedTop() override;
    void OnClosing() override;
    void OnDestroy() override;

    int m_showShopID = -1, m_showShopID_old = -1; // when they differ, the next frame shows m_showShopID
    Ref<SceneObject> m_cutscene_Obj;
    BuyDetail clickshop;   // waits for the player's OK
    UINode m_ShopItemList; // holds the tabs
    std::vector<Ptr<ProtoShop>> boxshoplist;
    OrderedMap<int, Ref<SceneObject>> shopDic; // the tabs
    bool isLoadingAsset = false;

private:
    void PlayCutscene(SceneObject& cutscene);
    bool closing_ = false;
};
