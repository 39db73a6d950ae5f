// For designers: an actor's values and skills as an enemy of one mission.
#pragma once
#include "game/ui/kit/Screen.h"

struct ActorData;

WIDGET_MAP(EditortipspanelNode, "EditorTipsPanel", btn_close, lbl_content, spr_race, obj_Content, ScrollView,
           spr_break0, spr_break1, spr_break2, ScrollbarVertical, SlidingArea, Handle);

class EditorTipsPanel : public Screen<EditorTipsPanel, EditortipspanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "EditorTipsPanel", .layer = GUILayerType::Popup};

    void DemandOpenInit(int actorID, int missionID);
    void ShowDetail();
    void Start() override;

    Ptr<ActorData> actor;
    Ptr<ActorshowData> actorShow;
    Ptr<MissionData> m_mission;

private:
    void ShowParts();
    void ShowValues();
    void ShowWeaponSkills();
    void ShowSkills();
    void AddSkill(const char* kind, int skillId);
    void AddLine(const std::string& text);
};
