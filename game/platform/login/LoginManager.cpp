#include "game/platform/login/LoginManager.h"

#include "engine/io/Preferences.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/facade/NotifyConst.h"
#include "game/facade/Tol.h"
#include "game/framework/core/MadeSingleton.h"
#include "game/net/CSBehaviour.h"
#include "game/net/web/ProtocolGame_HttpRequest.h"
#include "game/net/web/ServerConst.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/platform/GameSetting.h"
#include "game/platform/channels/GamePotSDK.h"
#include "game/platform/channels/GoogleSDK.h"
#include "game/platform/channels/SDKHandler_GamePot.h"
#include "game/platform/channels/SDKManager.h"
#include "game/platform/login/LoginSavedUsersInfo.h"
#include "game/platform/login/WebViewUIShow.h"

using engine::LogInfo;
using Tolvan::W5::Common::OperationCode;

CLASS(LoginManager, Base<Component>,
      KEEPS(LoginManager, OnLoginSuccess, OnRegisterFailed, isFacebookLink, isGoogleLink, isGameCenterLink),
      Member<&LoginManager::ForceShowLogin>, Member<&LoginManager::isLoginRegister>,
      Call<&LoginManager::ShowGameLoginUI>, Call<&LoginManager::HideGameLoginUI>, Call<&LoginManager::Login>,
      Call<&LoginManager::AutoLogin>, Call<&LoginManager::GuestLogin>, Call<&LoginManager::LoginGameServer>,
      Call<&LoginManager::isLogin>, Call<&LoginManager::LogOut>, Call<&LoginManager::HandleLoginFailed>);

static constexpr int GuestWarning = 80300008; // a word's id
static constexpr int UsualButton = 0;

// ---- life cycle

static Tol::NotifyDelegate ErrorListener(LoginManager* manager) {
    return Tol::NotifyDelegate::Of<&LoginManager::OperationRequestError>(manager);
}
static Tol::OnProccessRequestFinish LoginListener(LoginManager* manager) {
    return Tol::OnProccessRequestFinish::Of<&LoginManager::OnLoginSucceedAction>(manager);
}

void LoginManager::Start() {
    HOOK(this);
    MadeSingleton<CSBehaviour>().OnClose.Add(Action<Commands>::Of<&LoginManager::OnClose>(this));
    Tol::inst().AddNotifyListener(NotifyConst::OPERATION_REQUEST_ERROR, ErrorListener(this));
    Tol::inst().RegisterDataProccessCallBack(OperationCode::Login, LoginListener(this));
}

void LoginManager::OnDestroy() {
    HOOK(this);
    SingletonBehaviour::OnDestroy();
    if (CSBehaviour::hasInstance()) CSBehaviour::Instance()->OnClose.RemoveOwner(this);
    Tol::inst().RemoveNotifyListener(NotifyConst::OPERATION_REQUEST_ERROR, ErrorListener(this));
    Tol::inst().UnRegisterDataProccessCallBack(OperationCode::Login, LoginListener(this));
}

bool LoginManager::isOfficialLoginUI() {
    HOOK_RETURN();
    return GameSetting::Instance()->retail_build < BuildRetail::China_QUICKSDK;
}

bool LoginManager::isThirtyLogin() {
    HOOK_RETURN();
    return Tol::BuildRetailConfirm(BuildRetail::Korea) || Tol::BuildRetailConfirm(BuildRetail::Japan);
}

// ---- the choice

void LoginManager::ShowGameLoginUI() {
    HOOK(this);
    Tol::inst().Notify(NotifyConst::SHOW_LOGIN_UI);
    isLoginRegister = false;
    LogInfo("LoginManager ShowGameLoginUI");
    SDKManager::Instance()->Login();
}

void LoginManager::HideGameLoginUI() {
    HOOK(this);
    Tol::inst().Notify(NotifyConst::HIDE_LOGIN_UI);
}

void LoginManager::LoginCanel() {
    HOOK(this);
    HideGameLoginUI();
}

void LoginManager::SetNextForceShowLoginUI() {
    HOOK(this);
    ForceShowLogin = true;
}

void LoginManager::LoadOld() {
    HOOK(this);
    auto saved = LoginSavedUsersInfo::Instance();
    saved->Load();
    UserInfo = saved->SelectUserInfo->Clone();
}

bool LoginManager::isCanAutoLogin() const {
    HOOK_RETURN(this);
    if (isThirtyLogin()) return GamePotSDK::Instance()->isHasLastLogin();
    if (!isOfficialLoginUI() || UserInfo->Token.empty()) return false;
    const LoginUserInfo& last = *LoginSavedUsersInfo::Instance()->SelectUserInfo;
    return UserInfo->Uid == GamePlayerInfomation::Last_Login_User_Uid() && UserInfo->UserName == last.UserName &&
           UserInfo->PassWord == last.PassWord;
}

// ---- asking for a token

void LoginManager::AutoLogin() {
    HOOK(this);
    if (isCanAutoLogin() && LoginSavedUsersInfo::Instance()->SelectUserInfo->isGuest)
        GuestLogin(false);
    else if (isThirtyLogin())
        ThirtySDKLogin();
    else if (isOfficialLoginUI())
        RequestLoginToken();
}

void LoginManager::Login() {
    HOOK(this);
    if (isThirtyLogin())
        ThirtySDKLogin();
    else if (isOfficialLoginUI())
        RequestLoginToken();
}

void LoginManager::ThirtySDKLogin() {
    HOOK(this);
    SDKHandler_GamePot::GamePotLogin();
}

