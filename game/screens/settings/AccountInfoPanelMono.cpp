// Two buttons that link an outside account. Only scripts and the tables' jumps open it.
#include "game/facade/CommonWords.h"
#include "game/platform/login/LoginManager.h"
#include "game/ui/kit/Screen.h"

WIDGET_MAP(AccountinfopanelNode, "AccountInfoPanel", btn_facebook, btn_google, lbl_facebook, lbl_google,
           obj_codeexboard, btn_docode, btn_hidecode);

class AccountInfoPanelMono : public Screen<AccountInfoPanelMono, AccountinfopanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "AccountInfoPanel", .layer = GUILayerType::Popup};

    void Start() override {
        HOOK(this);
        n.lbl_facebook.text(words::Facebook);
        n.lbl_google.text(words::Google);
        for (auto* link : {&n.btn_facebook, &n.btn_google})
            link->click([] { LoginManager::Instance()->ThirtySDKLink(); });
        for (auto* wayOut : {&n.btn_docode, &n.btn_hidecode}) wayOut->click([this] { CloseThis(); });
    }
};
SCREEN(AccountInfoPanelMono);
