// The desktop edition. Its launcher confirms who the player is, and takes the payment for an order from the web API.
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
        auto heard = [this](const engine::Answer<>& answer) {
            SDKManager& channel = *SDKManager::Instance();
            if (answer.outcome == Outcome::Success) return channel.OnPaySuccessCallback(product_, {});
            if (answer.outcome == Outcome::Cancel) return channel.OnPayCancelCallback(product_, {});
            PayFailed(answer.code, answer.message);
        };
        DesktopShop::Inst().Pay(Format("{0}-{1}", DataCenter::UserId(), order.OrderId), order.Goods, order.Price,
                                {this, heard});
    }

    // The launcher tells the server of the payment, so there is nothing left to do.
    void OnSteamVerify(WebRequest request) { HOOK(this, request); }

private:
    std::string product_; // the last one requested
};
CLASS(SDKHandler_Steam, Base<SDKHandler_Web>);
