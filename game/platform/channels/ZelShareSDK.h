// Logs in and out through the English publisher's activity, which answers with messages to this object.
#pragma once
#include "game/framework/core/SingletonBehaviour.h"

class ZelShareSDK : public SingletonBehaviour<ZelShareSDK> {
public:
    // The publisher's classes on a phone. These two are placeholders: a phone build replaces them with its plug-in's.
    static constexpr const char* ActivityClass = "org.example.zelshare.ZelShareActivity";
    static constexpr const char* ManagerClass = "org.example.zelshare.ZelShareManager";

    void Init(); // for scripts to replace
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
