// The choice of a login provider, in the Korean and Japanese editions. It first asks for agreement to the terms, and
// logs in automatically if the platform remembers a login. Its buttons are in a template of the edition's own.
#include "game/data/GamePlayerInfomation.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/net/web/HttpRequestManager.h"
#include "game/platform/GameSetting.h"
#include "game/platform/channels/SDKManager.h"
#include "game/platform/login/LoginManager.h"
#include "game/ui/kit/Screen.h"

WIDGET_MAP(ThirtyloginpanelNode, "ThirtyLoginPanel", mask);

ENUMERATION(ThirtyLoginUIMode, int, AccountLogin, AutoLogin, ShowAgree);

class ThirtyLoginPanelMono : public Screen<ThirtyLoginPanelMono, ThirtyloginpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "ThirtyLoginPanel", .layer = GUILayerType::Popup};
    using LoginUIMode = ThirtyLoginUIMode;

    BuildRetail retail() const {
        HOOK_RETURN(this);
        return GameSetting::Instance()->retail_build;
    }

    std::string LoginPanelName() const {
        HOOK_RETURN(this);
        return IsKorean() ? "ThirtyLoginPanel_kr" : "ThirtyLoginPanel_jp";
    }

    std::vector<std::string> PreloadAssets() const override {
        HOOK_RETURN(this);
        return {LoginPanelName()};
    }

    void PreloadAssetComplete() override {
        HOOK(this);
        Screen::PreloadAssetComplete();
        MainPanel = AddChildSync(LoginPanelName(), &Owner());
        p_node = &BaseNode::Of<BaseNode>(*MainPanel);
        Init();
    }

    void Init() {
        HOOK(this);
        using Me = ThirtyLoginPanelMono;
        const bool korean = IsKorean();
        Offer<&Me::OnClickGoogle>("google", korean ? LogInWithGoogle : words::Google);
        Offer<&Me::OnClickFaceBook>("facebook", korean ? LogInWithFacebook : words::Facebook);
        Offer<&Me::OnClickNaver>("naver", korean ? LogInWithNaver : Naver);
        Offer<&Me::OnClickGuest>("guest", korean ? LogInAsGuest : Guest);
        if (korean)
            Offer<&Me::OnClickApple>("apple", LogInWithApple);
        else
            Offer<&Me::OnClickGameCenter>("gamecenter", words::GameCenter);
        on(NotifyConst::HIDE_LOGIN_UI, [this](auto&) { CloseThis(); });
        on(NotifyConst::Login_Refresh, [this](auto&) { CheckShowAutoLoginUI(); });
        on(NotifyConst::Agree_Refresh, [this](auto&) { CheckShowAutoLoginUI(); });
        LoginManager::Instance()->LoadOld();
    }

    void OnOpened() override {
        HOOK(this);
        Screen::OnOpened();
        CheckShowAutoLoginUI();
    }

    // ---- what it shows

    void CheckShowAutoLoginUI() {
        HOOK(this);
        auto login = LoginManager::Instance();
        if (SDKManager::Instance()->isShowAgree() && !GamePlayerInfomation::IsGameAgreed())
            SetUIMode(LoginUIMode::ShowAgree);
        else if (login->ForceShowLogin || !login->isCanAutoLogin())
            SetUIMode(LoginUIMode::AccountLogin);
        else
            SetUIMode(LoginUIMode::AutoLogin);
    }

    LoginUIMode UIMode() const {
        HOOK_RETURN(this);
        return m_UIMode;
    }

    void SetUIMode(LoginUIMode mode) {
        HOOK(this, mode);
        m_UIMode = mode;
        RefreshUI();
    }

    void RefreshUI() {
        HOOK(this);
        BtnGroupActive(m_UIMode == LoginUIMode::AccountLogin);
        if (m_UIMode == LoginUIMode::ShowAgree) return SDKManager::Instance()->ShowAgree();
        if (m_UIMode == LoginUIMode::AutoLogin) return SDKAutoLogin();
        Widget("btn_google").show();
        Widget("btn_naver").show();
        Widget(IsKorean() ? "btn_apple" : "btn_gamecenter").hide();
        Widget("btn_guest").hide();
    }

    void BtnGroupActive(bool _active) {
        HOOK(this, _active);
        Widget("LoginBtnGroup").show(_active);
        if (IsKorean()) Widget("kr_frame").show(_active);
    }

    // ---- logging in

    void SDKAutoLogin() {
        HOOK(this);
        Begin(&LoginManager::AutoLogin);
    }

    void SDKLogin() {
        HOOK(this);
        Begin(&LoginManager::Login);
    }

    void OnClickGoogle() {
        HOOK(this);
        Pick(SDKLoginType::GOOGLE);
    }
    void OnClickFaceBook() {
        HOOK(this);
        Pick(SDKLoginType::FACEBOOK);
    }
    void OnClickNaver() {
        HOOK(this);
        Pick(SDKLoginType::NAVER);
    }
    void OnClickGuest() {
        HOOK(this);
        Pick(SDKLoginType::GUEST);
    }
    void OnClickGameCenter() {
        HOOK(this);
        Pick(SDKLoginType::GAMECENTER);
    }
    void OnClickApple() {
        HOOK(this);
        Pick(SDKLoginType::APPLE);
    }

    LoginUIMode m_UIMode = LoginUIMode::AccountLogin;
    Ref<SceneObject> MainPanel;
    Ref<BaseNode> p_node;

private:
    enum { // word ids
        Guest = 80310107,
        Naver = 80310207,
        LogInWithGoogle = 80310210,
        LogInWithFacebook = 80310211,
        LogInWithNaver = 80310212,
        LogInWithApple = 80310213,
        LogInAsGuest = 80310214,
    };

    bool IsKorean() const { return retail() == BuildRetail::Korea; }
    const UINode& Widget(const std::string& name) { return *engine::Checked(p_node->GetUINode(name)); }

    template <auto OnClick> void Offer(const std::string& provider, int word) {
        Widget("btn_" + provider).click(Action<>::Of<OnClick>(this));
        Widget("lbl_" + provider).text(word);
    }

    void Pick(SDKLoginType provider) {
        SDKManager::Instance()->SDKLoginType = provider;
        SDKLogin();
    }

    // Starts a login, unless one is running: the platform reports a remembered login before the web API has answered,
    // and that must not start a second one. Every login ends by closing this screen.
    void Begin(void (LoginManager::*login)()) {
        if (loggingIn_) return;
        (*LoginManager::Instance().*login)();
        loggingIn_ = SDKManager::Instance()->isLoading() || HttpRequestManager::Instance()->isWorking();
    }

    bool loggingIn_ = false;
};
SCREEN(ThirtyLoginPanelMono, KEEPS(ThirtyLoginPanelMono, m_UIMode, MainPanel, p_node));
