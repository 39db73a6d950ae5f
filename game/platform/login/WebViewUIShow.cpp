#include "game/platform/login/WebViewUIShow.h"

#include "engine/io/Device.h"
#include "game/facade/CommonWords.h"
#include "game/framework/utils/Utils.h"
#include "game/net/web/ProtocolGame_HttpRequest.h"
#include "game/net/web/Responses.h"
#include "game/platform/AppConst.h"
#include "game/platform/login/LoginManager.h"
#include "game/platform/login/LoginSavedUsersInfo.h"
#include "game/platform/login/WebUIMono.h"
#include "game/ui/stack/GUIScreenManager.h"

using Pages = ProtocolGame_HttpRequest;

namespace {
enum { // word ids
    ChangePasswordTitle = 80310104,
    ResetPasswordTitle = 80310103,
    RegisterTitle = 80310118,
    ShopDetailTitle = 80003020,
    IsBound = 80310184,
    QuestionTitle = 80976021,
    NoBrowser = 80150093,
};

std::string Word(int id) { return Tol::inst().Word(id); }
} // namespace

// ---- the pages

bool WebViewUIShow::ShowNoticeWeb(bool ToggleShow, ScreenAction OnClose) {
    HOOK_RETURN(ToggleShow, OnClose);
    return ShowWebView(WebViewType::Notice, Pages::GetNoticeURL(), ToggleShow, OnClose);
}

bool WebViewUIShow::ShowTermWeb() {
    HOOK_RETURN();
    return ShowWebView(WebViewType::Term, Pages::GetTermURL(), false, {}, Word(words::Terms));
}

bool WebViewUIShow::ShowPrivatePolicyWeb() {
    HOOK_RETURN();
    return ShowWebView(WebViewType::PrivatePolicy, Pages::GetPrivatePolicyURL(), false, {}, Word(words::Privacy));
}

bool WebViewUIShow::ShowChangePwdWeb() {
    HOOK_RETURN();
    return ShowWebView(WebViewType::ChangePwd, Pages::GetChangePwdURL(), false, {}, Word(ChangePasswordTitle));
}

bool WebViewUIShow::ShowResetPwdWeb() {
    HOOK_RETURN();
    return ShowWebView(WebViewType::ResetPwd, Pages::GetResetPwdURL(), false, {}, Word(ResetPasswordTitle));
}

bool WebViewUIShow::ShowBindingWeb(ScreenAction OnClose) {
    HOOK_RETURN(OnClose);
    return ShowWebView(WebViewType::Binding, Pages::GetBindingURL(Tol::inst().deviceUniqueIdentifier()), false, OnClose,
                       Word(words::KeepTheGame));
}

bool WebViewUIShow::ShowUserinfoWeb() {
    HOOK_RETURN();
    return ShowWebView(WebViewType::Userinfo, Pages::GetUserinfoURL(), false, {}, Word(words::AccountCentre));
}

bool WebViewUIShow::ShowRegisterWeb() {
    HOOK_RETURN();
    return ShowWebView(WebViewType::Register, Pages::GetRegisterURL(), false, {}, Word(RegisterTitle));
}

bool WebViewUIShow::ShowShopDetailWeb(const std::string& connection) {
    HOOK_RETURN(connection);
    return ShowWebView(WebViewType::ShopDetail, Pages::GetShopDetailURL(connection), false, {}, Word(ShopDetailTitle));
}

bool WebViewUIShow::ShowBindRealNameWeb(ScreenAction OnClose) {
    HOOK_RETURN(OnClose);
    const std::string page = Pages::GetBindRealNameURL();
    // This page closes when it answers, so it needs no button. Without an address the notices open instead, and they
    // never answer.
    const bool hasAnswer = !page.empty();
    return ShowWebView(WebViewType::BindRealName, page, false, OnClose, Word(words::AccountCentre), hasAnswer);
}

bool WebViewUIShow::ShowPelmoQAWeb(ScreenAction OnClose) {
    HOOK_RETURN(OnClose);
    return ShowWebView(WebViewType::PelmoQAWeb, AppConst::HelpPage(), false, OnClose, Word(QuestionTitle));
}

// ---- showing one

void WebViewUIShow::OpenInBrowser(const std::string& url) {
    HOOK(url);
    if (!engine::OpenPage(url)) BaseMono::FeedBackTips(NoBrowser);
}

bool WebViewUIShow::isSupportWebView() {
    HOOK_RETURN();
    return TolvanEngine::Utils::ApplicationUtils::isSupportWebLogin;
}

bool WebViewUIShow::ShowWebView(WebViewType webViewType, const std::string& url, bool ToggleShow, ScreenAction OnClose,
                                const std::string& title, bool HideClose) {
    HOOK_RETURN(webViewType, url, ToggleShow, OnClose, title, HideClose);
    if (!isSupportWebView()) {
        OpenInBrowser(url);
        OnClose(nullptr);
        return false;
    }
    GUIScreenManager::ShowScreen(WebUIMono::Info.asset, [=](Ref<GUIScreen> screen) {
        auto& page = dynamic_cast<WebUIMono&>(*screen);
        page.WebViewType = webViewType;
        page.HideClose = HideClose;
        if (OnClose) page.Closed = OnClose;
        page.WebUrl = url.empty() ? Pages::GetNoticeURL() : url;
        page.isToggleShow = ToggleShow;
        if (!title.empty()) page.CustomTitleText = title;
    });
    return true;
}

void WebViewUIShow::OnWebviewMsgCallback(WebUIMono* screen, const std::string& type, const std::string& msg) {
    HOOK(screen, type, msg);
    if (!screen) return;
    if (type == "close") {
        if (screen->WebViewType == WebViewType::AnonRegister || screen->WebViewType == WebViewType::BindRealName)
            Tol::inst().TipsText(words::LogInAgain);
        return;
    }
    Response_WebBinding answer;
    const bool aboutAccount = type == "register" || type == "auth" || type == "binding";
    if (!aboutAccount || !screen->ShowsAccountPage() || !engine::FromJson(msg, answer)) return;

    auto login = LoginManager::Instance();
    if (answer.Status != 0) return login->handleRegisterFailed(answer.Status);
    if (type == "auth") return login->HandleRegisterSuccess(login->UserInfo->UserName, login->UserInfo->PassWord);
    login->HandleRegisterSuccess(answer.Account, answer.Password);
    if (type != "binding") return;
    Tol::inst().TipsText(IsBound);
    LoginSavedUsersInfo::Instance()->Remove(std::to_string(answer.OldUserId));
}
