// What other operations need to know about the exploration.
#pragma once
#include "server/Operation.h"

struct MissionData;

namespace server {

bool IsFloor(const MissionData& mission); // such a mission is fought only in a run

// Settles the player's battle if it is that of a floor. For any other it returns false and changes nothing.
bool SettleFloor(GameServer& server, Player& player, const OpInfo& request, OpInfo& answer);

} // namespace server
