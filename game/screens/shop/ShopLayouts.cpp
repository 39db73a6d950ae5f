// Layouts for shops and draws that no screen of the client opens. They are there for scripts, which find their widgets
// by name.
#include "game/ui/kit/BaseNode.h"
#include "game/ui/kit/GUIScreenBaseMono.h"

// A shop with its tabs, its time and three lists, and a screen that does nothing of its own.
WIDGET_MAP(ShoppanelNode, "ShopPanel", leftBtnGroup_Parent, lbl_openTime, ScrollView_Shop, Grid_Shop,
           ScrollView_Recharge, Grid_Recharge, ScrollView_RechargeSpeical, Group_RechargeSpecial);
class ShopPanelMono : public GUIScreenBaseMono {};
CLASS(ShopPanelMono, Base<GUIScreenBaseMono>);

// A button that buys.
WIDGET_MAP(ShopbuyitemNode, "ShopBuyItem", spr_btn_bg, spr_good_buy_icon, lbl_good_buy, lbl_buy_describe);

// One draw box as a card, with room for its buttons.
WIDGET_MAP(BoxshopitemNode, "BoxShopItem", Content, good_Info, spr_poster, lbl_good_type, lbl_good_describe, lbl_time,
           lbl_titile_shadow, lbl_titile, obj_BuyItemContent, lbl_good_describebottom);

// A draw that can be kept or drawn again.
WIDGET_MAP(RerollresultpanelNode, "RerollResultPanel", btn_ok, btn_reroll, lbl_times, equipItemGrid, MoreScrollView);
