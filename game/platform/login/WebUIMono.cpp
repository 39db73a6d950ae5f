#include "game/platform/login/WebUIMono.h"

#include "engine/base/Rect.h"
#include "engine/base/Strings.h"
#include "engine/service/WebView.h"
#include "engine/ui/Canvas.h"
#include "game/facade/CommonWords.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/framework/extensions/ScreenExtensions.h"
#include "game/net/web/Responses.h"
#include "game/net/web/ServerConst.h"
#include "game/ui/stack/GUIScreenManager.h"

using engine::LogInfo;

SCREEN(WebUIMono, KEEPS(WebUIMono, WebViewType, CustomTitleText, HideClose, isToggleShow));

static constexpr std::string_view AnswerMark = "webview://";

static std::string WithoutQuery(const std::string& address) { return address.substr(0, address.find_first_of("?#")); }

// Scheme, host and port; "" if it isn't an address.
static std::string OriginOf(const std::string& address) {
    const size_t host = address.find("://");
    return host == address.npos ? "" : engine::ToLower(address.substr(0, address.find_first_of("/?#", host + 3)));
}

// ---- life cycle

bool WebUIMono::SingleInstance() const {
    HOOK_RETURN(this);
    return false;
}

void WebUIMono::OnCreate() {
    HOOK(this);
    Screen::OnCreate();
    n.btn_close.click([this] { OnClickQuit(); });
    InitWebView();
    n.spr_webview.color({1, 1, 1, 0});
}

void WebUIMono::InitWebView() {
    HOOK(this);
    auto message = [this](const std::string& text) { WebviewMsgCallback(text); };
    auto error = [this](const std::string& text) {
        LogInfo("CallOnError[{0}]", WithoutQuery(text));
        WebviewOnError(text);
    };
    auto started = [this](const std::string& address) {
        viewIsAt_ = address;
        LogInfo("CallOnStarted[{0}]", WithoutQuery(address));
    };
    auto loaded = [this](const std::string& address) {
        viewIsAt_ = address;
        LogInfo("CallOnLoaded[{0}]", WithoutQuery(address));
        WebviewOnLoaded(address);
    };
    webView = &engine::WebView::Attach(*n.spr_webview.SceneObject());
    webView->Init({{this, message}, {this, error}, {this, started}, {this, loaded}});
    webView->AddHeader("Cache-Control", "no-cache,must-revalidate");
    webView->AddHeader("Pragma", "no-cache");
    webView->AddHeader("Expires", "0");
}

void WebUIMono::OnOpening() {
    HOOK(this);
    Screen::OnOpening();
    if (HideClose) n.btn_close.hide();
    n.lbl_title.text(CustomTitleText.empty() && WebViewType == WebViewType::Notice ? Tol::inst().Word(words::Notices)
                                                                                   : CustomTitleText);
    SetWebViewTransform();
    ShowNoticeWebView();
}

void WebUIMono::OnClickQuit() {
    HOOK(this);
    CloseThis();
}

void WebUIMono::OnClosing() {
    HOOK(this);
    Screen::OnClosing();
    if (webView) webView->SetVisible(false);
}

void WebUIMono::OnDestroy() {
    HOOK(this);
    if (webView) webView->SetVisible(false);
    Screen::OnDestroy();
}

// ---- the page

void WebUIMono::SetWebViewTransform() {
    HOOK(this);
    const engine::Rect place =
        TolvanEngine::Extensions::GetScreenRect(*n.spr_webview.UIRect(), *GUIScreenManager::RootCanvas());
    float left = 0, right = 0, top = 0, bottom = 0;
    TolvanExtensions::GetWebViewMargin(place, left, right, top, bottom);
    webView->SetMargins(int(left), int(top), int(right), 0);
}

void WebUIMono::ShowNoticeWebView() {
    HOOK(this);
    LogInfo("webView.LoadURL{0}", WithoutQuery(WebUrl));
    if (WebUrl.starts_with("http")) webView->Load(engine::Replace(WebUrl, " ", "%20"));
    webView->SetVisible(true);
}

Routine WebUIMono::ShowWebDelay() {
    HOOK_ROUTINE(this);
    co_await Seconds(1);
    ShowNoticeWebView();
}

// ---- what the web view reports

void WebUIMono::WebviewMsgCallback(const std::string& message) {
    HOOK(this, message);
    if (!message.starts_with(AnswerMark) || answered_) return;
    const std::string json = message.substr(AnswerMark.size());
    Response_WebBase answer;
    if (!engine::FromJson(json, answer)) return engine::LogWarning("CallFromJS: the message is not valid JSON");
    LogInfo("CallFromJS[{0} {1}]", answer.Type, answer.Status);
    answered_ = true;
    CloseThis();
    WebViewUIShow::OnWebviewMsgCallback(this, answer.Type, json);
}

bool WebUIMono::ShowsAccountPage() const {
    HOOK_RETURN(this);
    const char* page = nullptr;
    switch (WebViewType) {
    case WebViewType::ChangePwd: page = ServerConst::HTML_ChangePwd; break;
    case WebViewType::ResetPwd: page = ServerConst::HTML_ResetPwd; break;
    case WebViewType::Binding: page = ServerConst::HTML_Binding; break;
    case WebViewType::Userinfo: page = ServerConst::HTML_Userinfo; break;
    case WebViewType::Register:
    case WebViewType::AnonRegister: page = ServerConst::HTML_Register; break;
    case WebViewType::BindRealName: page = ServerConst::HTML_BindRealName; break;
    default: return false;
    }
    const std::string origin = OriginOf(ServerConst::GetURL(page));
    return !origin.empty() && OriginOf(WebUrl) == origin && OriginOf(viewIsAt_) == origin;
}

void WebUIMono::WebviewOnError(const std::string& error) {
    HOOK(this, error);
    engine::LogError("The page cannot be shown: {0}", WithoutQuery(error));
    n.btn_close.show(); // a page that closes with its answer has no button, and won't answer any more
}

void WebUIMono::WebviewOnLoaded(const std::string& address) {
    HOOK(this, address);
    LogInfo("{0}", WithoutQuery(address));
}
