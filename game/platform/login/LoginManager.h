// Leads from the gate's button to a session with the game server. It holds the current account, chooses the edition's
// way to log in, keeps the token that the web API grants, and tells the gate when the game server has accepted it.
//
// The login has no state of its own: the open screens show how far it has got. "SHOW_LOGIN_UI" starts it, and
// "HIDE_LOGIN_UI" returns to the gate.
#pragma once
#include "game/framework/core/SingletonBehaviour.h"
#include "game/net/Request.h"
#include "game/platform/login/LoginUserInfo.h"

class LoginManager : public SingletonBehaviour<LoginManager> {
public:
    using Commands = Tolvan::W5::Common::Commands;
    using Request = Tolvan::W5::Net::Request;

    static bool isOfficialLoginUI(); // the edition has the game's own accounts
    static bool isThirtyLogin();     // it has outside providers, through the publishing platform

    // ---- the choice
    void ShowGameLoginUI();
    void HideGameLoginUI();
    void LoginCanel();
    void SetNextForceShowLoginUI();
    void LoadOld(); // the current account becomes a copy of the last one saved
    bool isCanAutoLogin() const;

    // ---- asking for a token
    void AutoLogin();
    void Login();
    void ThirtySDKLogin();
    void ThirtySDKLink();
    void RequestLoginToken();
    void GuestLogin(bool showWarning);
    void GuestLogin_Request();

    // ---- what the channel and the account pages report
    void SaveLoginToken(const std::string& _Uid, const std::string& token, int first, bool isGuest,
                        SDKLoginType logintype);
    void HandleLoginFailed(const std::string& Message, int errorCode, bool tipError);
    void HandleRegisterSuccess(std::string Uid, std::string Pwd);
    void handleRegisterFailed(int ErrorCode);
    void HandleSDKLoginSuccess(const std::string& Uid, const std::string& Token);

    // ---- the game server
    void LoginGameServer();
    void OnLoginSucceedAction(Ptr<Request> req);
    void HandleLoginSuccess();
    void OnClose(Commands errCode);
    void OnCommandError(int errCode);
    void OperationRequestError(const Value::List& _param);
    bool isLogin() const;
    void LogOut(bool changeAccount);

    void Start() override;
    void OnDestroy() override;

    Ptr<LoginUserInfo> UserInfo = engine::New<LoginUserInfo>(); // its token is sent with every web API call
    Signal<bool> OnLoginSuccess;                                // true if this login has created the account
    Signal<std::string, std::string> OnRegisterSuccess;         // the account's name and its password
    Signal<int> OnRegisterFailed;
    bool isFacebookLink = false, isGoogleLink = false, isGameCenterLink = false;
    bool isLoginRegister = false;
    bool ForceShowLogin = false; // the player chooses next time, even if a login is remembered
};
