// The quest board: tabs for the story, daily and weekly quests, and one for tonight while somebody intrudes.
#include "game/config/TextList.h"
#include "game/config/rows/ActivityRows.h"
#include "game/config/rows/StoryRows.h"
#include "game/data/DataCenter.h"
#include "game/facade/BaseExtensions.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/RecordOf.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/quests/QuestRow.h"
#include "game/ui/kit/LeftBtnGroupMono.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "game/ui/widgets/UIData.h"

using Tolvan::W5::Common::ProtoQuest;
using Tolvan::W5::Common::QuestState;
using Tolvan::W5::Net::Request;

WIDGET_MAP(TasknewpanelNode, "TaskNewPanel", leftBtnGroup_Parent, lbl_timeShow, taskGrid, ScrollView, ScrollbarVertical,
           SlidingArea, Handle, goon);

namespace {
enum { Story = 80210000, EveryDay = 80210001, QuestBoard = 80210002, Tonight = 80210003, EveryWeek = 80210004 };
using enum TaskData::Tab;
constexpr int RowsInView = 4;
constexpr float RowPitch = 140;

bool IsListed(const Ptr<TaskData>& task) {
    const auto record = QuestRow::Record(task->id);
    if (record ? record->State == QuestState::Received && !task->retain : task->type == TaskData::OfferedWithMission)
        return false;
    if (task->displayPanel == NoTab || task->displayPanel == Elsewhere) return false;
    // This also checks the edition, and the task's condition `show`.
    return DataCenter::Instance()->CheckTaskState(task, record ? int(record->State) : 0, true);
}
} // namespace

class TaskNewPanelMono : public Screen<TaskNewPanelMono, TasknewpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "TaskNewPanel", .title = QuestBoard, .background = "uibg_task"};

    std::vector<std::string> PreloadAssets() const override {
        HOOK_RETURN(this);
        return {"LeftBtnGroup", "TaskNewItem"};
    }

    void Start() override {
        HOOK(this);
        reply(OperationCode::QuestGetReward, [this](auto request) { NetGetQuestReward(request); });
        on(NotifyConst::REFRESH_TASK, [this](auto&) { RefreshTask(); });
    }

    void PreloadAssetComplete() override {
        HOOK(this);
        Screen::PreloadAssetComplete();
        m_leftBtnGroup =
            &LeftBtnGroupMono::Of(*AddChildSync("LeftBtnGroup", n.leftBtnGroup_Parent.SceneObject().get()));
        n.lbl_timeShow.hide();
        BtnGroupSetting();
    }

    void BtnGroupSetting() {
        HOOK(this);
        RefreshData();
        const int first = m_taskList.contains(TonightTab) ? TonightTab : StoryTab;
        for (auto [panel, word] :
             {std::pair(TonightTab, Tonight), {StoryTab, Story}, {DailyTab, EveryDay}, {WeeklyTab, EveryWeek}}) {
            if (panel == TonightTab && first != TonightTab) continue;
            const int tab = panel;
            m_leftBtns[tab] =
                m_leftBtnGroup->AddEvent({this, [this, tab](auto) { OnClickDisplayPanel(tab); }}, word, tab == first);
        }
        OnClickDisplayPanel(first);
        CheckCompleteTips();
    }

    void RefreshTask() {
        HOOK(this);
        RefreshData();
        RefreshUI();
        CheckCompleteTips();
    }

    void RefreshData() {
        HOOK(this);
        m_taskList.clear();
        if (auto rows = Tol::inst().GetExcelDic<TaskData>())
            for (auto& [id, task] : *rows)
                if (IsListed(task)) m_taskList[task->displayPanel].push_back(task);
    }

    void OnClickDisplayPanel(int panel) {
        HOOK(this, panel);
        if (std::exchange(m_currentDisplay, panel) != panel) n.taskGrid.UIRect()->SetAnchoredPosition({0, 0});
        RefreshUI();
    }

    void RefreshUI() {
        HOOK(this);
        std::vector<Ptr<TaskData>> tasks;
        if (m_taskList.contains(m_currentDisplay)) tasks = m_taskList[m_currentDisplay];
        QuestRow::Order(tasks);
        each<TasknewitemNode>(n.taskGrid, tasks, [this](auto& item, const Ptr<TaskData>& task) {
            InitTaskItem(item.Owner(), task, QuestRow::Record(task->id));
        });
    }

    void InitTaskItem(SceneObject& item, Ptr<TaskData> task, Ptr<ProtoQuest> record) {
        HOOK(this, item, task, record);
        GetUIData(item).data = task;
        QuestRow row = QuestRow::Of(task, record, task->totalProgress);
        row.stamps = true;
        row.claim = {this, [this, id = task->id] { OnClickRecive(id); }};
        if (!task->turnTo.empty()) row.go = {this, [this, id = task->id] { OnClickTurnTo(id); }};
        row.Show(BaseNode::Of<TasknewitemNode>(item));
    }

    void CheckCompleteTips() {
        HOOK(this);
        for (auto& [panel, tab] : m_leftBtns)
            tab->point_activity.show(DataCenter::Instance()->QuestHaveFinished(std::to_string(panel)));
    }

    void OnClickRecive(int quest) {
        HOOK(this, quest);
        if (auto sent = send::QuestGetReward(quest)) QuestGetReward = sent;
    }

    void NetGetQuestReward(Ptr<Request> request) {
        HOOK(this, request);
        RefreshTask();
        if (request == QuestGetReward) QuestRow::Celebrate(request);
    }

    void OnClickTurnTo(int quest) {
        HOOK(this, quest);
        if (auto& task = Tol::inst().GetExcelData<TaskData>(quest))
            Tol::inst().m_extensions().TurnToOption(task->turnTo, [] { CloseAll(); }, this);
    }

    static void CloseAll() {
        HOOK();
        GUIScreenManager::CloseAllScreen();
    }

    void OnClickClose() override {
        HOOK(this);
        GUIScreenManager::ShowScreen("HomePanel", {}, this);
        Screen::OnClickClose();
    }

    bool GuideGetUI(const GuidenoviceData& step, Ref<SceneObject>& widget) override {
        HOOK_RETURN(this, step, engine::hook::Out(widget));
        widget = nullptr;
        const int quest = Lenient::Part<int>(step.clickName, 1);
        SceneObject& grid = *n.taskGrid.SceneObject();
        for (int i = 0; i < grid.ChildCount(); ++i) {
            const auto task = RecordOf<TaskData>(GetUIData(grid.Child(i)).data);
            if (!task || task->id != quest) continue;
            if (i >= RowsInView) n.taskGrid.UIRect()->SetAnchoredPosition({0, RowPitch * float(i)});
            auto* item = grid.Child(i).Get<TasknewitemNode>();
            widget = item ? item->btn_action.SceneObject().get() : &grid.Child(i);
            return true;
        }
        return false;
    }

    OrderedMap<int, std::vector<Ptr<TaskData>>> m_taskList; // by tab, like the tabs themselves
    OrderedMap<int, LeftBtnGroupMono::Item> m_leftBtns;
    int m_currentDisplay = NoTab;
    Ptr<Request> QuestGetReward; // the board's own pending claim: only its rewards are shown here
    Ref<LeftBtnGroupMono> m_leftBtnGroup;
};
SCREEN(TaskNewPanelMono, KEEPS(TaskNewPanelMono, m_taskList, m_leftBtns, m_currentDisplay, m_leftBtnGroup));
