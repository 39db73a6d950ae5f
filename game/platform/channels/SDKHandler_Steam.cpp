// The desktop edition. Its launcher vouches for the player and asks before an order is paid; the game then has the web
// API finish that order.
#include "game/platform/channels/PlainChannel.h"

#include "engine/base/Strings.h"
#include "engine/service/DesktopShop.h"
#include "game/data/DataCenter.h"
#include "game/net/web/HttpRequest.h"
#include "game/net/web/ProtocolGame_HttpRequest.h"
#include "game/net/web/Responses.h"
#include "game/net/web/ServerConst.h"
#include "game/net/web/SteamOrder.h"
#include "game/platform/channels/SDKManager.h"
#include "game/platform/login/LoginManager.h"
#include "game/platform/stores/PayFailure.h"

using engine::DesktopShop;
using engine::Outcome;

static const std::string Prefix = "Steam Pay Order Errocode : ";

class SDKHandler_Steam : public PlainChannel<SDKHandler_Steam> {
public:
    void Init() override {
        HOOK(this);
        Listen<&SDKHandler_Steam::OnGetLoginToken>(this, ServerConst::API_Login);
        Listen<&SDKHandler_Steam::OnSteamVerify>(this, ServerConst::API_SteamVerify);
        Listen<&SDKHandler_Steam::OnResponseCreateSteamPayOrder>(this, ServerConst::API_Pay);
    }

    void Login() override {
        HOOK(this);
        SDKManager::Instance()->SetLoading(true);
        auto heard = [](const engine::Answer<engine::DesktopTicket>& answer) {
            SDKManager::Instance()->SetLoading(false);
            if (answer.outcome == Outcome::Cancel) return LoginManager::Instance()->LoginCanel();
            if (answer.outcome == Outcome::Failure)
                return LoginManager::Instance()->HandleLoginFailed(answer.message, 0, true);
            ProtocolGame_HttpRequest::V4_POST_Login(answer.value.id, answer.value.ticket, "");
        };
        DesktopShop::Inst().RequestTicket({this, heard});
    }

    void LogOut(bool changeAccount) override {
        HOOK(this, changeAccount);
        Tol::GameLogout(changeAccount);
    }

    void Charge(const std::string& productID, const Value& extra) override {
        HOOK(this, productID, extra);
        product_ = productID;
        ProtocolGame_HttpRequest::V3_POST_Order_Create_Steam(engine::ToInt(productID), ServerConst::API_MARK_SteamPay,
                                                             DesktopShop::Inst().UserId(),
                                                             ProtocolGame_HttpRequest::languageName());
    }

    // ---- the web API's replies

    void OnGetLoginToken(WebRequest request) {
        HOOK(this, request);
        LogInWith(request, SDKLoginType::STEAM);
    }

    void OnResponseCreateSteamPayOrder(WebRequest request) {
        HOOK(this, request);
        if (request->isError())
            return PayFailed(PayFailure::NotStarted, "Steam Pay Ordeer Errocode : " + request->error());
        Response_CreatePayOrder reply;
        if (!IsOrder(request, ServerConst::API_MARK_SteamPay, Prefix, reply)) return;
        SteamOrder order;
        if (!engine::FromJson(request->text(), order) || order.OrderId == 0)
            return PayFailed(PayFailure::Unreadable, Prefix + "response OrderId is null");
        FollowOrder(reply);
        DesktopShop::Inst().Authorize(order.Goods, order.Price,
                                      {this, [this, order](const engine::Answer<>& answer) { Finish(order, answer); }});
    }

    // The goods come from the game server, also if only its answer was lost. For an order that hasn't reached it, or
    // that it refuses, none will. One that it hasn't answered for may be lost with it, so the launcher tells it again.
    void OnSteamVerify(WebRequest request) {
        HOOK(this, request);
        const std::string order = std::exchange(verified_, "");
        if (order.empty()) return;
        Response_GetBase reply;
        if (!request->www || !request->www->MayHaveArrived())
            return PayFailed(PayFailure::NotStarted, Prefix + request->error());
        const bool answered = !request->isError() && engine::FromJson(request->text(), reply);
        if (answered && reply.Status != 0) return PayFailed(reply.Status, Prefix + std::to_string(reply.Status));
        if (!answered) DesktopShop::Inst().TellPaid(order);
        SDKManager::Instance()->OnPaySuccessCallback(product_, {});
    }

private:
    void Finish(const SteamOrder& order, const engine::Answer<>& answer) {
        if (answer.outcome == Outcome::Cancel) return SDKManager::Instance()->OnPayCancelCallback(product_, {});
        if (answer.outcome == Outcome::Failure) return PayFailed(PayFailure::ByChannel, answer.message);
        verified_ = Format("{0}-{1}", DataCenter::UserId(), order.OrderId);
        ProtocolGame_HttpRequest::PostSteamVerify(DesktopShop::Inst().UserId(), uint64_t(order.OrderId), 1);
    }

    std::string product_;  // that was last asked for
    std::string verified_; // the order that the web API is to finish, by its full name there; "" for none
};
CLASS(SDKHandler_Steam, Base<SDKHandler_Web>);
