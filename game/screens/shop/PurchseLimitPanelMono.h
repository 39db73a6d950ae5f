// Before their first purchase, players of the Japanese edition say how old they are. The purchase then goes on.
#pragma once
#include "game/ui/kit/Screen.h"

WIDGET_MAP(PurchselimitpanelNode, "PurchseLimitPanel", btn_shop_limit_bg, btn_shop_limit_bg_2, btn_shop_limit_bg_3,
           btn_ok, obj_board, obj_limit, lbl_limit_des, lbl_title_1, lbl_title_2, lbl_title_3, lbl_des_1, lbl_des_2,
           lbl_des_3);

class PurchseLimitPanelMono : public Screen<PurchseLimitPanelMono, PurchselimitpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "PurchseLimitPanel", .layer = GUILayerType::Popup};

    void RegisterCallBack() override;
    void OnClickSelcet(int choice);
    void ClickConfirm();
    void OnAgreeBack();

    int m_select_index = 0;        // 1 to 3 once one is chosen
    Action<> OnSaveLimitSelection; // called once the server has saved it
};
