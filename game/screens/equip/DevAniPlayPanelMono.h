// Reveals the first thing that an answer has granted: equipment is hammered into shape, then its name appears. The tap
// after that hands the whole answer to the rewards.
#pragma once
#include "game/ui/kit/Screen.h"

WIDGET_MAP(DevaniplaypanelNode, "DevAniPlayPanel", EquipItemParent, lbl_weaponName, ui_eff_nameplate,
           ui_eff_revealquality, ui_eff_revealquality_1, ui_eff_excellentmaking, ui_eff_excellentmaking_1);

class DevAniPlayPanelMono : public Screen<DevAniPlayPanelMono, DevaniplaypanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "DevAniPlayPanel", .layer = GUILayerType::Popup};

    void Demand(Ptr<Tolvan::W5::Net::Request> request); // before or after it has opened; a further one begins anew
    void Init();
    void OnOpened() override;
    void Play(); // without anything to reveal it closes
    void PlayQualitySound();
    Routine YieldPlay();
    void OnClickClose() override;

    Ptr<BaseData> m_base;
    Ptr<Tolvan::W5::Net::Request> m_Request;

private:
    RoutineHandle reveal_;
};
