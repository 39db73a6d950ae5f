// The hub's page for an activity that counts something: a picture with the count and its bar, and below it the steps
// with their rewards. One instance serves all such activities.
#pragma once
#include "game/ui/kit/Screen.h"

class ActiveShowPanelMono;
struct ActivitydetailsData;
struct ActivitymainData;

WIDGET_MAP(TaskheadactivityNode, "TaskHeadActivity", spr_taskheadBg, btn_taskHead, lbl_taskHead_0, lbl_taskHead_1,
           lbl_taskHead_2, lbl_taskHead_3, TaskItemGrid_head, lbl_progress_head, spr_progress_head, ScrollView_1,
           ScrollbarVertical_1, SlidingArea_1, Handle_1);

class TaskHeadActivityMono : public ScreenPart<TaskHeadActivityMono, TaskheadactivityNode> {
public:
    using Request = Tolvan::W5::Net::Request;

    void Start() override;
    void DemondOpen(int activityId); // sorts the steps, and draws them
    void Refresh();
    void InitItem(SceneObject& item, Ptr<ActivitydetailsData> detail);
    void OnClickTurnTo(const std::string& link);
    void OnClickRecive(int detail);
    void GetActivitySubRewardBack(Ptr<Request> request);

    int m_activeMainId = 0;
    Ptr<ActivitymainData> m_activityMain;
    std::vector<Ptr<ActivitydetailsData>> m_activityList;
    Ref<ActiveShowPanelMono> m_activeShowPanel; // may be null
    Ptr<Request> GetActivitySubReward;          // this page's own pending claim; it ignores the answers to others
};
