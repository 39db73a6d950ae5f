// Reveals the first item of an answer: equipment is hammered into shape, then its name appears. The next tap passes the
// whole answer on to the reward screens.
#pragma once
#include "game/ui/kit/Screen.h"

WIDGET_MAP(DevaniplaypanelNode, "DevAniPlayPanel", EquipItemParent, lbl_weaponName, ui_eff_nameplate,
           ui_eff_revealquality, ui_eff_revealquality_1, ui_eff_excellentmaking, ui_eff_excellentmaking_1);

class DevAniPlayPanelMono : public Screen<DevAniPlayPanelMono, DevaniplaypanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "DevAniPlayPanel", .layer = GUILayerType::Popup};

    void Demand(Ptr<Tolvan::W5::Net::Request> request); // before or after it has opened; another call starts over
    void Init();
    void OnOpened() override;
    void Play(); // closes if there is nothing to reveal
    void PlayQualitySound();
    Routine YieldPlay();
    void OnClickClose() override;

    Ptr<BaseData> m_base;
    Ptr<Tolvan::W5::Net::Request> m_Request;

private:
    RoutineHandle reveal_;
};
