// Has the device's centre for games vouch for the player: for a login, or for a link to the present account.
#pragma once
#include "game/framework/core/SingletonBehaviour.h"

class GameCenterSDK : public SingletonBehaviour<GameCenterSDK> {
public:
    void Init();
    void Login();
    void Link();
    void LogOut();
    void OnInitComplete();
    void AuthenticateCallback_Login(bool success);
    void AuthenticateCallback_Link(bool success);

    void OnCreate() override;
};
