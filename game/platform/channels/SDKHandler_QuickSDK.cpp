// The edition of the aggregating channel, whose plug-in `QuickSDKManager` wraps. Payments start with an order from the
// web API.
#include "game/platform/channels/PlainChannel.h"

#include "engine/base/Strings.h"
#include "game/framework/core/MadeSingleton.h"
#include "game/net/web/HttpRequest.h"
#include "game/net/web/ProtocolGame_HttpRequest.h"
#include "game/net/web/ServerConst.h"
#include "game/platform/channels/QuickSDKManager.h"
#include "game/platform/login/LoginManager.h"
#include "game/platform/stores/PayFailure.h"

static constexpr const char* PayType = ServerConst::API_MARK_QuickSDKPay;

class SDKHandler_QuickSDK : public PlainChannel<SDKHandler_QuickSDK> {
public:
    std::string Uid() const override {
        HOOK_RETURN(this);
        return Sdk().onUserId();
    }

    std::string DefaultNickName() const override {
        HOOK_RETURN(this);
        return Sdk().UserInfo ? Sdk().UserInfo->userName : "";
    }

    bool isHasSDKExitUI() const override {
        HOOK_RETURN(this);
        return engine::Aggregator::Inst().isChannelHasExitDialog();
    }

    int Retail() const override {
        HOOK_RETURN(this);
        return Sdk().onChannelType();
    }

    void Init() override {
        HOOK(this);
        Sdk();
        Listen<&SDKHandler_QuickSDK::OnResponseQuickSDKLogin>(this, ServerConst::API_Login);
        Listen<&SDKHandler_QuickSDK::OnResponseCreateQuickSDKPayOrder>(this, ServerConst::API_Pay);
    }

    void Login() override {
        HOOK(this);
        Sdk().onLogin();
    }

    void LogOut(bool changeAccount) override {
        HOOK(this, changeAccount);
        Sdk().onLogout();
    }

    void ShowUserCenter() override {
        HOOK(this);
        Sdk().onEnterUserCenter();
    }

    void OnCreateRole() override {
        HOOK(this);
        Sdk().OnCreateRole();
    }

    void OnEnterGame() override {
        HOOK(this);
        Sdk().onEnterGame();
        Sdk().onShowToolbar();
    }

    void OnUpdateRoleInfo() override {
        HOOK(this);
        Sdk().onUpdateRoleInfo();
    }

    void ShowExitDialog() override {
        HOOK(this);
        Sdk().onExit();
    }

    void Charge(const std::string& productID, const Value& extra) override {
        HOOK(this, productID, extra);
        ProtocolGame_HttpRequest::V3_POST_Order_Create(engine::ToInt(productID), PayType);
    }

    // ---- the web API's replies

    void OnResponseQuickSDKLogin(WebRequest request) {
        HOOK(this, request);
        auto login = LoginManager::Instance();
        Response_QUICKSDK_Login reply;
        if (request->isError()) return login->HandleLoginFailed(request->error(), 0, true);
        if (!engine::FromJson(request->text(), reply)) return LoginUnreadable();
        if (reply.Status != 0) return login->HandleLoginFailed(reply.Desc, reply.Status, true);
        Sdk().SetGameRoleInfo(reply.GameRoleInfo);
        login->SaveLoginToken(std::to_string(reply.UserId), reply.Token, reply.First, false, SDKLoginType::QUICKSDK);
        login->LoginGameServer();
        Sdk().CallFunctionRealName();
    }

    void OnResponseCreateQuickSDKPayOrder(WebRequest request) {
        HOOK(this, request);
        const std::string prefix = "QuickSDK Pay Ordeer Errocode : ";
        if (request->isError()) return PayFailed(PayFailure::NotStarted, prefix + request->error());
        Response_CreatePayOrder reply;
        if (!IsOrder(request, PayType, prefix, reply)) return;
        if (reply.QuickSDKData.cpOrderID.empty())
            return PayFailed(PayFailure::Unreadable, prefix + "response QuickSDKData is null");
        FollowOrder(reply);
        Sdk().Pay(reply.QuickSDKData);
    }

private:
    static QuickSDKManager& Sdk() { return MadeSingleton<QuickSDKManager>(); }
};
CLASS(SDKHandler_QuickSDK, Base<SDKHandler_Web>);
