// A player's quests. Every row of `Task` has a record, except those of type 1, which wait for their mission.
// Both functions put the records that they change into `told`.
#pragma once
#include "server/Doings.h"

namespace server {

// Begins the quests that the player doesn't have, and restarts the daily ones each day and the weekly ones each Monday.
// `last` is the day of the player's last visit.
void OpenQuests(World& world, Player& player, int last, OpInfo& told);
void MoveQuests(World& world, Player& player, const std::vector<Done>& deeds, OpInfo& told);

} // namespace server
