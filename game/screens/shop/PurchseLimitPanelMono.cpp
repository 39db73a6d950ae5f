#include "game/screens/shop/PurchseLimitPanelMono.h"

#include "game/config/rows/ShopRows.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/wire/OperationCode.h"
#include "game/ui/kit/UIEventListener.h"

SCREEN(PurchseLimitPanelMono, KEEPS(PurchseLimitPanelMono, m_select_index, OnSaveLimitSelection));

static constexpr int GrownUp = 3;

void PurchseLimitPanelMono::RegisterCallBack() {
    HOOK(this);
    Screen::RegisterCallBack();
    reply(OperationCode::SaveStepId, [this](auto) { OnAgreeBack(); });
    n.btn_ok.click([this] { ClickConfirm(); });
    const int limits = int(Tol::inst().AllRechargeLimits.size());
    n.btn_shop_limit_bg.show(limits >= 1).click([this] { OnClickSelcet(1); });
    n.btn_shop_limit_bg_2.show(limits >= 2).click([this] { OnClickSelcet(2); });
    n.btn_shop_limit_bg_3.click([this] { OnClickSelcet(GrownUp); });
    OnClickSelcet(0);
}

void PurchseLimitPanelMono::OnClickSelcet(int choice) {
    HOOK(this, UIEventListener::Clicked(), choice);
    m_select_index = choice;
    int number = 0;
    for (auto* button : {&n.btn_shop_limit_bg, &n.btn_shop_limit_bg_2, &n.btn_shop_limit_bg_3})
        button->sprite(++number == choice ? "shop_limit_bg_high" : "shop_limit_bg");
    n.btn_ok.grey(choice == 0);
}

void PurchseLimitPanelMono::ClickConfirm() {
    HOOK(this);
    if (m_select_index == 0) return;
    engine::LogInfo("Select: {0}", m_select_index);
    send::AgreeCharge(m_select_index == GrownUp ? -1
                                                : Tol::inst().AllRechargeLimits.at(size_t(m_select_index - 1))->age2);
}

void PurchseLimitPanelMono::OnAgreeBack() {
    HOOK(this);
    Tol::inst().GetRechargeLimit(); // players who haven't told their age have the limit of the youngest
    if (const auto goOn = std::exchange(OnSaveLimitSelection, nullptr)) goOn();
    CloseThis();
}
