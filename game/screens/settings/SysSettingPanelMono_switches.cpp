// The eight switches. Each is two buttons, of which one is shown.
#include "game/screens/settings/SysSettingPanelMono.h"

#include "game/data/GamePlayerInfomation.h"
#include "game/platform/channels/GamePotSDK.h"
#include "game/story/sound/SoundManager.h"
#include "game/ui/kit/UIEventListener.h"

using Device = GamePlayerInfomation;

static constexpr int Effects = 1, Music = 3, AllButMusic[] = {1, 2, 4}; // channels of sound

static SoundManager& Sounds() { return *Tol::inst().soundManager; }

static void ShowSwitch(const UINode& turnsOn, const UINode& turnsOff, bool on) {
    turnsOn.show(!on);
    turnsOff.show(on);
}

void SysSettingPanelMono::OnClick1() {
    HOOK(this, UIEventListener::Clicked());
    Sounds().Sound_ON_OFF(Music, !Sounds().IsMute(Music));
    Refresh1();
}

void SysSettingPanelMono::Refresh1() {
    HOOK(this);
    ShowSwitch(n.btn_open_1, n.btn_close_1, !Sounds().IsMute(Music));
}

void SysSettingPanelMono::OnClick2() {
    HOOK(this, UIEventListener::Clicked());
    const bool mute = !Sounds().IsMute(Effects);
    for (int channel : AllButMusic) Sounds().Sound_ON_OFF(channel, mute);
    Refresh2();
}

void SysSettingPanelMono::Refresh2() {
    HOOK(this);
    ShowSwitch(n.btn_open_2, n.btn_close_2, !Sounds().IsMute(Effects));
}

void SysSettingPanelMono::OnClick3() {
    HOOK(this, UIEventListener::Clicked());
    Tol::inst().Setm_isPlayMoreTimes(!Tol::inst().m_isPlayMoreTimes());
    Refresh3();
}

void SysSettingPanelMono::Refresh3() {
    HOOK(this);
    ShowSwitch(n.btn_open_3, n.btn_close_3, Tol::inst().m_isPlayMoreTimes());
}

void SysSettingPanelMono::OnClick4() {
    HOOK(this, UIEventListener::Clicked());
    Device::SetHighFrameRate_Enable(!Device::HighFrameRate_Enable());
    Tol::CheckFrameRate();
    Refresh4();
}

void SysSettingPanelMono::Refresh4() {
    HOOK(this);
    ShowSwitch(n.btn_open_4, n.btn_close_4, Device::HighFrameRate_Enable());
}

void SysSettingPanelMono::OnClick5() {
    HOOK(this, UIEventListener::Clicked());
    Device::SetNotification_Energy_Enable(!Device::Notification_Energy_Enable());
    Tol::CheckAllLocalNotification();
    Refresh5();
}

void SysSettingPanelMono::Refresh5() {
    HOOK(this);
    ShowSwitch(n.btn_open_5, n.btn_close_5, Device::Notification_Energy_Enable());
}

void SysSettingPanelMono::OnClick6() {
    HOOK(this, UIEventListener::Clicked());
    Device::SetNotification_Activity_Enable(!Device::Notification_Activity_Enable());
    Tol::CheckAllLocalNotification();
    Refresh6();
}

void SysSettingPanelMono::Refresh6() {
    HOOK(this);
    ShowSwitch(n.btn_open_6, n.btn_close_6, Device::Notification_Activity_Enable());
}

// ---- the platform stores the last two, so they are drawn when it has answered

void SysSettingPanelMono::OnClick7() {
    HOOK(this, UIEventListener::Clicked());
    GamePotSDK::Instance()->setPushStatus(!GamePotSDK::getPushStatus().enable);
}

void SysSettingPanelMono::Refresh7() {
    HOOK(this);
    ShowSwitch(n.btn_open_7, n.btn_close_7, GamePotSDK::getPushStatus().enable);
}

void SysSettingPanelMono::OnClick8() {
    HOOK(this, UIEventListener::Clicked());
    GamePotSDK::Instance()->setPushNightStatus(!GamePotSDK::getPushStatus().night);
}

void SysSettingPanelMono::Refresh8() {
    HOOK(this);
    ShowSwitch(n.btn_open_8, n.btn_close_8, GamePotSDK::getPushStatus().night);
}

void SysSettingPanelMono::OnLinkupdate() {
    HOOK(this);
    Refresh7();
    Refresh8();
}
