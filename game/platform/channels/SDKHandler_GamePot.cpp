#include "game/platform/channels/SDKHandler_GamePot.h"

#include "game/config/rows/ShopRows.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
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

CLASS(SDKHandler_GamePot, Base<SDKHandler_Web>, Call<&SDKHandler_GamePot::GamePotLogin>);

void SDKHandler_GamePot::Init() {
    HOOK(this);
    MadeSingleton<GamePotSDK>();
    Listen<&SDKHandler_GamePot::OnResponseGamePotSDKLogin>(this, ServerConst::API_Login);
}

// ---- about itself

std::string SDKHandler_GamePot::Uid() const {
    HOOK_RETURN(this);
    return engine::Channel::Inst().Member().id;
}

std::string SDKHandler_GamePot::DefaultNickName() const {
    HOOK_RETURN(this);
    auto& user = DataCenter::Instance()->User;
    return user ? user->Name : "";
}

bool SDKHandler_GamePot::isShowAgree() const {
    HOOK_RETURN(this);
    return true;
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

void SDKHandler_GamePot::OnResponseGamePotSDKLogin(WebRequest request) {
    HOOK(this, request);
    auto login = LoginManager::Instance();
    if (request->isError()) return login->HandleLoginFailed(request->error(), 0, true);
    Response_GetLoginToken reply;
    if (!IsGranted(request, reply)) return;
    login->HideGameLoginUI();
    login->SaveLoginToken(std::to_string(reply.UserId), reply.Token, reply.First, GamePotSDK::Instance()->isGuest(),
                          SDKLoginType::GAMEPOT);
    login->LoginGameServer();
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
