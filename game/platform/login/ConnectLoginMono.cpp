#include "game/platform/login/ConnectLoginMono.h"

#include "engine/ui/widgets/InputField.h"
#include "game/facade/NotifyConst.h"
#include "game/platform/login/LoginManager.h"
#include "game/platform/login/WebViewUIShow.h"

using Me = ConnectLoginMono;
using enum LoginUIMode;

SCREEN(ConnectLoginMono, KEEPS(ConnectLoginMono, m_UIMode, isAccountBind), Call<&Me::ClickRegister>,
       Call<&Me::ClickRight>, Call<&Me::ClickShowRegister>, Call<&Me::ClickChangeAccount>, Call<&Me::ClickAccountLogin>,
       Call<&Me::ClickClose>);

namespace {
enum {
    LogIn = 80310100,
    Account = 80310101,
    Password = 80310102,
    YourAccount = 80310108,
    YourPassword = 80310109,
    FillInBoth = 80300000
}; // word ids
}

void ConnectLoginMono::OnCreate() {
    HOOK(this);
    Screen::OnCreate();
    LoginManager::Instance()->LoadOld();
}

void ConnectLoginMono::Start() {
    HOOK(this);
    on(NotifyConst::HIDE_LOGIN_UI, Tol::NotifyDelegate::Of<&Me::OnNotifyLoginHide>(this));
    n.btn_register.click([this] { ClickLeft(); });
    n.btn_middle.click([this] { ClickMiddle(); });
    n.inp_pwd.InputField()->onEnter.Add({this, [this](const std::string&) { ClickMiddle(); }});
    n.btn_changePwd.click([this] { ClickChangePassword(); });
    n.btn_resetPwd.click([this] { ClickResetPassword(); });
    n.btn_close.click([this] { ClickClose(); });
    n.btn_middle.sprite("btn_login__cn");
    ShowAccount();
    RefreshUI();
    if (m_UIMode != AutoLogin) return;
    engine::LogInfo("LoginManager AutoLogin");
    LoginManager::Instance()->AutoLogin();
}

// ---- what it shows

void ConnectLoginMono::CheckShowAutoLoginUI() {
    HOOK(this);
    auto login = LoginManager::Instance();
    SetUIMode(!login->ForceShowLogin && login->isCanAutoLogin() ? AutoLogin : AccountLogin);
}

Me::LoginUIMode ConnectLoginMono::UIMode() const {
    HOOK_RETURN(this);
    return m_UIMode;
}

void ConnectLoginMono::SetUIMode(LoginUIMode mode) {
    HOOK(this, mode);
    m_UIMode = mode;
    RefreshUI();
}

void ConnectLoginMono::RefreshUI() {
    HOOK(this);
    n.obj_loginshow.hide();
    if (m_UIMode == AccountLogin) SetGameLoginUI();
    if (m_UIMode == AccountRegister) SetRegisterUI();
    if (m_UIMode == AutoLogin) SetAutoLoginUI();
}

void ConnectLoginMono::SetGameLoginUI() {
    HOOK(this);
    n.obj_loginshow.show();
    n.lbl_title.text(LogIn);
    n.lbl_uid_pre.text(Account);
    n.lbl_pwd_pre.text(Password);
    n.lbl_uid_tips.text(YourAccount);
    n.lbl_pwd_tips.text(YourPassword);
    ShowAccount();
}

void ConnectLoginMono::ShowAccount() {
    const LoginUserInfo& account = *LoginManager::Instance()->UserInfo;
    n.inp_uid.text(account.UserName);
    n.inp_pwd.text(account.PassWord);
}

void ConnectLoginMono::SetRegisterUI() {
    HOOK(this);
    WebViewUIShow::ShowRegisterWeb();
}

void ConnectLoginMono::SetAutoLoginUI() {
    HOOK(this);
    CloseThis();
}

bool ConnectLoginMono::SetInputFieldInfo() {
    HOOK_RETURN(this);
    const auto account = LoginManager::Instance()->UserInfo;
    if (!account) {
        engine::LogError("There is no account to fill in.");
        return false;
    }
    account->UserName = n.inp_uid.text();
    account->PassWord = n.inp_pwd.text();
    return true;
}

// ---- its buttons

bool ConnectLoginMono::IsFilledIn() {
    const bool filled = !n.inp_uid.text().empty() && !n.inp_pwd.text().empty();
    if (!filled) tips(FillInBoth);
    return filled;
}

void ConnectLoginMono::ClickLogin() {
    HOOK(this);
    if (IsFilledIn() && SetInputFieldInfo()) LoginManager::Instance()->AutoLogin();
}

void ConnectLoginMono::ClickRegister() {
    HOOK(this);
    if (!IsFilledIn()) return;
    engine::LogInfo("ClickRegister");
    SetInputFieldInfo();
}

void ConnectLoginMono::ClickLeft() {
    HOOK(this);
    if (m_UIMode == AccountLogin) return SetRegisterUI();
    if (m_UIMode == AccountRegister) return SetUIMode(isAccountBind ? AccountBind : AccountLogin);
    if (m_UIMode == AccountBind) SetUIMode(AccountRegister);
}

void ConnectLoginMono::ClickMiddle() {
    HOOK(this);
    if (m_UIMode == AccountRegister) return ClickRegister();
    if (m_UIMode == AccountLogin) ClickLogin();
}

void ConnectLoginMono::ClickRight() {
    HOOK(this);
    if (m_UIMode == AccountRegister || m_UIMode == AccountLogin) ClickGuestLogin();
}

void ConnectLoginMono::ClickGuestLogin() { HOOK(this); }

void ConnectLoginMono::ClickChangePassword() {
    HOOK(this);
    WebViewUIShow::ShowChangePwdWeb();
}

void ConnectLoginMono::ClickResetPassword() {
    HOOK(this);
    WebViewUIShow::ShowResetPwdWeb();
}

void ConnectLoginMono::ClickShowRegister() {
    HOOK(this);
    SetRegisterUI();
}

void ConnectLoginMono::ClickChangeAccount() {
    HOOK(this);
    SetUIMode(LoginSelectMode);
}

void ConnectLoginMono::ClickAccountLogin() {
    HOOK(this);
    SetUIMode(AccountLogin);
}

void ConnectLoginMono::ClickClose() {
    HOOK(this);
    LoginManager::Instance()->HideGameLoginUI();
}

void ConnectLoginMono::OnNotifyLoginHide(const Value::List& args) {
    HOOK(this, args);
    CloseThis();
}
