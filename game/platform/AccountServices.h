// How the facade logs the player out. The login enters itself; as long as it doesn't, nobody is logged in.
#pragma once
#include "game/Common.h"

class AccountServices {
public:
    virtual ~AccountServices() = default;
    virtual void LogOut(bool changeAccount) = 0;        // from the game
    virtual void ChannelLogOut(bool changeAccount) = 0; // from the channel the game came through, then from the game
    virtual void ForgetToken() = 0;                     // of the present account

    static AccountServices*& Inst() { // or none
        static PerGame<AccountServices*> services;
        return *services;
    }
};
