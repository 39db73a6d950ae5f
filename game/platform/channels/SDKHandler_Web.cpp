#include "game/platform/channels/SDKHandler_Web.h"

#include "game/facade/NotifyConst.h"
#include "game/net/web/HttpRequest.h"
#include "game/net/web/Responses.h"
#include "game/platform/channels/SDKManager.h"
#include "game/platform/login/LoginManager.h"
#include "game/platform/login/WebViewUIShow.h"
#include "game/platform/stores/PayFailure.h"
#include "game/platform/stores/ValidatingProduct.h"

CLASS(SDKHandler_Web, Base<SDKHandler>);

static constexpr int UnreadableReply = 80967001; // a word

// ---- what it says of itself

std::string SDKHandler_Web::Uid() const {
    HOOK_RETURN(this);
    return LoginManager::Instance()->UserInfo->Uid;
}

std::string SDKHandler_Web::DefaultNickName() const {
    HOOK_RETURN(this);
    return LoginManager::Instance()->UserInfo->UserName;
}

std::string SDKHandler_Web::CurrencyName() const {
    HOOK_RETURN(this);
    return "RMB";
}

bool SDKHandler_Web::isHasSDKExitUI() const {
    HOOK_RETURN(this);
    return false;
}

bool SDKHandler_Web::IsBillingSupported() const {
    HOOK_RETURN(this);
    return true;
}

bool SDKHandler_Web::isShowTips() const {
    HOOK_RETURN(this);
    return m_isShowTips;
}

bool SDKHandler_Web::isWaitServer() const {
    HOOK_RETURN(this);
    return m_isWaitServer;
}

bool SDKHandler_Web::isShowAgree() const {
    HOOK_RETURN(this);
    return false;
}

int SDKHandler_Web::Retail() const {
    HOOK_RETURN(this);
    return SDKManager::Internal_Retail();
}

// ---- what it does

void SDKHandler_Web::Destroy() {
    HOOK(this);
    for (auto& [call, callback] : std::exchange(listening_, {})) Tol::inst().UnRegisterHttpCallBack(call, callback);
}

void SDKHandler_Web::OnGameLoginSuccess(bool isRegister) {
    HOOK(this, isRegister);
    if (isRegister) OnCreateRole();
}

void SDKHandler_Web::ShowNotice() {
    HOOK(this);
    WebViewUIShow::ShowNoticeWeb(true);
}

void SDKHandler_Web::ShowUserCenter() { HOOK(this); }
void SDKHandler_Web::OnCreateRole() { HOOK(this); }
void SDKHandler_Web::OnEnterGame() { HOOK(this); }
void SDKHandler_Web::OnUpdateRoleInfo() { HOOK(this); }
void SDKHandler_Web::ShowCharge(bool show) { HOOK(this, show); }
void SDKHandler_Web::ReConnect() { HOOK(this); }
void SDKHandler_Web::OnUpgradeGuest() { HOOK(this); }
void SDKHandler_Web::ShowExitDialog() { HOOK(this); }
void SDKHandler_Web::ShowAgree() { HOOK(this); }
void SDKHandler_Web::ShowCommunity() { HOOK(this); }
void SDKHandler_Web::OnPurchaseComplete(Ptr<ValidatingProduct> product) { HOOK(this, product); }

// ---- replies to a login

bool SDKHandler_Web::IsGranted(const WebRequest& request, Response_GetLoginToken& reply) {
    if (request->isError()) return LoginManager::Instance()->HideGameLoginUI(), false;
    if (!engine::FromJson(request->text(), reply)) return LoginUnreadable(), false;
    if (reply.Status == 0 && !reply.Token.empty()) return true;
    LoginManager::Instance()->HandleLoginFailed(reply.Desc.empty() ? Tol::inst().Word(UnreadableReply) : reply.Desc,
                                                reply.Status, true);
    LogRefusal(reply.Status, reply.Desc);
    return false;
}

void SDKHandler_Web::LogInWith(const WebRequest& request, SDKLoginType type) {
    Response_GetLoginToken reply;
    if (!IsGranted(request, reply)) return;
    LoginManager::Instance()->SaveLoginToken(std::to_string(reply.UserId), reply.Token, reply.First, false, type);
    LoginManager::Instance()->LoginGameServer();
}

void SDKHandler_Web::LoginUnreadable() {
    engine::LogError("The reply to the login cannot be read.");
    LoginManager::Instance()->HandleLoginFailed(Tol::inst().Word(UnreadableReply), 0, true);
}

void SDKHandler_Web::LogRefusal(int status, const std::string& desc) {
    engine::LogError("Status : {0} desc : {1} ", status, desc);
}

// ---- replies to an order

bool SDKHandler_Web::IsOrder(const WebRequest& request, const char* payType, const std::string& prefix,
                             Response_CreatePayOrder& reply) {
    if (!engine::FromJson(request->text(), reply))
        PayFailed(PayFailure::Unreadable, prefix + PayFailure::NoJson);
    else if (reply.Status != 0)
        PayFailed(reply.Status, prefix + std::to_string(reply.Status));
    else if (reply.m.empty())
        PayFailed(PayFailure::Unreadable, prefix + "response m is null");
    else
        return reply.m == payType;
    return false;
}

void SDKHandler_Web::FollowOrder(const Response_CreatePayOrder& reply) {
    m_isShowTips = reply.ShowTips;
    m_isWaitServer = reply.WaitServer;
    if (!isWaitServer()) Tol::inst().Notify(NotifyConst::SHOW_CHARGE_END);
}

void SDKHandler_Web::PayFailed(int code, const std::string& reason) {
    SDKManager::Instance()->OnPayFailedCallback(code, reason);
}
