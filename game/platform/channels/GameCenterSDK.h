// Uses the device's game centre to confirm who the player is: for a login, or for a link to the current account.
#pragma once
#include "game/framework/core/SingletonBehaviour.h"

class GameCenterSDK : public SingletonBehaviour<GameCenterSDK> {
public:
    void Init(); // for scripts to replace
    void Login();
    void Link();
    void LogOut();         // for scripts to replace
    void OnInitComplete(); // for scripts to replace
    void AuthenticateCallback_Login(bool success);
    void AuthenticateCallback_Link(bool success);

    void OnCreate() override;
};
