// One quest in a popup: its task, its progress and its rewards. Nothing can be claimed here.
#include "game/config/rows/ActivityRows.h"
#include "game/facade/BaseExtensions.h"
#include "game/facade/CommonWords.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/screens/quests/QuestRow.h"
#include "game/ui/kit/Screen.h"
#include "game/ui/stack/GUIScreenManager.h"

using Tolvan::W5::Common::QuestState;

WIDGET_MAP(TaskdetailpanelNode, "TaskDetailPanel", btn_close, lbl_taskTitle, lbl_taskDetails, lbl_taskprogress, btn_ok,
           lbl_ok, materialGrid, mask);

namespace {
enum { Received = 80003105 };
} // namespace

class TaskDetailPanelMono : public Screen<TaskDetailPanelMono, TaskdetailpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "TaskDetailPanel", .layer = GUILayerType::Notification};

    void DemandOpen(const std::string& quest) override {
        Screen::DemandOpen(quest);
        m_task = Tol::inst().GetExcelData<TaskData>(engine::ToInt(quest));
    }

    void Start() override {
        n.btn_close.click([this] { CloseThis(); });
        if (m_task) ShowDetail();
    }

    void ShowDetail() {
        const auto record = QuestRow::Record(m_task->id);
        const QuestState state = record ? record->State : QuestState::InProcess;
        const int target = m_task->totalProgress;
        n.lbl_taskTitle.text(m_task->nameId);
        n.lbl_taskDetails.text(m_task->describeId);
        n.lbl_taskprogress.text(words::SoManyOf,
                                !record                          ? 0
                                : state == QuestState::InProcess ? record->Process
                                                                 : target,
                                target);

        BtnState(*n.btn_ok.SceneObject(), state != QuestState::Received);
        if (state == QuestState::Received) {
            n.lbl_ok.text(Received);
        } else if (m_task->turnTo.empty()) {
            n.lbl_ok.text(words::Ok);
            n.btn_ok.click([this] { CloseThis(); });
        } else {
            n.lbl_ok.text(words::GoThere);
            n.btn_ok.click(
                [this] { Tol::inst().m_extensions().TurnToOption(m_task->turnTo, [] { CloseAll(); }, this); });
        }
        for (int place = 0; auto [item, count] : BaseData::SplitToInt32Dict(m_task->reward, '|', '*'))
            EquipItemShow(n.materialGrid.SceneObject().get(), item, count, true, false, {}, false, place++);
    }

    static void CloseAll() { GUIScreenManager::CloseAllScreen(); }

    Ptr<TaskData> m_task;
};
SCREEN(TaskDetailPanelMono, KEEPS(TaskDetailPanelMono, m_task));
