#include "server/Events.h"

#include "game/config/TextList.h"
#include "game/config/rows/ActivityRows.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/GameServer.h"
#include "server/Goods.h"

namespace server {
using namespace Tolvan::W5::Common;

static constexpr double Day = 24 * 60 * 60, RoundDays = 14, ExplorationDays = 7;
static constexpr int GoodEvening = 80968050, FirstEvent = 55000002; // the greeting's text, and the event that it names

using enum ActivitymainData::Page;
using enum ActivitymainData::Type;

// Calls `visit` with each entry of an activity, in the order of the table.
static void EachDetail(const World& world, int activity, auto visit) {
    if (auto rows = world.tables.TryGetAll<ActivitydetailsData>())
        for (auto& [id, row] : *rows)
            if (row->parentId == activity) visit(*row);
}

// Offers one entry a day, in order. An entry that was taken keeps that day as its `Process`.
static bool OfferNext(const World& world, ProtoActivity& activity, bool allowed) {
    for (auto& [id, entry] : activity.Data) {
        const bool taken = entry->State == SignInHolidayType::Received;
        if (taken) entry->Process = world.clock.Believed(entry->Process);
        if (taken && entry->Process < world.clock.Today()) continue;
        const int state = taken || !allowed ? entry->State : int(SignInHolidayType::Ready);
        const bool moves = std::exchange(activity.I320, id) != id;
        return std::exchange(entry->State, state) != state || moves;
    }
    return false;
}

static void Begin(const ActivitymainData& row, ProtoActivity& activity, engine::DateTime day) {
    activity.OpenTime = activity.PreOpenTime = day;
    activity.CloseTime = activity.PreCloseTime = activity.Expire = day.AddSeconds(RoundDays * Day);
    if (row.type == Exploration) // closed for the rest of its round
        activity.CloseTime = activity.PreCloseTime = day.AddSeconds(ExplorationDays * Day);
}

// When the activities' rounds had begun before the clock was put back. They go on once the clock reaches them again.
struct RoundsPutBack {
    OrderedMap<int, engine::DateTime> began; // by activity
    using Wire = MEMBERS(RoundsPutBack, began);
};

void OpenActivities(World& world, Player& player, OpInfo* told) {
    const auto rows = world.tables.TryGetAll<ActivitymainData>();
    if (!rows) return;
    const engine::DateTime now = world.clock.Now();
    for (auto& entry : *rows) {
        const ActivitymainData& row = *entry.second;
        auto& activity = player.state.Activities[row.id];
        auto& before = player.Kept<RoundsPutBack>().began[row.id];
        const bool goesOn = activity && before > activity->OpenTime && before <= now && // the clock was behind
                            now <= before.AddSeconds(RoundDays * Day);
        const bool over = activity && now > activity->Expire && !goesOn;
        if (over) before = {};
        if (over || !activity) activity = engine::New<ProtoActivity>({.Id = row.id});
        const bool early = activity->OpenTime > now; // the clock was put back
        if (early) before = activity->OpenTime;
        bool changed = goesOn || early || activity->OpenTime == engine::DateTime();
        if (changed) Begin(row, *activity, goesOn ? before : now.Date());
        EachDetail(world, row.id, [&](const ActivitydetailsData& detail) {
            if (over && row.showType == QuestPage) player.state.Quests.erase(engine::ToInt(detail.activityData));
            if (activity->Data.contains(detail.id)) return;
            activity->Data[detail.id] = engine::New<ProtoActivitySub>({.Id = detail.id});
            changed = true;
        });
        if (row.showType == SignInPage) changed |= OfferNext(world, *activity, true);
        if (row.showType == WorldCupPage)
            changed |= OfferNext(world, *activity, player.Kept<BackedTeams>().teams.contains(row.id));
        if (changed && told) told->Activities[row.id] = activity;
    }
}

// The entries of a progress page are "deed*count", all with the same deed.
void MoveActivities(World& world, Player& player, const std::vector<Done>& deeds, OpInfo& told) {
    for (const Done& done : deeds)
        for (auto& entry : player.state.Activities) {
            ProtoActivity& activity = *entry.second;
            auto& row = world.tables.TryGet<ActivitymainData>(activity.Id);
            if (!row || row->showType != ProgressPage) continue;
            const int64_t reached = activity.I640 + done.times;
            EachDetail(world, activity.Id, [&](const ActivitydetailsData& detail) {
                auto* sub = Find(activity.Data, detail.id);
                if (!sub || Deed(Lenient::Part<int>(detail.condition1, 0, '*')) != done.deed) return;
                activity.I640 = reached;
                told.Activities[activity.Id] = entry.second;
                if ((*sub)->State == SignInHolidayType::NotYet &&
                    reached >= Lenient::Part<int>(detail.condition1, 1, '*'))
                    (*sub)->State = SignInHolidayType::Ready;
            });
        }
}

// Pays out an entry that is ready. A holiday's days are signed in, all others are claimed.
static int Take(GameServer& server, Player& player, int detailId, bool signsIn, OpInfo& answer) {
    auto& detail = server.world.tables.TryGet<ActivitydetailsData>(detailId);
    auto& row = server.world.tables.TryGet<ActivitymainData>(detail ? detail->parentId : 0);
    if (!row || (row->type == HolidaySignIn) != signsIn) return ErrorCode::RewardNotExists;
    auto* activity = Find(player.state.Activities, row->id);
    auto* entry = activity ? Find((*activity)->Data, detailId) : nullptr;
    if (!entry) return ErrorCode::ActivityEnds;
    if ((*entry)->State == SignInHolidayType::Received) return ErrorCode::RewardIsReceived;
    if ((*entry)->State != SignInHolidayType::Ready) return ErrorCode::NotReached;
    (*entry)->State = SignInHolidayType::Received;
    (*entry)->Process = server.world.clock.Today();
    Deal{server, player, answer}.Give(Amounts::Of(detail->reward), OriginType::SignInHolidays);
    answer.Activities[row->id] = *activity;
    return ErrorCode::OK;
}

OPERATION(SignInHolidays) { return Take(server, player, request.Int32_0, true, answer); }
OPERATION(GetActivitySubReward) { return Take(server, player, request.Int32_0, false, answer); }

OPERATION(GetActivities) {
    OpenActivities(server.world, player);
    answer.Activities = player.state.Activities;
    return ErrorCode::OK;
}

OpInfo Greeting(const World& world, const Player& player) {
    OpInfo push;
    if (world.tables.TryGet<ActivitymainData>(FirstEvent))
        push.Msgs.push_back(engine::New<ProtoMsg>(
            {.Type = ProtoMsg::Notice, .I320 = GoodEvening, .I321 = FirstEvent, .S0 = player.state.User->Name}));
    return push;
}

} // namespace server
