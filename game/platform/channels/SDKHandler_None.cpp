// For editions without a channel. Players have the game's own accounts, or play as guests, and can link a provider's.
#include "game/platform/channels/PlainChannel.h"

#include "game/data/GamePlayerInfomation.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/core/MadeSingleton.h"
#include "game/net/web/HttpRequest.h"
#include "game/net/web/Responses.h"
#include "game/net/web/ServerConst.h"
#include "game/platform/AndroidEscape.h"
#include "game/platform/GameSetting.h"
#include "game/platform/channels/GoogleSDK.h"
#include "game/platform/channels/SDKManager.h"
#include "game/platform/login/ConnectLoginMono.h"
#include "game/platform/login/LoginManager.h"
#include "game/platform/login/LoginSavedUsersInfo.h"
#include "game/platform/login/WebViewUIShow.h"
#include "game/platform/stores/PayFailure.h"
#include "game/ui/stack/GUIScreenManager.h"

static constexpr int AccountLinked = 80310208; // a word's id

class SDKHandler_None : public PlainChannel<SDKHandler_None> {
public:
    bool IsBillingSupported() const override {
        HOOK_RETURN(this);
        return false;
    }

    bool isShowAgree() const override {
        HOOK_RETURN(this);
        return Tol::BuildRetailConfirm(BuildRetail::Japan);
    }

    void Init() override {
        HOOK(this);
        Listen<&SDKHandler_None::OnGetLoginToken>(this, ServerConst::API_Login);
        Listen<&SDKHandler_None::OnGuestToken>(this, ServerConst::API_account_anon);
        Listen<&SDKHandler_None::OnBind>(this, ServerConst::API_Bind);
    }

    void Login() override {
        HOOK(this);
        if (LoginManager::isThirtyLogin()) {
            GUIScreenManager::ShowScreen("ThirtyLoginPanel");
            return;
        }
        GUIScreenManager::ShowScreen(ConnectLoginMono::Info.asset, [](Ref<GUIScreen> screen) {
            dynamic_cast<ConnectLoginMono&>(*screen).CheckShowAutoLoginUI();
        });
    }

    void LogOut(bool changeAccount) override {
        HOOK(this, changeAccount);
        if (LoginManager::isThirtyLogin()) {
            MadeSingleton<GoogleSDK>().SignOut();
            LoginSavedUsersInfo::Instance()->Remove(Uid());
            GamePlayerInfomation::SetLast_SaveLoginInfo(nullptr);
        }
        Tol::GameLogout(changeAccount);
    }

    void ShowUserCenter() override {
        HOOK(this);
        if (!LoginManager::isOfficialLoginUI()) return;
        if (LoginManager::Instance()->UserInfo->isGuest)
            WebViewUIShow::ShowBindingWeb();
        else
            WebViewUIShow::ShowUserinfoWeb();
    }

    void Charge(const std::string& productID, const Value& extra) override {
        HOOK(this, productID, extra);
        PayFailed(PayFailure::NotStarted, "SDKHandler_None IAP is not supported on this device");
    }

    void ShowExitDialog() override {
        HOOK(this);
        AndroidEscape::ShowExitAlert();
    }

    void ShowAgree() override {
        HOOK(this);
        GUIScreenManager::ShowScreen("PolicyAgreePanel");
    }

    // ---- the web API's replies

    void OnGetLoginToken(WebRequest request) {
        HOOK(this, request);
        Response_GetLoginToken reply;
        if (!IsGranted(request, reply)) {
            if (!request->isError()) OfferTheForm();
            return;
        }
        Save(reply);
        if (reply.RealName) return LoginManager::Instance()->LoginGameServer();
        WebViewUIShow::ShowBindRealNameWeb([](auto) { LoginManager::Instance()->HideGameLoginUI(); });
    }

    void OnGuestToken(WebRequest request) {
        HOOK(this, request);
        auto login = LoginManager::Instance();
        Response_Account_Anon reply;
        if (request->isError()) return login->HideGameLoginUI();
        if (!engine::FromJson(request->text(), reply) || (reply.Status == 0 && reply.Token.empty()))
            return LoginUnreadable();
        if (reply.Status != 0) return Refused(reply.Status, reply.Desc);
        login->isFacebookLink = login->isGoogleLink = login->isGameCenterLink = false;
        login->SaveLoginToken(std::to_string(reply.UserId), reply.Token, reply.First, true, SDKLoginType::GUEST);
        login->LoginGameServer();
    }

    void OnBind(WebRequest request) {
        HOOK(this, request);
        Response_API_BIND reply;
        const bool read = !request->isError() && engine::FromJson(request->text(), reply);
        if (read && reply.Status != 0) {
            Refused(reply.Status, reply.Desc);
        } else if (read) {
            Save(reply);
            Tol::inst().TipsText(AccountLinked);
        }
        Tol::inst().Notify(NotifyConst::UI_REFRESH);
    }

private:
    // Called after a refused login. If the form is open, it stays open. If a remembered account has logged in without
    // it, this returns to the gate, and the next touch opens the form instead of trying the same again.
    static void OfferTheForm() {
        const auto screen = GUIScreenManager::GetScreenFromName(ConnectLoginMono::Info.asset);
        const auto* form = dynamic_cast<ConnectLoginMono*>(screen.get());
        const bool asks = form && form->UIMode() != ConnectLoginMono::LoginUIMode::AutoLogin;
        if (asks || !LoginManager::isOfficialLoginUI()) return;
        LoginManager::Instance()->SetNextForceShowLoginUI();
        LoginManager::Instance()->HideGameLoginUI();
    }

    static void Save(const auto& reply) {
        auto login = LoginManager::Instance();
        login->isFacebookLink = reply.BindFacebook;
        login->isGoogleLink = reply.BindGoogle;
        login->isGameCenterLink = reply.BindGameCenter;
        if (reply.Token.empty()) return; // a link may leave the login unchanged
        login->SaveLoginToken(std::to_string(reply.UserId), reply.Token, reply.First, false,
                              SDKManager::GetSDKLoginType(reply.method));
    }

    static void Refused(int status, const std::string& desc) {
        LogRefusal(status, desc);
        Tol::inst().TipsText(status);
    }
};
CLASS(SDKHandler_None, Base<SDKHandler_Web>);
