// The exploration, as far as other operations need to know of it.
#pragma once
#include "server/Operation.h"

struct MissionData;

namespace server {

bool IsFloor(const MissionData& mission); // such a mission is fought only in a run

// Settles the battle that the player is in, if it is that of a floor. False for any other, and nothing has changed.
bool SettleFloor(GameServer& server, Player& player, const OpInfo& request, OpInfo& answer);

} // namespace server
