// Calls the games portal's plug-in (`engine::GamePortal`), which answers with messages to this object. Each answer is
// shown as a toast.
#pragma once
#include "game/framework/core/SingletonBehaviour.h"

#include <optional>

class BiliSDKManager : public SingletonBehaviour<BiliSDKManager> {
public:
    using Text = const std::string&;
    static constexpr int StatusCode_Success = 10010, StatusCode_Failed = 200, StatusCode_Error = 300;
    static constexpr std::string_view CALLBACKTYPE_IsLogin = "IsLogin", CALLBACKTYPE_Login = "Login",
                                      CALLBACKTYPE_Logout = "Logout", CALLBACKTYPE_Register = "Register",
                                      CALLBACKTYPE_UserCenter = "UserCenter", CALLBACKTYPE_GetUserInfo = "GetUserInfo",
                                      CALLBACKTYPE_Pay = "Pay", CALLBACKTYPE_Init = "Init",
                                      CALLBACKTYPE_AccountInvalid = "AccountInvalid",
                                      CALLBACKTYPE_isRealNameAuth = "IsRealNameAuth";
    static constexpr const char* server_Name = "bilibili区";

    void Login();
    void Logout();
    void NotifyZone();
    void CreateRole();
    // Fails at once if the portal doesn't know the user and their role yet.
    void Purchase(int _uid, Text _server_Id, int _total_fee, int _game_money, Text _out_trade_no, Text _subject,
                  Text _body, Text _extension_info, Text notify_url, Text order_sign);
    void OnBSGameSdkCallback(const std::string& jsonstr);
    bool isInit() const;

    void OnCreate() override;

    bool m_isInit = false;
    std::optional<bool> SDKisLogin, hasRealNameAuth; // as last reported
    int Uid = 0;
    std::string Username, Nickname, Role_id, Role_name;
    Signal<int, std::string> ActionOnPurchaseSuccess, ActionOnPurchaseFailed; // the plug-in's code and data

private:
    struct Result;
    void NoteRole();
    void LoggedIn(const Result& result);
    void Paid(const Result& result);
};
