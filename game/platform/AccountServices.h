// How the facade logs the player out. As long as no login has entered itself, nobody is logged in.
#pragma once
#include "game/framework/core/Service.h"

class AccountServices : public Service<AccountServices> {
public:
    virtual void LogOut(bool /*changeAccount*/) {}        // from the game
    virtual void ChannelLogOut(bool /*changeAccount*/) {} // from the channel the game came through, then from the game
    virtual void ForgetToken() {}                         // of the present account
};
