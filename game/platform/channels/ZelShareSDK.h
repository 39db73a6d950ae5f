// Logs in and out through the English publisher's activity, which answers by messages to this object.
#pragma once
#include "game/framework/core/SingletonBehaviour.h"

class ZelShareSDK : public SingletonBehaviour<ZelShareSDK> {
public:
    void Init();
    void Login();
    void LoginOut();

    // ---- the activity's messages
    void OnLoginStart(const std::string& plat);
    void OnLoginSucess(const std::string& uid);
    void OnLoginCannel(const std::string& cancel);
    void OnLoginError(const std::string& error);
    void OnLoginOutSucess(const std::string& noUse);
    void OnLoginOutError(const std::string& error);

    void OnCreate() override;
};
