// The settings: switches for this device, the publisher's services, the account, ways to stronger heroes and, on a
// desktop, the window. Rows of the system settings say which buttons an edition has. The screen itself stores nothing.
#pragma once
#include "game/ui/kit/Screen.h"

class LeftBtnGroupMono;

WIDGET_MAP(SyssettingpanelNode, "SysSettingPanel", mask, spr_lineBg, leftBtnGroup_Parent, spr_upLine, spr_downLine,
           goon, SettingScrollView, btn_open_1, btn_close_1, btn_open_2, btn_close_2, btn_open_3, btn_close_3,
           sys_94800042, btn_open_4, btn_close_4, sys_94800043, btn_open_5, btn_close_5, sys_94800044, btn_open_6,
           btn_close_6, kr_push, btn_open_7, btn_close_7, kr_push_night, btn_open_8, btn_close_8, serverGroup,
           btn_type1, btn_type4, btn_type9, btn_type5, btn_type2, btn_type3, btn_type6, btn_type7, btn_type8,
           AccountGroup, btn_gameCenter, lbl_gamecenter, btn_facebook, lbl_facebook, btn_google, lbl_google,
           btn_account1, btn_account2, lbl_account2, btn_binding, btn_delAccount, turnToGroup, turnScrollView,
           turnViewport, turnContent, btn_turn1, btn_turn2, btn_turn3, btn_turn4, btn_turn5, btn_turn6, btn_turn7,
           pcGroup, Resolution, Dropdown_Resolution, Label, Arrow, Template, Item, ItemBackground, ItemCheckmark,
           ItemLabel, Scrollbar, SlidingArea, Handle, Fullscreen, Dropdown_Fullscreen, Label_1, Arrow_1, Template_1,
           Item_1, ItemBackground_1, ItemCheckmark_1, ItemLabel_1, Scrollbar_1, SlidingArea_1, Handle_1,
           leftBtnGroup_Parent_1);

class SysSettingPanelMono : public Screen<SysSettingPanelMono, SyssettingpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "SysSettingPanel", .title = 80250001, .background = "uibg_task"};

    void DemandOpen(const std::string& param) override; // the first tab, by its handler's name: "OnClickMenu3"
    std::vector<std::string> PreloadAssets() const override;
    void PreloadAssetComplete() override;
    void RegisterCallBack() override;
    void Start() override;
    void Update() override;
    void OnClickClose() override;
    void OnClosing() override; // however it is closed

    // ---- the tabs. There is no fourth.
    void BtnGroupSetting();
    void OnClickMenu1(); // switches
    void OnClickMenu2(); // services
    void OnClickMenu3(); // account
    void OnClickMenu5(); // stronger heroes
    void OnClickMenu6(); // the window

    // ---- the switches. Each `Refresh` draws the switch with its number.
    void OnClick1(); // music
    void OnClick2(); // all other sound
    void OnClick3(); // seen stories play again
    void OnClick4(); // high frame rate
    void OnClick5(); // the reminder of full energy
    void OnClick6(); // reminders of events
    void OnClick7(); // the publisher's push messages
    void OnClick8(); // push messages at night
    void Refresh1();
    void Refresh2();
    void Refresh3();
    void Refresh4();
    void Refresh5();
    void Refresh6();
    void Refresh7();
    void Refresh8();
    void OnLinkupdate(); // the platform has answered a push switch

    // ---- the services
    void OnClickType1(); // notices
    void OnClickType2(); // a question
    void OnClickType3(); // a gift code
    void OnClickType4(); // the language of texts
    void OnClickType5(); // the community
    void OnClickType6(); // a coupon
    void OnClickType7(); // frequent questions
    void OnClickType8(); // the contact page
    void OnClickType9(); // the language of voices

    // ---- the account
    void RefreshUI();
    void OnClickAccount1(); // logs out
    void OnClickAccount2(); // the channel's account centre
    void OnClickBinding();
    void OnClickDelAccount();
    void OnClickFacebook();
    void OnClickGoogle();
    void OnClickGameCenter();

    // ---- ways to stronger heroes. The first four select a hero who would gain, or else the first one.
    void ClickTurnTo1(); // levels
    void ClickTurnTo2(); // better equipment
    void ClickTurnTo3(); // stigmata
    void ClickTurnTo4(); // the weapon's skill
    void ClickTurnTo5(); // the storeroom's equipment
    void ClickTurnTo6(); // the forge
    void ClickTurnTo7(); // the draw boxes

    // ---- the window
    void SetPCGroup();
    void On_ResolutionChanged(int index);
    void OnFullscreenModeChanged(int index);
    void ApplyPCSetting();
    void OnFullscreenChanged(bool isFullScreen); // for a layout that has a plain switch

    Ref<LeftBtnGroupMono> m_leftBtnGroup;
    int m_currentType = 0; // the tab that is shown
    std::string m_demandOpenParam;
    bool isPCsettingDirty = false; // applied in the next frame

private:
    bool ShowTab(int tab); // false if it is shown already
};
