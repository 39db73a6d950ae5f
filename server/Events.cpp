#include "server/Events.h"

#include "game/config/rows/ActivityRows.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/PlayerRecords.h"

namespace server {
using namespace Tolvan::W5::Common;

static constexpr double Day = 24 * 60 * 60, RoundDays = 14;
static constexpr int GoodEvening = 80968050, FirstEvent = 55000002; // a word, and the row whose name it tells

void OpenActivities(World& world, Player& player) {
    const auto rows = world.tables.TryGetAll<ActivitymainData>();
    if (!rows) return;
    const engine::DateTime now = world.clock.Now(), today = now.Date();
    for (auto& [id, row] : *rows) {
        auto& activity = player.state.Activities[id];
        if (activity && now <= activity->CloseTime) continue;
        activity = engine::New<ProtoActivity>({.Id = id});
        activity->OpenTime = activity->PreOpenTime = today;
        activity->CloseTime = activity->PreCloseTime = activity->Expire = today.AddSeconds(RoundDays * Day);
    }
}

OpInfo Greeting(const World& world, const Player& player) {
    OpInfo push;
    if (world.tables.TryGet<ActivitymainData>(FirstEvent))
        push.Msgs.push_back(
            engine::New<ProtoMsg>({.Type = 1, .I320 = GoodEvening, .I321 = FirstEvent, .S0 = player.state.User->Name}));
    return push;
}

} // namespace server
