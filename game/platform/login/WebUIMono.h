// A web page inside the game; `WebViewUIShow` opens it. The device's web view lies over a placeholder. The page answers
// by going to "webview://" followed by a JSON object, which closes the screen.
//
// Queries and answers contain passwords and the token, so neither is logged.
#pragma once
#include "game/platform/login/WebViewUIShow.h"
#include "game/ui/kit/Screen.h"

namespace engine {
class WebView;
}

WIDGET_MAP(WebpanelNode, "WebPanel", btn_web_bg, btn_close, lbl_title, spr_webview);

class WebUIMono : public Screen<WebUIMono, WebpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "WebPanel", .layer = GUILayerType::Popup};
    bool SingleInstance() const override;

    void InitWebView();
    void SetWebViewTransform();
    void ShowNoticeWebView();
    Routine ShowWebDelay();
    void OnClickQuit();

    // ---- what the web view reports
    void WebviewMsgCallback(const std::string& message);
    void WebviewOnError(const std::string& error);
    void WebviewOnLoaded(const std::string& address);
    bool ShowsAccountPage() const; // it was opened for one, and is still on that page's host

    void OnCreate() override;
    void OnOpening() override;
    void OnClosing() override;
    void OnDestroy() override;

    // ---- set by whoever opens it
    ::WebViewType WebViewType{};
    std::string WebUrl, CustomTitleText;
    bool HideClose = false, isToggleShow = false;

    Ref<engine::WebView> webView;

private:
    std::string viewIsAt_; // the last address that it went to
    bool answered_ = false;
};
