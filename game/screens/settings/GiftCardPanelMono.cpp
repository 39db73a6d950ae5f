// A coupon of the publishing platform. `GamePotSDK` reports the result, and closes this popup after a success.
#include "engine/ui/widgets/InputField.h"
#include "game/facade/CommonWords.h"
#include "game/platform/channels/GamePotSDK.h"
#include "game/ui/kit/Screen.h"

WIDGET_MAP(GiftcardpanelNode, "GiftCardPanel", btn_hidecode, btn_docode, inp_codeinput, obj_codeexboard,
           lbl_waitcodetext, lbl_codenum);

class GiftCardPanelMono : public Screen<GiftCardPanelMono, GiftcardpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "GiftCardPanel", .layer = GUILayerType::Popup};

    void Start() override {
        HOOK(this);
        n.inp_codeinput.text("");
        n.inp_codeinput.InputField()->onEnter.Add({this, [this](const std::string&) { ClickSendCode(); }});
        n.inp_codeinput.InputField()->Edit();
        n.obj_codeexboard.show();
        n.lbl_waitcodetext.text(words::WriteHere);
        n.btn_docode.click([this] { ClickSendCode(); });
        n.btn_hidecode.click([this] { CloseThis(); });
    }

    void ClickSendCode() {
        HOOK(this);
        if (const std::string code = n.inp_codeinput.text(); !code.empty()) GamePotSDK::Instance()->couponSubmit(code);
    }
};
SCREEN(GiftCardPanelMono);
