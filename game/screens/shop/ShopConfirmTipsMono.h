// Asks how many: of an article to buy, or of a mark to take apart. It sends the request and closes; whoever opened it
// handles the answer.
#pragma once
#include "game/ui/kit/Screen.h"

struct ShopcommodityData;
struct StigmataData;

namespace engine {
class Slider;
}

WIDGET_MAP(ShopconfirmtipsNode, "ShopConfirmTips", mask, btn_close, btn_ok, lbl_ok, equipItemParent, lbl_shopName,
           spr_coinIcon, lbl_upTips, lbl_downTips, lbl_cost, lbl_goodsNum, Slider, btn_down, btn_up, lbl_max, panel,
           Background, FillArea, Fill, HandleSlideArea, Handle);

class ShopConfirmTipsMono : public Screen<ShopConfirmTipsMono, ShopconfirmtipsNode> {
public:
    static constexpr ScreenInfo Info{.asset = "ShopConfirmTips", .layer = GUILayerType::Popup};

    void SetShopDetails(int shopId, Ptr<ShopcommodityData> article, int remaining); // below 1 means no limit
    void SetMrkSplitDetails(int stigmataId);
    void Start() override;

    int m_shopId = 0;
    Ptr<ShopcommodityData> m_shopcommodityData;
    Ptr<StigmataData> m_stigmata;
    int m_getItemID = 0, m_getPrice = 0; // what one mark gives, or what one article costs
    Ref<engine::Slider> m_silder;
    int m_max = 0, m_currentCount = 1;

private:
    void Offer(int item, int shownCount, Action<> ok);
    void SetCount(int count);
};
