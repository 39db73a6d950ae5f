// What covers the screens while the client waits: for a change of scene, for screens to be loaded, for the server, for
// a purchase. It is always open, and shows and hides by the notifications of whoever makes the player wait.
#pragma once
#include "game/ui/kit/Screen.h"

WIDGET_MAP(WaitpanelNode, "waitPanel", spr_loading, spr_loading_left, spr_loading_right, lbl_loadTips, wait_mask,
           net_loading, net_loading_eff, net_loading_black, ui_eff_loading, res_Loading, res_loading_eff,
           spr_Animation);

class WaitPanelMono : public Screen<WaitPanelMono, WaitpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "waitPanel", .layer = GUILayerType::Overlay};
    bool ManualClose() const override;
    bool isCheckTopShow() const override;

    static bool AwaitsAnswer(); // the client waits for a server or the channel
    static bool AwaitsGoods();  // the client waits for goods that the player has just paid for
    bool IsWaitActive() const;  // any part of it can be seen
    bool IsResLoadShow() const;

    void LoadShow(const Value::List& args = {}); // the picture between two scenes
    void LoadHide(const Value::List& args = {});
    void WaitShowNotify(const Value::List& args = {}); // only blocks taps
    void WaitHideNotify(const Value::List& args = {});
    void ResLoadShow(const Value::List& args = {}); // counted: it takes as many hides as shows
    void ResLoadHide(const Value::List& args = {});
    void OnChargeStart(const Value::List& args = {});
    void OnChargeEnd(const Value::List& args = {});
    void OnChargeFaild(const Value::List& args = {});
    void OnChargeSucess(const Value::List& args = {});
    void OnChargePaid(); // according to the channel; the server still has to deliver
    void NetShow();
    void NetHide();
    void ShowNetWait(bool isShow); // the animation starts only if the wait takes a while
    void CheckResLoad();

    void RegisterCallBack() override;
    void Update() override;

    bool isNet = false, ForceNetShow = false, CacheNetShow = false, m_isOpenLoading = false;
    float NetShowDelayTime = 1;
    int ResLoadCount = 0;
    RoutineHandle NetAnimRoutine, ResLoadRoutine;

private:
    void ChargeOver(const char* how);
    Routine AwaitGoods();
    Routine ShowNetAnim(float delay);
    Routine ShowResLoad();

    RoutineHandle goods_;
};