void LoginManager::ThirtySDKLink() {
    HOOK(this);
    if (SDKManager::Instance()->SDKLoginType == SDKLoginType::GOOGLE) MadeSingleton<GoogleSDK>().SignIn();
}

void LoginManager::RequestLoginToken() {
    HOOK(this);
    LogInfo("RequestLoginToken");
    isLoginRegister = false;
    ProtocolGame_HttpRequest::V4_POST_Login(UserInfo->UserName, UserInfo->PassWord, "");
}

void LoginManager::GuestLogin(bool showWarning) {
    HOOK(this, showWarning);
    if (!showWarning) return GuestLogin_Request();
    Tol::inst().TipsText(GuestWarning, UsualButton, Action<>::Of<&LoginManager::GuestLogin_Request>(this), UsualButton);
}

void LoginManager::GuestLogin_Request() {
    HOOK(this);
    if (isOfficialLoginUI()) {
        WebViewUIShow::ShowBindingWeb({this, [this](auto) { HideGameLoginUI(); }});
        return;
    }
    const std::string device = Tol::inst().deviceUniqueIdentifier();
    ProtocolGame_HttpRequest::V3_POST_Anon(device, device);
}

// ---- what the channel and the account pages report

void LoginManager::SaveLoginToken(const std::string& _Uid, const std::string& token, int first, bool isGuest,
                                  SDKLoginType logintype) {
    HOOK(this, _Uid, token, first, isGuest, logintype);
    auto saved = LoginSavedUsersInfo::Instance();
    saved->Remove(UserInfo->Uid);
    UserInfo->Uid = _Uid;
    UserInfo->Token = token;
    UserInfo->isGuest = isGuest;
    UserInfo->Logintype = logintype;
    if (isGuest) {
        UserInfo->UserName = _Uid;
        UserInfo->PassWord = ServerConst::GuestPWD();
    }
    saved->AddUser(UserInfo);
    isLoginRegister = first != 0;
    LoginSavedUsersInfo::SaveLast(*UserInfo);
    GamePlayerInfomation::SetLast_Login_User_Uid(_Uid);
    const LoginUserInfo shown{UserInfo->Uid, UserInfo->UserName, "", "", isGuest, logintype};
    LogInfo("SaveLoginInfo :{0}", engine::ToJson(shown, true));
    Tol::inst().Notify(NotifyConst::UI_REFRESH);
}

void LoginManager::HandleLoginFailed(const std::string& Message, int errorCode, bool tipError) {
    HOOK(this, Message, errorCode, tipError);
    if (tipError) Tol::inst().TipsError(Message, errorCode);
    if (!isOfficialLoginUI()) HideGameLoginUI();
}

void LoginManager::HandleRegisterSuccess(std::string Uid, std::string Pwd) {
    HOOK(this, Uid, Pwd);
    LogInfo("OnRegisterSuccess");
    UserInfo->UserName = Uid;
    UserInfo->PassWord = Pwd;
    RequestLoginToken();
    OnRegisterSuccess(Uid, Pwd);
}

void LoginManager::handleRegisterFailed(int ErrorCode) {
    HOOK(this, ErrorCode);
    Tol::inst().TipsText(ErrorCode);
    OnRegisterFailed(ErrorCode);
}

void LoginManager::HandleSDKLoginSuccess(const std::string& Uid, const std::string& Token) {
    HOOK(this, Uid, Token);
    LogInfo("HandleSDKLoginSuccess");
    RequestLoginToken();
}

// ---- the game server

void LoginManager::LoginGameServer() {
    HOOK(this);
    CSBehaviour::Instance()->Connect(GamePlayerInfomation::Server_IP(), GamePlayerInfomation::Server_Port(),
                                     UserInfo->Token, true);
}

void LoginManager::OnLoginSucceedAction(Ptr<Request> req) {
    HOOK(this, req);
    const auto& user = *req->Res->User;
    LogInfo("user is {0}", user.Id);
    GamePlayerInfomation::SetLast_User_ID(std::to_string(user.Id));
    if (user.Name && !user.Name->empty()) GamePlayerInfomation::SetSavedLoginNickName(*user.Name);
    engine::Preferences::Save();
    HandleLoginSuccess();
    ForceShowLogin = false;
}

void LoginManager::HandleLoginSuccess() {
    HOOK(this);
    SDKManager::Instance()->OnLoginSuccess(isLoginRegister);
    OnLoginSuccess(isLoginRegister);
}

void LoginManager::OnClose(Commands errCode) {
    HOOK(this, errCode);
    if (errCode == Commands::CmdMaintain) HideGameLoginUI();
}

void LoginManager::OnCommandError(int errCode) {
    HOOK(this, errCode);
    Tol::inst().TipsCommandsError(errCode);
    if (engine::IsListed<Commands>(errCode)) OnClose(Commands(errCode));
}

void LoginManager::OperationRequestError(const Value::List& _param) {
    HOOK(this, _param);
    const OperationCode code = _param.at(0).To<Ptr<Request>>()->Req->OpCode;
    LogInfo("{0}", engine::NameOfValue(code));
    if (code != OperationCode::Login) return;
    LogInfo("Login Error");
    HideGameLoginUI();
}

bool LoginManager::isLogin() const {
    HOOK_RETURN(this);
    return CSBehaviour::hasInstance() && CSBehaviour::Instance()->IsConnected();
}

void LoginManager::LogOut(bool changeAccount) {
    HOOK(this, changeAccount);
    LogInfo("LoginManager LogOut");
    if (changeAccount) ForceShowLogin = true;
}
