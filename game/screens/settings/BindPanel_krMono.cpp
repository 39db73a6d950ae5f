// Links a guest of the publishing platform to an outside account, so that their progress outlives the device.
#include "game/facade/NotifyConst.h"
#include "game/platform/channels/GamePotSDK.h"
#include "game/ui/kit/Screen.h"
#include "game/ui/kit/UIEventListener.h"

WIDGET_MAP(Bindpanel_KrNode, "BindPanel_kr", btn_facebook, btn_google, btn_apple, btn_naver, btn_ok, LoginBtnGroup);

static constexpr int NowLinked = 80310233; // a word's id

class BindPanel_krMono : public Screen<BindPanel_krMono, Bindpanel_KrNode> {
public:
    static constexpr ScreenInfo Info{.asset = "BindPanel_kr", .layer = GUILayerType::Popup};
    using enum NCommon::LoginType;

    void RegisterCallBack() override {
        HOOK(this);
        Screen::RegisterCallBack();
        n.btn_facebook.click([this] { OnClickFacebookButton(); });
        n.btn_google.click([this] { OnClickGoogleButton(); }).show();
        n.btn_apple.click([this] { OnClickApple(); }).hide();
        n.btn_naver.click([this] { OnClickNaver(); }).hide();
        n.btn_ok.click([this] { CloseThis(); });
        on(NotifyConst::GAMEPOT_LINK_UPDATE, [this](auto&) { OnLinkupdate(); });
    }

    void OnClickFacebookButton() {
        HOOK(this, UIEventListener::Clicked());
        GamePotSDK::Instance()->createLinking(FACEBOOK);
    }

    void OnClickGoogleButton() {
        HOOK(this, UIEventListener::Clicked());
        GamePotSDK::Instance()->createLinking(GOOGLE);
    }

    void OnClickApple() {
        HOOK(this, UIEventListener::Clicked());
        GamePotSDK::Instance()->createLinking(APPLE);
    }

    void OnClickNaver() {
        HOOK(this, UIEventListener::Clicked());
        GamePotSDK::Instance()->createLinking(NAVER);
    }

    void OnLinkupdate() {
        HOOK(this);
        linkingStatusUpdate();
    }

    void linkingStatusUpdate() {
        HOOK(this);
        if (std::ranges::none_of(std::array{GOOGLE, FACEBOOK, NAVER, APPLE}, GamePotSDK::isLinked)) return;
        Notify(NotifyConst::UI_REFRESH);
        tips(NowLinked);
        CloseThis();
    }
};
SCREEN(BindPanel_krMono);
