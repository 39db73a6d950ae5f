// One "TaskNewItem" row, as used by the quest board, an activity's progress page and its list of quests. The owner says
// what the row is about and what its button does; `Show` draws it.
#pragma once
#include "game/net/Request.h"
#include "game/ui/kit/BaseNode.h"

struct BaseData;
struct TaskData;

namespace Tolvan::W5::Common {
struct ProtoQuest;
}

WIDGET_MAP(TasknewitemNode, "TaskNewItem", lbl_taskType, spr_taskType, lbl_taskTitle, lbl_content, lbl_progress,
           btn_action, lbl_action, obj_nobtn, lbl_nobtn, spr_nobtn, rewardGrid);

struct QuestRow {
    using ProtoQuest = Tolvan::W5::Common::ProtoQuest;
    using QuestState = Tolvan::W5::Common::QuestState;
    using Rewards = std::vector<std::pair<int, int>>; // items and their counts

    static Ptr<ProtoQuest> Record(int quest);              // the player's, or null
    static void Order(std::vector<Ptr<TaskData>>& quests); // finished ones first, collected ones last
    static QuestRow Of(const Ptr<TaskData>& task, const Ptr<ProtoQuest>& record, int target);
    static void Celebrate(const Ptr<Tolvan::W5::Net::Request>& claim); // shows its rewards, and a new level
    void Show(TasknewitemNode& item) const;

    Ptr<BaseData> about; // provides the words and the icon
    QuestState state = QuestState::InProcess;
    int64_t progress = 0, target = 0;
    bool reached = false;
    Rewards rewards;
    Action<> claim, go;  // `go` is null if no link leads to the task
    bool stamps = false; // a stamp replaces a button that would do nothing

private:
    void ShowAction(TasknewitemNode& item) const;
    static void AddItemEnd(SceneObject& grid, int place, int item, int count, bool received);
};
