// Two login providers that the game uses directly, without a channel in between.
#pragma once
#include "engine/base/Action.h"
#include "engine/service/Answer.h"

#include <functional>
#include <string>

namespace engine {

struct SignInConfiguration {
    std::string WebClientId;
    bool RequestIdToken = false, UseGameSignIn = false;
};

struct SignInUser {
    std::string id, givenName;
    std::string idToken; // a secret
};

class SignInService { // the player's account on the web
public:
    static SignInService& Inst();
    virtual ~SignInService() = default;
    virtual void Configure(SignInConfiguration configuration) = 0;
    virtual void SignIn(std::function<void(Answer<SignInUser>)> done) = 0; // `done` runs on another thread
    virtual void SignOut() = 0;
    virtual void Disconnect() = 0; // also revokes the game's access
};

struct LocalPlayer {
    std::string id, name;
    bool underage = false;
};

class PlayerService { // the device's own game centre
public:
    static PlayerService& Inst();
    virtual ~PlayerService() = default;
    virtual void Authenticate(Action<bool> done) = 0;
    virtual const LocalPlayer& Player() const = 0; // empty before Authenticate
};

} // namespace engine
