// The choice between the two payment channels of the Chinese stores, which is saved on the device. It is opened with
// the id of an offer.
#include "game/config/rows/ShopRows.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/screens/rewards/Reveal.h"
#include "game/ui/kit/Screen.h"

WIDGET_MAP(PaypanelNode, "PayPanel", btn_pay, lbl_btnContent, btn_close, btn_vx, btn_zfb, spr_choose_vx, spr_choose_vx1,
           spr_choose_zfb, spr_choose_zfb1);

static constexpr int BuyFor = 80430503;

class PayPanelMono : public Screen<PayPanelMono, PaypanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "PayPanel", .layer = GUILayerType::Popup};

    Ptr<RechargeData> ChargeData;

    void DemandOpen(const std::string& param) override {
        HOOK(this, param);
        Screen::DemandOpen(param);
        if (int id = 0; engine::TryParse(param, id)) ChargeData = Tol::inst().GetExcelData<RechargeData>(id);
        if (ChargeData) n.lbl_btnContent.text(BuyFor, ChargeData->rice);
    }

    void Start() override {
        HOOK(this);
        n.btn_pay.click([this] { OnClickPay(); });
        n.btn_close.click([this] { CloseThis(); });
        reveal::Tap(n.btn_vx, [this] { OnClickVX(); });
        reveal::Tap(n.btn_zfb, [this] { OnClickZFB(); });
        if (GamePlayerInfomation::ChinaPayType() == ChinaPayType::WePay)
            OnClickVX();
        else
            OnClickZFB();
    }

    void OnClickVX() {
        HOOK(this);
        Choose(ChinaPayType::WePay);
    }

    void OnClickZFB() {
        HOOK(this);
        Choose(ChinaPayType::AliPay);
    }

    void OnClickPay() {
        HOOK(this);
        if (ChargeData) Tol::inst().Charge(ChargeData);
        CloseThis();
    }

private:
    void Choose(ChinaPayType channel) {
        GamePlayerInfomation::SetChinaPayType(channel);
        for (auto* mark : {&n.spr_choose_vx, &n.spr_choose_vx1}) mark->show(channel == ChinaPayType::WePay);
        for (auto* mark : {&n.spr_choose_zfb, &n.spr_choose_zfb1}) mark->show(channel != ChinaPayType::WePay);
    }
};
SCREEN(PayPanelMono, KEEPS(PayPanelMono, ChargeData));
