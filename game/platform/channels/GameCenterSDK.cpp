#include "game/platform/channels/GameCenterSDK.h"

#include "engine/service/Providers.h"
#include "game/net/web/ProtocolGame_HttpRequest.h"
#include "game/net/web/ServerConst.h"
#include "game/platform/channels/SDKManager.h"
#include "game/platform/login/LoginManager.h"

using engine::PlayerService;

CLASS(GameCenterSDK, Base<Component>, Call<&GameCenterSDK::Login>, Call<&GameCenterSDK::Link>);

void GameCenterSDK::OnCreate() {
    HOOK(this);
    SingletonBehaviour::OnCreate();
    Init();
}

void GameCenterSDK::Init() { HOOK(this); }
void GameCenterSDK::LogOut() { HOOK(this); }
void GameCenterSDK::OnInitComplete() { HOOK(this); }

void GameCenterSDK::Login() {
    HOOK(this);
    SDKManager::Instance()->SetLoading(true);
    PlayerService::Inst().Authenticate(Action<bool>::Of<&GameCenterSDK::AuthenticateCallback_Login>(this));
}

void GameCenterSDK::Link() {
    HOOK(this);
    LogOut();
    SDKManager::Instance()->SetLoading(true);
    PlayerService::Inst().Authenticate(Action<bool>::Of<&GameCenterSDK::AuthenticateCallback_Link>(this));
}

// The player's id, or "". It is also the password for the web API, so it stays out of the log.
static std::string Authenticated(bool success) {
    SDKManager::Instance()->SetLoading(false);
    engine::LogInfo(success ? "GameCenter: Authentication successful" : "GameCenter: Authentication failed");
    if (!success) return "";
    const engine::LocalPlayer& player = PlayerService::Inst().Player();
    engine::LogInfo("GameCenter: Username: {0}\nUser ID: ***\nIsUnderage: {1}", player.name, player.underage);
    return player.id;
}

void GameCenterSDK::AuthenticateCallback_Login(bool success) {
    HOOK(this, success);
    const std::string id = Authenticated(success);
    if (!success) return LoginManager::Instance()->HandleLoginFailed("GameCenter Authentication failed", 0, true);
    ProtocolGame_HttpRequest::V4_POST_Login(id, id, ServerConst::SDKLoginType_Gamecenter);
}

void GameCenterSDK::AuthenticateCallback_Link(bool success) {
    HOOK(this, success);
    const std::string id = Authenticated(success);
    if (success) ProtocolGame_HttpRequest::POST_Binding(id, id, ServerConst::SDKLoginType_Gamecenter);
}
