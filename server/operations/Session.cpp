// Logging in and staying connected.
#include "game/config/rows/TextRows.h"
#include "game/net/wire/OperationCode.h"
#include "server/Draws.h"
#include "server/Events.h"
#include "server/GameServer.h"
#include "server/Goods.h"
#include "server/OpenChapters.h"
#include "server/Purchases.h"

namespace server {
using namespace Tolvan::W5::Common;

static int SecondsForEnergy(const DataManager& tables) {
    auto* row = FirstRow<SysconfData>(tables, [](auto& one) { return one.key == "EnergyRecoverSeconds"; });
    return row ? engine::ToInt(row->value) : 0;
}

// If the clock was put back, what was done later than now counts as done now.
static void FollowTheClock(const World& world, Player& player) {
    player.energyAt = std::min(player.energyAt, world.clock.Now());
    player.signedInOn = world.clock.Believed(player.signedInOn);
}

// Energy comes by itself up to what the player's level holds. The client counts the seconds to the next one.
static void RecoverEnergy(GameServer& server, Player& player, OpInfo& answer) {
    const int seconds = SecondsForEnergy(server.world.tables);
    if (seconds < 1) return;
    const auto now = server.world.clock.Now();
    const int64_t room = EnergyRoom(player, server.world.tables) - Owned(player, EnergyId);
    const int64_t come = std::max<int64_t>(0, int64_t(now.SecondsSince(player.energyAt)) / seconds);
    if (room > 0 && come > 0) Change(player, EnergyId, std::min(room, come), &answer);
    player.energyAt = come < room ? player.energyAt.AddSeconds(double(come * seconds)) : now;
    answer.DictI32[VaryType::ReconverEnergy] = seconds - int(now.SecondsSince(player.energyAt));
}

OPERATION(Login) {
    FollowTheClock(server.world, player);
    OpenActivities(server.world, player);
    ListChapters(server.world, player);
    ArmHeroes(player, server.world.tables);
    OpInfo news; // sent as part of the state
    Deal deal{server, player, news};
    deal.GiveOwed();
    if (!StillDecides(player, request)) GrantUndecidedDraw(deal);
    PayMonthCards(server, player, news);
    answer = player.state;
    TellCharges(server, player, answer);
    RecoverEnergy(server, player, answer);
    return ErrorCode::OK;
}

// A client drops its ping, and with it the answer, once another request waits. So its news is pushed.
OPERATION(Ping) {
    FollowTheClock(server.world, player);
    PayMonthCards(server, player, answer);
    RecoverEnergy(server, player, answer);
    if (!answer.Items.empty()) server.Push(player, {.Items = std::exchange(answer.Items, {})});
    return ErrorCode::OK;
}

} // namespace server
