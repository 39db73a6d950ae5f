// The panel for a hero's three plans for auto play: how much hitting counts, how much being hit counts, and whether the
// rune skill is cast. Closing it saves the changes; it stays open until the server has accepted them.
#pragma once
#include "game/ui/kit/Screen.h"

WIDGET_MAP(AisettingpanelNode, "AISettingPanel", mask, panel, btn_close, btn_click_01, btn_click_02, btn_click_03,
           btn_click_11, btn_click_12, btn_click_13, btn_click_21, btn_click_22, btn_active_01, btn_active_02,
           btn_active_03, btn_active_11, btn_active_12, btn_active_13, btn_active_21, btn_active_22, lbl_hero,
           spr_hero);

class AISettingPanelMono : public Screen<AISettingPanelMono, AisettingpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "AISettingPanel", .layer = GUILayerType::Popup};

    using Screen::DemandOpen;
    void DemandOpen(int _actorID, int _newsID, int _teamID); // _newsID is 0 outside a battle
    void Start() override;
    void Refresh();
    void OnClickClose() override;
    void OnClosing() override;
    void AIPlanCallBack(Ptr<Tolvan::W5::Net::Request> request);

    int AI_atkPlanIndex = 1, AI_defPlanIndex = 1, AI_uniquePlanIndex = 1;
    int AI_atkPlanIndex_first = 1, AI_defPlanIndex_first = 1, AI_uniquePlanIndex_first = 1;
    int ActorID = 0, NewsID = 0, TeamID = 0;

private:
    struct Choice {
        const UINode &button, &marker;
        int& plan;
        int value;
    };
    std::vector<Choice> Choices();
    bool SendIfChanged();
};
