#include "game/platform/channels/GoogleSDK.h"

#include "engine/io/MainQueue.h"
#include "game/net/web/ProtocolGame_HttpRequest.h"
#include "game/net/web/ServerConst.h"
#include "game/platform/AppConst.h"
#include "game/platform/channels/SDKManager.h"
#include "game/platform/login/LoginManager.h"

using engine::Outcome;
using engine::SignInService;

CLASS(GoogleSDK, Base<Component>, Call<&GoogleSDK::SignIn>, Call<&GoogleSDK::Link>, Call<&GoogleSDK::SignOut>,
      Call<&GoogleSDK::Disconnect>);

void GoogleSDK::OnCreate() {
    HOOK(this);
    SingletonBehaviour::OnCreate();
    webClientId = AppConst::GoogleWebClient();
    Init();
}

void GoogleSDK::Init() {
    HOOK(this);
    configuration = {.WebClientId = webClientId, .RequestIdToken = true};
    SignInService::Inst().Configure(configuration);
}

void GoogleSDK::SignIn() {
    HOOK(this);
    Begin(&GoogleSDK::OnLoginAuthenticationFinished);
}

void GoogleSDK::Link() {
    HOOK(this);
    Begin(&GoogleSDK::OnLinkAuthenticationFinished);
}

void GoogleSDK::Begin(void (GoogleSDK::*finished)(const Task&)) {
    configuration.UseGameSignIn = false;
    configuration.RequestIdToken = true;
    SignInService::Inst().Configure(configuration);
    SignInService::Inst().SignIn([finished](Task task) {
        engine::RunOnMain([=] {
            if (hasInstance()) (*Instance().*finished)(task);
        });
    });
    SDKManager::Instance()->SetLoading(true);
}

void GoogleSDK::SignOut() {
    HOOK(this);
    SignInService::Inst().SignOut();
}

void GoogleSDK::Disconnect() {
    HOOK(this);
    SignInService::Inst().Disconnect();
}

void GoogleSDK::OnLoginAuthenticationFinished(const Task& task) {
    HOOK(this, task);
    SDKManager::Instance()->SetLoading(false);
    if (task.outcome == Outcome::Failure) return LoginManager::Instance()->HandleLoginFailed(task.message, 0, true);
    if (task.outcome == Outcome::Cancel) return LoginManager::Instance()->LoginCanel();
    engine::LogInfo("UserId: {0}", task.value.id);
    engine::LogInfo("GivenName:{0}", task.value.givenName);
    ProtocolGame_HttpRequest::V4_POST_Login(task.value.id, task.value.idToken, ServerConst::SDKLoginType_Google);
}

void GoogleSDK::OnLinkAuthenticationFinished(const Task& task) {
    HOOK(this, task);
    if (task.outcome == Outcome::Success)
        ProtocolGame_HttpRequest::POST_Binding(task.value.id, task.value.idToken, ServerConst::SDKLoginType_Google);
    SDKManager::Instance()->SetLoading(false);
}
