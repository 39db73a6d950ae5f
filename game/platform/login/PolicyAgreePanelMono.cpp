// Asks for agreement to the terms and the privacy policy, in editions whose channel has no dialog for that.
#include "game/data/GamePlayerInfomation.h"
#include "game/facade/CommonWords.h"
#include "game/platform/login/LoginManager.h"
#include "game/platform/login/WebViewUIShow.h"
#include "game/ui/kit/Screen.h"

WIDGET_MAP(PolicyagreepanelNode, "PolicyAgreePanel", mask, SelectPanel, SelectNo, lbl_policy_left, lbl_policy_right,
           btn_yes, btn_no, btn_restart);

class PolicyAgreePanelMono : public Screen<PolicyAgreePanelMono, PolicyagreepanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "PolicyAgreePanel", .layer = GUILayerType::Popup};

    void Start() override {
        HOOK(this);
        n.SelectPanel.show();
        n.lbl_policy_left.text(words::Terms);
        n.lbl_policy_right.text(words::Privacy);
    }

    void RegisterCallBack() override {
        HOOK(this);
        Screen::RegisterCallBack();
        n.lbl_policy_left.click([this] { OnClickPolicyLeft(); });
        n.lbl_policy_right.click([this] { OnClickPolicyRight(); });
        n.btn_yes.click([this] { OnClickYes(); });
        n.btn_no.click([this] { OnClickNo(); });
        n.btn_restart.click([this] { OnClickRestart(); });
    }

    void OnClickPolicyLeft() {
        HOOK(this);
        WebViewUIShow::ShowTermWeb();
    }

    void OnClickPolicyRight() {
        HOOK(this);
        WebViewUIShow::ShowPrivatePolicyWeb();
    }

    void OnClickYes() {
        HOOK(this);
        GamePlayerInfomation::SetIsGameAgreed(true);
        CloseThis();
        LoginManager::Instance()->HideGameLoginUI();
    }

    void OnClickNo() {
        HOOK(this);
        GamePlayerInfomation::SetIsGameAgreed(false);
        n.SelectNo.show();
        n.SelectPanel.hide();
    }

    void OnClickRestart() {
        HOOK(this);
        Tol::GameRestart();
    }
};
SCREEN(PolicyAgreePanelMono);
