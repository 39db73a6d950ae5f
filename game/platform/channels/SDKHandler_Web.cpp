#include "game/platform/channels/SDKHandler_Web.h"

#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/net/web/HttpRequest.h"
#include "game/net/web/Responses.h"
#include "game/platform/channels/SDKManager.h"
#include "game/platform/login/LoginManager.h"
#include "game/platform/stores/PayFailure.h"

CLASS(SDKHandler_Web, Base<SDKHandler>);

void SDKHandler_Web::StopListening() {
    for (auto& [call, callback] : std::exchange(listening_, {})) Tol::inst().UnRegisterHttpCallBack(call, callback);
}

// ---- replies to a login

bool SDKHandler_Web::IsGranted(const WebRequest& request, Response_GetLoginToken& reply) {
    if (request->isError()) {
        LoginManager::Instance()->HideGameLoginUI();
        return false;
    }
    if (!engine::FromJson(request->text(), reply)) {
        LoginUnreadable();
        return false;
    }
    if (reply.Status == 0 && !reply.Token.empty()) return true;
    LoginManager::Instance()->HandleLoginFailed(
        reply.Desc.empty() ? Tol::inst().Word(words::UnreadableReply) : reply.Desc, reply.Status, true);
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
    LoginManager::Instance()->HandleLoginFailed(Tol::inst().Word(words::UnreadableReply), 0, true);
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
