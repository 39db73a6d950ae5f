// The camp leads a new player through stages of quests. It shows the lowest stage whose last reward hasn't been taken
// yet, and closes when there is none.
#include "engine/text/TextMesh.h"
#include "engine/ui/SizeFitter.h"
#include "game/config/rows/ActivityRows.h"
#include "game/data/DataCenter.h"
#include "game/facade/NotifyConst.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/quests/QuestRow.h"
#include "game/ui/kit/Screen.h"

#include <cmath>

using Tolvan::W5::Common::QuestState;
using Tolvan::W5::Net::Request;

WIDGET_MAP(TrainingcamppanelNode, "TrainingCampPanel", btn_close, spr_propaganda, lbl_title, lbl_rewardName_0,
           lbl_rewardName_1, lbl_rewardName_2, spr_progress, lbl_progress, btn_receive, btn_preShow, campTaskGrid, mask,
           obj_finalBar);
WIDGET_MAP(CamptaskitemNode, "campTaskItem", spr_taskBg, lbl_taskTitle, obj_taskProgress, spr_taskProgress,
           lbl_taskProgress, spr_state_received, spr_state_finish);

namespace {
QuestState StateOf(int quest) {
    const auto record = QuestRow::Record(quest);
    return record ? record->State : QuestState::InProcess;
}

double Percent(const TaskData& task) {
    const auto record = QuestRow::Record(task.id);
    if (record && record->State == QuestState::Finished) return 100;
    return record && task.totalProgress > 0 ? record->Process * 100.0 / task.totalProgress : 0;
}

// A title of more than one line reads better from the left.
void AlignTitle(const UINode& title) {
    constexpr float oneLine = 30;
    auto* fitter = title ? title.SceneObject()->Get<engine::SizeFitter>() : nullptr;
    if (!fitter) return;
    fitter->ApplyVertical();
    const bool tall = title.UIRect()->Size().y > oneLine;
    title.Text()->SetAlignment(tall ? engine::TextAlignment::Left : engine::TextAlignment::Center);
}
} // namespace

class TrainingCampPanelMono : public Screen<TrainingCampPanelMono, TrainingcamppanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "TrainingCampPanel", .layer = GUILayerType::Popup};

    std::vector<std::string> PreloadAssets() const override { return {"campTaskItem"}; }
    void PreloadAssetComplete() override { RefreshUI(); }

    void RegisterCallBack() override {
        reply(OperationCode::QuestGetReward, [this](auto request) { QuestGetRewardBack(request); });
        n.btn_close.click([this] { CloseThis(); });
    }

    void RefrshData() {
        m_campData = nullptr;
        m_finalTask = nullptr;
        m_taskList.clear();
        m_taskItemBgs.clear();
        auto& tables = Tol::inst().dataManager;
        if (auto stages = Tol::inst().GetExcelDic<TrainingcampData>())
            for (auto& [id, row] : *stages) {
                const bool done = DataCenter::Instance()->CheckTaskState(tables.TryGet<TaskData>(row->taskID2),
                                                                         int(QuestState::Received), true);
                if (!done && (!m_campData || row->stage < m_campData->stage)) m_campData = row;
            }
        if (!m_campData) return;
        m_finalTask = tables.TryGet<TaskData>(m_campData->taskID2);
        for (int id : BaseData::SplitToInt32ListError(m_campData->taskID1, '|', 0))
            if (auto& task = tables.TryGet<TaskData>(id)) m_taskList.push_back(task);
        m_taskItemBgs = engine::Split(m_campData->correspondIcon, "|");
    }

    void RefreshUI() {
        RefrshData();
        if (!m_campData) return CloseThis();
        n.spr_propaganda.spriteNow(m_campData->propaganda);
        n.lbl_title.text(m_campData->nameId);
        for (auto* label : {&n.lbl_rewardName_0, &n.lbl_rewardName_1, &n.lbl_rewardName_2})
            label->text(m_campData->describeId);
        n.obj_finalBar.show(bool(m_finalTask));
        if (m_finalTask) ShowFinalTask(m_finalTask->id);

        std::vector<std::pair<Ptr<TaskData>, std::string>> cards;
        for (auto& task : m_taskList)
            cards.emplace_back(task, cards.size() < m_taskItemBgs.size() ? m_taskItemBgs[cards.size()] : "");
        each<CamptaskitemNode>(n.campTaskGrid, cards,
                               [this](auto& item, auto& card) { RefreshTaskItem(item, *card.first, card.second); });
    }

    void RefreshTaskItem(CamptaskitemNode& item, const TaskData& task, const std::string& background) {
        const int id = task.id;
        const bool finished = StateOf(id) == QuestState::Finished, received = StateOf(id) == QuestState::Received;
        if (!background.empty()) item.spr_taskBg.spriteNow(background);
        AlignTitle(item.lbl_taskTitle.text(task.nameId));
        item.spr_state_finish.show(finished).click([this, id] { OnClickReceive(id); });
        item.spr_state_received.show(received);
        item.obj_taskProgress.show(!received);
        item.spr_taskProgress.fill(float(Percent(task) / 100));
        item.lbl_taskProgress.text("{0}%", int(std::nearbyint(Percent(task)))); // halves are rounded to even
        item.spr_taskBg.click(finished ? Action<>() : Action<>([id] { OnClickDetail(id); }));
    }

    static void OnClickDetail(int quest) { open("TaskDetailPanel", std::to_string(quest)); }

    void OnClickReceive(int quest) {
        if (StateOf(quest) == QuestState::Finished) send::QuestGetReward(quest);
    }

    void QuestGetRewardBack(Ptr<Request> request) {
        Tol::inst().ShowReward(request);
        Notify(NotifyConst::UI_REFRESH_CAMP);
        RefreshUI();
    }

    Ptr<TrainingcampData> m_campData; // may be null
    Ptr<TaskData> m_finalTask;        // may be null
    std::vector<Ptr<TaskData>> m_taskList;
    std::vector<std::string> m_taskItemBgs;

private:
    void ShowFinalTask(int id) {
        const bool finished = StateOf(id) == QuestState::Finished;
        n.spr_progress.fill(float(Percent(*m_finalTask) / 100));
        n.lbl_progress.text("{0}%", int(std::ceil(Percent(*m_finalTask))));
        n.btn_receive.show(finished).click([this, id] { OnClickReceive(id); });
        n.btn_preShow.show(!finished).click([id] { OnClickDetail(id); });
    }
};
SCREEN(TrainingCampPanelMono, KEEPS(TrainingCampPanelMono, m_campData, m_finalTask, m_taskList, m_taskItemBgs));
