// Signs the player in with their Google account, and passes the result to the web API: for a login, or for a link to
// the current account. The channel's handler receives the reply.
#pragma once
#include "engine/service/Providers.h"
#include "game/framework/core/SingletonBehaviour.h"

class GoogleSDK : public SingletonBehaviour<GoogleSDK> {
public:
    using Task = engine::Answer<engine::SignInUser>;

    void Init();
    void SignIn();
    void Link();
    void SignOut();
    void Disconnect();
    void OnLoginAuthenticationFinished(const Task& task); // both run on the main thread
    void OnLinkAuthenticationFinished(const Task& task);

    void OnCreate() override;

    std::string webClientId;
    engine::SignInConfiguration configuration;

private:
    void Begin(void (GoogleSDK::*finished)(const Task&));
};
