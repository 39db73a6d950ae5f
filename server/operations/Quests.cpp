// Quests: when they begin, what moves them, and their rewards.
#include "server/Quests.h"

#include "game/config/TextList.h"
#include "game/config/rows/ActivityRows.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/GameServer.h"
#include "server/Goods.h"

namespace server {
using namespace Tolvan::W5::Common;

static int MissionOf(const TaskData& row) {
    return row.target.find('*') == row.target.npos ? 0 : Lenient::Part<int>(row.target, 0, '*');
}

static bool IsCleared(const Player& player, int mission) {
    auto* state = Find(player.state.DictI32, mission);
    return state && *state == 1;
}

static int FinishedCampTasks(const DataManager& tables, const Player& player, int crown) {
    auto* stage = FirstRow<TrainingcampData>(tables, [=](auto& row) { return row.taskID2 == crown; });
    int finished = 0;
    for (int task : Lenient::Numbers(stage ? stage->taskID1 : ""))
        if (auto* quest = Find(player.state.Quests, task)) finished += (*quest)->State != QuestState::InProcess;
    return finished;
}

// The new progress of a quest that stood at `before`.
static int Progress(const DataManager& tables, const Player& player, const TaskData& row, int before,
                    const std::vector<Done>& deeds) {
    int now = 0;
    switch (const auto deed = Deed(row.taskType)) {
    case Deed::MissionCleared: return IsCleared(player, MissionOf(row));
    case Deed::PlayerLevel: return player.state.User->Level;
    case Deed::CampTasks: return FinishedCampTasks(tables, player, row.id);
    case Deed::HeroLevel:
        for (auto& [id, hero] : player.state.Heros) now = std::max(now, hero->Level);
        return now;
    case Deed::PiecesWorn:
        for (auto& [id, hero] : player.state.Heros)
            for (auto* piece : {&hero->Armor, &hero->Belt, &hero->Emblem}) now += *piece && !(*piece)->empty();
        return now;
    case Deed::LineUp:
        for (auto& [id, team] : player.state.Teams)
            now = std::max(now, !!team->Hero1 + !!team->Hero2 + !!team->Hero3 + !!team->Hero4);
        return now;
    default:
        for (const Done& done : deeds)
            if (done.deed == deed && (MissionOf(row) == 0 || MissionOf(row) == done.mission)) now += done.times;
        return before + now;
    }
}

void MoveQuests(World& world, Player& player, const std::vector<Done>& deeds, OpInfo& told) {
    const auto rows = world.tables.TryGetAll<TaskData>();
    if (!rows) return;
    for (const bool crowns : {false, true}) // these come last, since they count the others
        for (auto& [id, row] : *rows) {
            if ((Deed(row->taskType) == Deed::CampTasks) != crowns) continue;
            auto* known = Find(player.state.Quests, id);
            if (!known) { // the victory that begins a quest doesn't count for it
                if (row->type == TaskData::OfferedWithMission && IsCleared(player, MissionOf(*row)))
                    told.Quests[id] = player.state.Quests[id] = engine::New<ProtoQuest>({.Id = id});
                continue;
            }
            ProtoQuest& quest = **known;
            if (quest.State != QuestState::InProcess) continue;
            const int now = std::min(Progress(world.tables, player, *row, quest.Process, deeds), row->totalProgress);
            if (now <= quest.Process) continue;
            quest.Process = now;
            if (now == row->totalProgress) quest.State = QuestState::Finished;
            told.Quests[id] = *known;
        }
}

void OpenQuests(World& world, Player& player, int last, OpInfo& told) {
    const auto rows = world.tables.TryGetAll<TaskData>();
    if (!rows) return;
    const int today = world.clock.Today(); // the calendar's first day was a Monday
    for (auto& [id, row] : *rows) {
        const bool anew = (row->displayPanel == TaskData::DailyTab && today > last) ||
                          (row->displayPanel == TaskData::WeeklyTab && today / 7 > last / 7);
        if (row->type != TaskData::OfferedWithMission && (anew || !player.state.Quests.contains(id)))
            told.Quests[id] = player.state.Quests[id] = engine::New<ProtoQuest>({.Id = id});
    }
    MoveQuests(world, player, {}, told);
}

OPERATION(GetQuests) {
    answer.Quests = player.state.Quests;
    return ErrorCode::OK;
}

OPERATION(QuestGetReward) {
    auto& row = server.world.tables.TryGet<TaskData>(request.Int32_0);
    auto* quest = Find(player.state.Quests, request.Int32_0);
    if (!row || !quest) return ErrorCode::NotExist;
    if ((*quest)->State == QuestState::Received) return ErrorCode::RewardIsReceived;
    if ((*quest)->State != QuestState::Finished) return ErrorCode::NotReached;
    (*quest)->State = QuestState::Received;
    Deal{server, player, answer}.Give(Amounts::Of(row->reward), OriginType::Quest);
    answer.Quests[row->id] = *quest;
    return ErrorCode::OK;
}

} // namespace server
