// Calls for help: five a day from friends and strangers, and one more from each ally.
#pragma once
#include "server/Goods.h"

struct MissionData;

namespace server {

bool IsCallForHelp(const MissionData& mission);
// After a victory: clears the call that the player set out for, and pays for it. False for another mission.
bool SettleCall(Deal& deal, const MissionData& mission);

} // namespace server
