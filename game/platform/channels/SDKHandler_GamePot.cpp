#include "game/platform/channels/SDKHandler_GamePot.h"

#include "game/config/rows/ShopRows.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/facade/CommonWords.h"
#include "game/facade/Tol.h"
#include "game/framework/core/MadeSingleton.h"
#include "game/net/web/ProtocolGame_HttpRequest.h"
#include "game/net/web/Responses.h"
#include "game/net/web/ServerConst.h"
#include "game/platform/channels/GamePotSDK.h"
#include "game/platform/channels/SDKManager.h"
#include "game/platform/login/LoginManager.h"
#include "game/platform/stores/ValidatingProduct.h"
#include "game/ui/stack/GUIScreenManager.h"

CLASS(SDKHandler_GamePot, Base<SDKHandler>, Call<&SDKHandler_GamePot::GamePotLogin>);

static Tol::OnHttpRequestFinish WebLoginOf(SDKHandler_GamePot* handler) {
    return Tol::OnHttpRequestFinish::Of<&SDKHandler_GamePot::OnResponseGamePotSDKLogin>(handler);
}

void SDKHandler_GamePot::Init() {
    HOOK(this);
    MadeSingleton<GamePotSDK>();
    Tol::inst().RegisterHttpCallBack(ServerConst::API_Login, WebLoginOf(this));
}

void SDKHandler_GamePot::Destroy() {
    HOOK(this);
    Tol::inst().UnRegisterHttpCallBack(ServerConst::API_Login, WebLoginOf(this));
}

// ---- what it says of itself

bool SDKHandler_GamePot::IsBillingSupported() const {
    HOOK_RETURN(this);
    return true;
}

std::string SDKHandler_GamePot::Uid() const {
    HOOK_RETURN(this);
    return engine::Channel::Inst().Member().id;
}

std::string SDKHandler_GamePot::DefaultNickName() const {
    HOOK_RETURN(this);
    auto& user = DataCenter::Instance()->User;
    return user ? user->Name : "";
}

std::string SDKHandler_GamePot::CurrencyName() const {
    HOOK_RETURN(this);
    return "RMB";
}

bool SDKHandler_GamePot::isHasSDKExitUI() const {
    HOOK_RETURN(this);
    return false;
}

bool SDKHandler_GamePot::isShowTips() const {
    HOOK_RETURN(this);
    return m_isShowTips;
}

bool SDKHandler_GamePot::isWaitServer() const {
    HOOK_RETURN(this);
    return m_isWaitServer;
}

bool SDKHandler_GamePot::isShowAgree() const {
    HOOK_RETURN(this);
    return true;
}

int SDKHandler_GamePot::Retail() const {
    HOOK_RETURN(this);
    return SDKManager::Internal_Retail();
}

// ---- the login

void SDKHandler_GamePot::Login() {
    HOOK(this);
    if (GamePotSDK::Instance()->isHasLastLogin())
        GamePotLogin();
    else
        GUIScreenManager::ShowScreen("ThirtyLoginPanel");
}

static NCommon::LoginType ChannelTypeOf(SDKLoginType provider) {
    switch (provider) {
    case SDKLoginType::FACEBOOK: return NCommon::LoginType::FACEBOOK;
    case SDKLoginType::NAVER: return NCommon::LoginType::NAVER;
    case SDKLoginType::GOOGLE: return NCommon::LoginType::GOOGLE;
    case SDKLoginType::GUEST: return NCommon::LoginType::GUEST;
    case SDKLoginType::APPLE: return NCommon::LoginType::APPLE;
    default: return NCommon::LoginType::NONE;
    }
}

void SDKHandler_GamePot::GamePotLogin() {
    HOOK();
    auto channel = GamePotSDK::Instance();
    if (!channel->isHasLastLogin()) {
        const NCommon::LoginType type = ChannelTypeOf(SDKManager::Instance()->SDKLoginType);
        if (type == NCommon::LoginType::NONE) return;
        channel->SetLoginType(type);
    }
    channel->Login();
}

void SDKHandler_GamePot::OnResponseGamePotSDKLogin(Ptr<HttpRequest> request) {
    HOOK(this, request);
    auto login = LoginManager::Instance();
    if (request->isError()) return login->HandleLoginFailed(request->error(), 0, true);
    Response_GetLoginToken reply;
    if (!engine::FromJson(request->text(), reply)) {
        engine::LogError("The reply to the login cannot be read.");
        return login->HandleLoginFailed(Tol::inst().Word(words::UnreadableReply), 0, true);
    }
    if (reply.Status != 0 || reply.Token.empty()) {
        login->HandleLoginFailed(reply.Desc.empty() ? Tol::inst().Word(words::UnreadableReply) : reply.Desc,
                                 reply.Status, true);
        return engine::LogError("Status : {0} desc : {1} ", reply.Status, reply.Desc);
    }
    login->HideGameLoginUI();
    login->SaveLoginToken(std::to_string(reply.UserId), reply.Token, reply.First, GamePotSDK::Instance()->isGuest(),
                          SDKLoginType::GAMEPOT);
    login->LoginGameServer();
}

void SDKHandler_GamePot::OnGameLoginSuccess(bool isRegister) {
    HOOK(this, isRegister);
    if (isRegister) OnCreateRole();
}

void SDKHandler_GamePot::OnEnterGame() {
    HOOK(this);
    GamePotSDK::Instance()->SendLogCharacter();
}

void SDKHandler_GamePot::LogOut(bool changeAccount) {
    HOOK(this, changeAccount);
    GamePotSDK::Instance()->Logout();
}

// ---- purchases and pages

void SDKHandler_GamePot::Charge(const std::string& productID, const Value& extra) {
    HOOK(this, productID, extra);
    auto* shared = extra.AsShared();
    const bool isRow = shared && *shared->type == typeid(RechargeData);
    const PurchaseUniqueId uniqueId{isRow ? extra.To<Ptr<RechargeData>>()->id : 0, Tol::GetPlatform(),
                                    ProtocolGame_HttpRequest::buildVerion(), Tol::GetCountryName()};
    GamePotSDK::Instance()->Purchase(productID, engine::ToJson(uniqueId));
}

void SDKHandler_GamePot::ShowUserCenter() {
    HOOK(this);
    GUIScreenManager::ShowScreen("GamePotSettingPanel");
}

void SDKHandler_GamePot::ShowNotice() {
    HOOK(this);
    GamePotSDK::Instance()->ShowNotice();
}

void SDKHandler_GamePot::ShowAgree() {
    HOOK(this);
    GamePotSDK::Instance()->ShowAgree();
}

// ---- what this channel has no use for

void SDKHandler_GamePot::OnCreateRole() { HOOK(this); }
void SDKHandler_GamePot::OnUpdateRoleInfo() { HOOK(this); }
void SDKHandler_GamePot::ReConnect() { HOOK(this); }
void SDKHandler_GamePot::ShowCharge(bool show) { HOOK(this, show); }
void SDKHandler_GamePot::OnUpgradeGuest() { HOOK(this); }
void SDKHandler_GamePot::ShowExitDialog() { HOOK(this); }
void SDKHandler_GamePot::ShowCommunity() { HOOK(this); }
void SDKHandler_GamePot::OnPurchaseComplete(Ptr<ValidatingProduct> product) { HOOK(this, product); }
