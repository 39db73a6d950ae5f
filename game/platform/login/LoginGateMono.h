// The title screen. A touch asks the web API where the game server is and hands over to `LoginManager`; once the game
// server has accepted the login, the gate asks a new player for a name and starts the game. A row of the table Login
// sets its look.
#pragma once
#include "game/net/web/Response_Allin1.h"
#include "game/net/wire/Enumerations.h"
#include "game/ui/kit/Screen.h"

struct LoginData;

WIDGET_MAP(LogingatepanelNode, "LoginGatePanel", obj_Render, btn_bgbtn, otherEffParent, spr_fadelogo, btn_touchtostart,
           lbl_touchtostart, btn_group_left, btn_changeAccount, lbl_changeAccount, btn_openningVideo, btn_notice,
           lbl_notice, btn_qa, btn_twitter, obj_chinaTips, lbl_copyright, Version, lbl_nativeVersion, lbl_assetVersion,
           lbl_userid);

class LoginGateMono : public Screen<LoginGateMono, LogingatepanelNode> {
public:
    using Commands = Tolvan::W5::Common::Commands;
    static constexpr ScreenInfo Info{
        .asset = "LoginGatePanel", .background = "uibg_homebackground", .music = Tol::SYS_bgm_gate};

    // ---- its looks
    std::string BGEffName() const override;
    std::vector<std::string> PreloadAssets() const override; // also chooses the row of Login
    void PreloadAssetComplete() override;
    void InitSpineShow();
    void ShowTouchStart();
    void HideTouchStart();

    // ---- its buttons
    void OnClickTouchStart();
    void OnClickChangeAccount();
    void OnClickNotice();
    void OnClickQA();
    void OnClickTwitter();
    void OnClickOpeningVideo();

    // ---- the way in
    void RequestGetAllinOne();
    void OnGet_AllinOne(Ptr<TolvanEngine::Net::HttpRequest> request);
    void ProcessNoticState(NoticeState state, bool& showLogin, bool& webViewShown);
    void OnNotifyLoginShow(const Value::List& args);
    void OnNotifyLoginHide(const Value::List& args);
    void OnClose(Commands errCode);
    void OperationRequestError(const Value::List& _param);
    void GameStart(bool isRegister);
    void EnterGame();

    void OnCreate() override;
    void Start() override;
    void OnDestroy() override;

    mutable Ptr<LoginData> m_loginData; // may be null
    mutable std::string excelBgEffName;
    mutable std::vector<int> m_effIds;

private:
    void ShowTexts();
    void FadeLogoIn();
    void TellMishaps();
    void GiveUpConnecting();
    void ReadBootstrap(const TolvanEngine::Net::HttpRequest& request, bool& showLogin, bool& webViewShown);
};
