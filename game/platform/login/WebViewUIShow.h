// The web pages that the game shows. Each function returns true if its page opens inside the game. Without a web view
// the page opens in the browser, and `OnClose` is called at once, without a screen.
#pragma once
#include "game/ui/stack/GUIScreen.h"

class WebUIMono;

ENUMERATION(WebViewType, int, Notice, Term, PrivatePolicy, ChangePwd, ResetPwd, Binding, Userinfo, Register, ShopDetail,
            AnonRegister, BindRealName, PelmoQAWeb);

class WebViewUIShow {
public:
    using ScreenAction = TolvanEngine::ScreenAction;

    static bool ShowNoticeWeb(bool ToggleShow = false, ScreenAction OnClose = {});
    static bool ShowTermWeb();
    static bool ShowPrivatePolicyWeb();
    static bool ShowChangePwdWeb();
    static bool ShowResetPwdWeb();
    static bool ShowBindingWeb(ScreenAction OnClose = {});
    static bool ShowUserinfoWeb();
    static bool ShowRegisterWeb();
    static bool ShowShopDetailWeb(const std::string& connection);
    static bool ShowBindRealNameWeb(ScreenAction OnClose = {});
    static bool ShowPelmoQAWeb(ScreenAction OnClose = {});

    static void OpenInBrowser(const std::string& url); // tells the player if there is none
    static bool isSupportWebView();
    static bool ShowWebView(WebViewType webViewType, const std::string& url, bool ToggleShow = false,
                            ScreenAction OnClose = {}, const std::string& title = "", bool HideClose = false);
    // Acts on what a page has answered. Only the web API's own account pages can change who is logged in.
    static void OnWebviewMsgCallback(WebUIMono* screen, const std::string& type, const std::string& msg);
};
