#include "game/screens/quests/QuestRow.h"

#include "engine/base/Sort.h"
#include "game/config/TextList.h"
#include "game/config/rows/ActivityRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/ui/stack/GUIScreenManager.h"

namespace {
const Color Ink{0.29f, 0.18f, 0.23f, 1}, Paper{1, 0.96f, 0.89f, 1};
} // namespace

Ptr<QuestRow::ProtoQuest> QuestRow::Record(int quest) {
    auto& records = DataCenter::Instance()->Quest;
    const auto found = records.find(quest);
    return found == records.end() ? nullptr : found->second;
}

void QuestRow::Order(std::vector<Ptr<TaskData>>& quests) {
    engine::SortBy(quests, [](auto& task) {
        const auto record = Record(task->id);
        return std::pair(record ? -int(record->State) : 0, task->seqencing);
    });
}

QuestRow QuestRow::Of(const Ptr<TaskData>& task, const Ptr<ProtoQuest>& record, int target) {
    QuestRow row{.about = task, .target = target};
    if (record) {
        row.state = record->State;
        row.progress = record->Process;
        row.reached = record->Process >= target;
    }
    for (const std::string& pair : BaseData::SplitToStringList(task->reward, '|'))
        row.rewards.emplace_back(Lenient::Part<int>(pair, 0, '*'), Lenient::Part<int>(pair, 1, '*'));
    return row;
}

void QuestRow::Celebrate(const Ptr<Tolvan::W5::Net::Request>& claim) {
    Tol::inst().ShowReward(claim);
    if (Tol::inst().dataCache->levelisup) GUIScreenManager::ShowScreen("UserLevelUpPanel");
    Tol::inst().Notify(NotifyConst::UI_HOMENEWHEADICON);
}

void QuestRow::Show(TasknewitemNode& item) const {
    item.lbl_taskType.text(about->describe1Id);
    item.lbl_taskTitle.text(about->nameId);
    item.lbl_content.text(about->describeId);
    if (!about->icon.empty()) item.spr_taskType.freshSprite(about->icon);
    if (reached)
        item.lbl_progress.text(words::SoManyOf, Format("<color=#01ffae>{0}", progress), Format("{0}</color>", target));
    else
        item.lbl_progress.text(words::SoManyOf, progress, target);
    ShowAction(item);

    SceneObject* grid = item.rewardGrid.show(!rewards.empty()).SceneObject().get();
    if (!grid) return;
    for (int i = int(rewards.size()); i < grid->ChildCount(); ++i) grid->Child(i).SetActive(false);
    for (int place = 0; auto [id, count] : rewards)
        AddItemEnd(*grid, place++, id, count, state == QuestState::Received);
}

void QuestRow::AddItemEnd(SceneObject& grid, int place, int item, int count, bool received) {
    HOOK(grid, place, item, count, received);
    BaseMono::EquipItemShow(&grid, item, count, true, false, {}, received, place);
}

void QuestRow::ShowAction(TasknewitemNode& item) const {
    const bool finished = state == QuestState::Finished, received = state == QuestState::Received;
    const Action<> action = finished ? claim : received ? Action<>() : go;
    const int word = finished ? words::Collect : received ? words::Collected : go ? words::GoThere : words::UnderWay;
    const bool stamped = stamps && !action;
    item.btn_action.show(!stamped).click(action);
    item.obj_nobtn.show(stamped);
    if (stamped) {
        item.lbl_nobtn.text(Tol::inst().ColorWord(received ? "d4d4d4" : "76ff80", word));
        item.spr_nobtn.spriteNow(received ? "task_07" : "task_06");
    } else {
        item.btn_action.spriteNow(finished ? "btn_active_2" : received ? "btn_active_4" : "btn_active_3");
        item.lbl_action.text(word).color(finished || received ? Ink : Paper);
    }
}
