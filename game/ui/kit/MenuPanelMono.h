// The bar at the top, open from the login on. In the lobby it shows who the player is; over a screen with a title it
// shows that title, a back button and a home button. Both have up to three currencies and the server's notices.
//
//   if (auto* menu = MenuPanel()) menu->SetMenuShow(Tol::GoldId, Tol::CrystalID, Tol::EquipSplitID);
#pragma once
#include "game/ui/kit/LevelEffects.h"
#include "game/ui/kit/Screen.h"

namespace Tolvan::W5::Common {
struct ProtoMsg;
}

WIDGET_MAP(MenupanelNode, "MenuPanel", btn_back, btn_help, btn_home, btn_setting, btn_user, spr_notice, lbl_notice_1,
           lbl_notice_2, lbl_notice_3, main, other, spr_userHead, lbl_nickname, spr_expbar, lbl_lv, lbl_panelTitle,
           spr_help_tween, menuControl, btn_menuBg_1, spr_menuIcon_1, lbl_menu_1, btn_menuBg_2, spr_menuIcon_2,
           lbl_menu_2, btn_menuBg_3, spr_menuIcon_3, lbl_menu_3, btngroup, userInfo);

class MenuPanelMono : public Screen<MenuPanelMono, MenupanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "MenuPanel", .layer = GUILayerType::Menu};
    bool ManualClose() const override;
    bool isCheckTopShow() const override;
    std::vector<std::string> PreloadAssets() const override;

    // ---- currencies. A slot without an item is hidden.
    void SetMenuShow(int id1, int id2, int id3);
    void SetMenuShow(const std::string& ids); // joined by "|"; "" changes nothing
    void SetDefaultCoinShow();                // energy, coins, crystals
    void RefreshTopInfos();

    // ---- its two layouts
    bool MenuBackActive() const;                  // the back button is shown
    void SetTitleQuit(const Value::List& args);   // word, screen, page of help, whether it has a home button
    void CloseTitle(const Value::List& args);     // the screen that is gone
    void HomePanelState(const Value::List& args); // whether the lobby is open
    void SetActiveManual(const Value::List& args);
    void HeadNameRefresh();
    void UpdateUserLv();

    // ---- buttons
    void OnClickQuit();
    void Android_EscBack();
    void OnClickHome();
    void OnClickHelp();
    void OnClickRecharge();

    void SysNotice(const Value::List& args); // a ProtoMsg, which waits for its turn

    void RegisterCallBack() override;
    void Start() override;
    void Update() override;

    std::optional<std::array<int, 3>> m_showIds;
    Ref<GUIScreen> m_currentGui; // whose title it shows
    int m_helpId = 0;
    LevelEffects ledict;
    std::vector<Ptr<Tolvan::W5::Common::ProtoMsg>> m_msgList;
    int m_playCount = 0;           // notices that are running
    Ref<SceneObject> m_noticeNode; // the label of the latest one
    double lastTime = 0;

private:
    void HangFromTheTop();
    void SetMenuShowDetail(int id, SceneObject& background, SceneObject& icon, SceneObject& label);
    const UINode* FreeNoticeLabel(); // null while all are running
    Routine PlayNotice();
};
