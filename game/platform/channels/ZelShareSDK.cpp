#include "game/platform/channels/ZelShareSDK.h"

#include "game/facade/Tol.h"
#include "game/net/web/ProtocolGame_HttpRequest.h"
#include "game/platform/AndroidUtils.h"
#include "game/platform/channels/SDKManager.h"
#include "game/platform/login/LoginManager.h"

using engine::LogInfo;

CLASS(ZelShareSDK, Base<Component>, Call<&ZelShareSDK::Login>, Call<&ZelShareSDK::LoginOut>,
      Call<&ZelShareSDK::OnLoginStart>, Call<&ZelShareSDK::OnLoginSucess>, Call<&ZelShareSDK::OnLoginCannel>,
      Call<&ZelShareSDK::OnLoginError>, Call<&ZelShareSDK::OnLoginOutSucess>, Call<&ZelShareSDK::OnLoginOutError>);

static constexpr const char* NoActivity = "The publisher's login is not available on this device.";

static void SetLoading(bool on) { SDKManager::Instance()->SetLoading(on); }

void ZelShareSDK::OnCreate() {
    HOOK(this);
    Owner().SetName("ZelShareManger");
    SingletonBehaviour::OnCreate();
    Init();
}

void ZelShareSDK::Init() { HOOK(this); }

void ZelShareSDK::Login() {
    HOOK(this);
    SetLoading(true);
    auto* activity = AndroidUtils::GetGameActivity();
    if (activity)
        activity->Login();
    else
        OnLoginError(NoActivity);
}

void ZelShareSDK::LoginOut() {
    HOOK(this);
    SetLoading(true);
    auto* activity = AndroidUtils::GetGameActivity();
    if (activity)
        activity->LoginOut();
    else
        OnLoginOutError(NoActivity);
}

// ---- the activity's messages

void ZelShareSDK::OnLoginStart(const std::string& plat) {
    HOOK(this, plat);
    LogInfo("ZelShareSDK OnLoginStart: {0}", plat);
}

void ZelShareSDK::OnLoginSucess(const std::string& uid) {
    HOOK(this, uid);
    SetLoading(false);
    LogInfo("ZelShareSDK OnLoginSucess Uid: ***"); // it is also the password
    ProtocolGame_HttpRequest::V4_POST_Login(uid, uid, "");
}

void ZelShareSDK::OnLoginCannel(const std::string& cancel) {
    HOOK(this, cancel);
    SetLoading(false);
    LogInfo("ZelShareSDK OnLoginCannel Uid: {0}", cancel);
    LoginManager::Instance()->LoginCanel();
}

void ZelShareSDK::OnLoginError(const std::string& error) {
    HOOK(this, error);
    SetLoading(false);
    LogInfo("ZelShareSDK OnLoginError Uid: {0}", error);
    LoginManager::Instance()->HandleLoginFailed(error, 0, true);
}

void ZelShareSDK::OnLoginOutSucess(const std::string& noUse) {
    HOOK(this, noUse);
    SetLoading(false);
    Tol::GameLogout(true);
    LogInfo("ZelShareSDK OnLoginOutSucess Uid: {0}", noUse);
}

void ZelShareSDK::OnLoginOutError(const std::string& error) {
    HOOK(this, error);
    SetLoading(false);
    LogInfo("ZelShareSDK OnLoginOutError Uid: {0}", error);
}
