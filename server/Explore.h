// The exploration, as far as other operations need to know of it.
#pragma once
#include "server/Operation.h"

namespace server {

// Settles the battle that the player is in, if it is that of a floor. False for any other, and nothing has changed.
bool SettleFloor(GameServer& server, Player& player, const OpInfo& request, OpInfo& answer);

} // namespace server
