// The account centre of the publishing platform's editions.
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/platform/channels/GamePotSDK.h"
#include "game/ui/kit/Screen.h"

WIDGET_MAP(GamepotsettingpanelNode, "GamePotSettingPanel", ExitButton, FacebookButton, GoogleButton, LogoutButton,
           NightPushStateButton, PrivacyButton, PushStateButton, TermsButton, WithDrawButton, MemberID, GoogleText,
           FacebookText, PushText, NightPushText, SettingUI, icon);

class GamePotSettingPanelMono : public Screen<GamePotSettingPanelMono, GamepotsettingpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "GamePotSettingPanel", .layer = GUILayerType::Popup};
    using LoginType = NCommon::LoginType;

    void RegisterCallBack() override {
        HOOK(this);
        Screen::RegisterCallBack();
        n.ExitButton.click([this] { CloseThis(); });
        n.GoogleButton.click([this] { FlipLink(LoginType::GOOGLE); });
        n.FacebookButton.click([this] { FlipLink(LoginType::FACEBOOK); });
        n.PushStateButton.click([this] { FlipPush(); });
        n.NightPushStateButton.click([this] { FlipNightPush(); });
        n.TermsButton.click([] { GamePotSDK::Instance()->ShowTerms(); });
        n.PrivacyButton.click([] { GamePotSDK::Instance()->ShowPrivacy(); });
        n.LogoutButton.click([] { GamePotSDK::Instance()->Logout(); });
        n.WithDrawButton.click([this] { AskToWithdraw(); });
        on(NotifyConst::GAMEPOT_LINK_UPDATE, [this](auto&) {
            ShowPush();
            ShowLinks();
        });
    }

    void Start() override {
        HOOK(this);
        ShowLinks();
        ShowPush();
        n.MemberID.text(GamePotSDK::Translated("회원번호 : ") + GamePotSDK::getMemberId());
    }

    void ShowLinks() {
        HOOK(this);
        n.GoogleText.text(
            GamePotSDK::Translated(GamePotSDK::isLinked(LoginType::GOOGLE) ? "Google 연결됨" : "Google 연결안됨"));
        n.FacebookText.text(GamePotSDK::Translated(GamePotSDK::isLinked(LoginType::FACEBOOK) ? "Facebook 연결됨"
                                                                                             : "Facebook 연결안됨"));
    }

    void ShowPush() {
        HOOK(this);
        const NPushInfo push = GamePotSDK::getPushStatus();
        n.PushText.text(GamePotSDK::Translated(push.enable ? "푸시 ON" : "푸시 OFF"));
        n.PushStateButton.color(push.enable ? active : dimmed);
        n.NightPushText.text(GamePotSDK::Translated(push.night ? "야간푸시 ON" : "야간푸시 OFF"));
        n.NightPushStateButton.color(push.night ? active : dimmed);
    }

    void FlipLink(LoginType provider) {
        HOOK(this, provider);
        if (GamePotSDK::isLinked(provider))
            GamePotSDK::Instance()->deleteLinking(provider);
        else
            GamePotSDK::Instance()->createLinking(provider);
    }

    void FlipPush() {
        HOOK(this);
        GamePotSDK::Instance()->setPushStatus(!GamePotSDK::getPushStatus().enable);
        ShowPush();
    }

    void FlipNightPush() {
        HOOK(this);
        GamePotSDK::Instance()->setPushNightStatus(!GamePotSDK::getPushStatus().night);
        ShowPush();
    }

    void AskToWithdraw() {
        HOOK(this);
        GamePotSDK::ShowCommonPopup(
            "", GamePotSDK::Translated("계정 탈퇴 시, 관련 데이터가 모두 사라지게 됩니다. 탈퇴 하시겠습니까?"), "",
            [] { GamePotSDK::Instance()->DeleteMember(); }, Tol::inst().Word(words::Cancel));
    }

    engine::Color active{14 / 255.f, 247 / 255.f, 38 / 255.f, 1}, dimmed{182 / 255.f, 178 / 255.f, 166 / 255.f, 1};
};
SCREEN(GamePotSettingPanelMono, KEEPS(GamePotSettingPanelMono, active, dimmed));
