// The hub of the current activities: a tab for each, and beside them its poster, dates, buttons and page.
// A row's `showType` chooses the page: days to sign in, a progress with steps, a world cup, or a list of quests.
#pragma once
#include "game/ui/kit/ActiveleftbtngroupitemNode.h"
#include "game/ui/kit/Screen.h"

struct ActivitydetailsData;
struct ActivitymainData;
struct TaskData;

namespace Tolvan::W5::Common {
struct ProtoActivity;
struct ProtoQuest;
} // namespace Tolvan::W5::Common

WIDGET_MAP(ActiveshowpanelNode, "ActiveShowPanel", leftBtnGrid, spr_activeShow, btn_active_left, lbl_active_left,
           btn_gray_left, btn_active_right, lbl_active_right, btn_gray_right, lbl_leftUpTime, lbl_downTime,
           TaskHeadActivity, WorldCupActivity, TaskActivity, taskGrid, lbl_type3Name, spr_nationalflag, lbl_teamName,
           worldCup_equipParent, LeftScrollView, ScrollView, lbl_about, ScrollbarVertical, SlidingArea, Handle,
           spr_taskheadBg, spr_progress_head, lbl_progress_head, btn_taskHead, ScrollView_1, ScrollbarVertical_1,
           SlidingArea_1, Handle_1, rechargeActiveGrid, leftBtnGroup_Parent, goon, lbl_taskHead_0, lbl_taskHead_1,
           lbl_taskHead_2, lbl_taskHead_3);
WIDGET_MAP(SigninitemNode, "SignInItem", equipItemParent, lbl_date, spr_state, lbl_state);

class ActiveShowPanelMono : public Screen<ActiveShowPanelMono, ActiveshowpanelNode> {
public:
    using Request = Tolvan::W5::Net::Request;
    using HttpRequest = TolvanEngine::Net::HttpRequest;
    using ProtoActivity = Tolvan::W5::Common::ProtoActivity;
    static constexpr int Events = 80003113;
    static constexpr ScreenInfo Info{.asset = "ActiveShowPanel", .title = Events, .background = "uibg_task"};

    static Ptr<ProtoActivity> Record(int activity);                     // the player's, or null
    static std::vector<Ptr<ActivitydetailsData>> Details(int activity); // in the order of the table
    static int StateOf(const Ptr<ProtoActivity>& record, int detail);   // a SignInHolidayType; 0 without an entry
    static int TeamOf(int activity);                                    // the side that the player backs, or 0

    // ---- the frame
    void DemandOpen(const std::string& activity) override; // the one to open first
    void RegisterCallBack() override;
    std::vector<std::string> PreloadAssets() const override; // also lists the activities
    void PreloadAssetComplete() override;
    void InitLeftBtnGroup();
    void OnClickBtn(SceneObject& tab);
    void ShowDetails();
    void RefreshTipsPoint();
    void OnClickSignIn();
    void OnClickTurnTo(const std::string& link);
    void SignInBack(Ptr<Request> request);
    void GetActivitySubRewardBack(Ptr<Request> request);
    void OnClickClose() override;

    // ---- days to sign in
    void SignShowType1();

    // ---- the world cup
    void ShowDetailType3();
    void RefreshWorldCupFlag();
    void OnClickNationalFlag();
    void WorldCupTeamsBack(Ptr<HttpRequest> request);
    void WorldCupMineBack(Ptr<HttpRequest> request);

    // ---- quests
    void ShowDetailType10();
    void InitTaskItem(SceneObject& item, Ptr<TaskData> task, Ptr<Tolvan::W5::Common::ProtoQuest> record);
    void OnClickRecive(int quest);
    void NetGetQuestReward(Ptr<Request> request);
    void RefreshTask();

    mutable int m_firstId = 0;
    mutable std::vector<Ptr<ActivitymainData>> m_totalActivityList;
    std::vector<std::pair<Ref<ActiveleftbtngroupitemNode>, Ptr<ActivitymainData>>> m_leftBtnGroup;
    Ptr<ActivitymainData> m_currentActivitymainData; // null while no tab is selected
    int m_activityDetailId = 0;                      // the entry that the sign-in button is for; 0 is none
    // The hub's own pending claims; it ignores the answers to others.
    Ptr<Request> GetActivitySubReward, QuestGetReward;
    OrderedMap<int, Ref<SigninitemNode>> m_signItemDic;

private:
    bool Shows(int page) const;
    void RefreshDay();
    void ShowButton(const UINode& button, const UINode& label, int word, int function, const std::string& link);
    void ShowDates(bool onPoster);
    void ShowDay(const ActivitydetailsData& day, int state, bool today);
    int teamsAskedFor_ = 0; // the activity whose teams were requested
};
