// The login with one of the game's own accounts. If one is remembered, it closes at once and logs in automatically.
// Accounts are created, and their passwords changed, on the web API's pages.
#pragma once
#include "game/ui/kit/Screen.h"

WIDGET_MAP(LoginpanelNode, "LoginPanel", mask, obj_board, obj_loginshow, lbl_title, lbl_uid_pre, lbl_uid_tips,
           lbl_pwd_pre, lbl_pwd_tips, inp_uid, inp_pwd, btn_register, btn_middle, btn_changePwd, btn_resetPwd,
           btn_close);

ENUMERATION(LoginUIMode, int, AccountLogin, AccountRegister, AccountBind, LoginSelectMode, AutoLogin, HideALL);

class ConnectLoginMono : public Screen<ConnectLoginMono, LoginpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "LoginPanel", .layer = GUILayerType::Popup};
    using LoginUIMode = ::LoginUIMode;

    // ---- what it shows
    void CheckShowAutoLoginUI();
    LoginUIMode UIMode() const;
    void SetUIMode(LoginUIMode mode);
    void RefreshUI();
    void SetGameLoginUI();
    void SetRegisterUI();
    void SetAutoLoginUI();
    bool SetInputFieldInfo(); // what is typed becomes the current account

    // ---- its buttons
    void ClickLogin();
    void ClickRegister();
    void ClickLeft();
    void ClickMiddle();
    void ClickRight();
    void ClickGuestLogin(); // for scripts to replace
    void ClickChangePassword();
    void ClickResetPassword();
    void ClickShowRegister();
    void ClickChangeAccount();
    void ClickAccountLogin();
    void ClickClose();
    void OnNotifyLoginHide(const Value::List& args);

    void OnCreate() override;
    void Start() override;

    LoginUIMode m_UIMode = LoginUIMode::AccountLogin;
    bool isAccountBind = false;

private:
    void ShowAccount();
    bool IsFilledIn(); // if not, tells the player
};
