// The teams of a world cup, of which the player backs one for good. The hub opens it with the teams' marks from the web
// API, and learns of the choice from "ui_worldcup_flag_refresh".
#pragma once
#include "game/ui/kit/Screen.h"

struct ResultData;

WIDGET_MAP(ChooscountrypanelNode, "ChoosCountryPanel", mask, ScrollView, countryGrid, spr_country, lbl_teamName);

class ChooseCountryPanelMono : public Screen<ChooseCountryPanelMono, ChooscountrypanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "ChoosCountryPanel", .layer = GUILayerType::Popup};
    static Ptr<ResultData> RowOf(int sign); // the team's row with the lowest id, or null

    using Screen::DemandOpen;
    void DemandOpen(int activityId, std::vector<int> teams);
    void Start() override;
    void ShowDetail();
    void InitItem(SceneObject& item, Ptr<ResultData> team);
    void OnClickItem(Ptr<ResultData> team);
    void WorldCupFanBack(Ptr<TolvanEngine::Net::HttpRequest> request);

    int m_activitiMainId = 0;
    std::vector<int> signs;
    int m_currentSign = 0; // the last one confirmed
};
