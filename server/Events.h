// What goes on in the town: the activities that are open to a player, and the notice that greets them.
#pragma once
#include "server/Doings.h"

namespace server {

// Opens each activity of the tables that the player doesn't have, and a new round of each that has closed, and offers
// today's entries. The records that change go into `told`.
void OpenActivities(World& world, Player& player, OpInfo* told = nullptr);
void MoveActivities(World& world, Player& player, const std::vector<Done>& deeds, OpInfo& told);
// The notice for the bar at the top. It has no message if the tables lack the event that it announces.
OpInfo Greeting(const World& world, const Player& player);

struct BackedTeams {
    OrderedMap<int, int> teams; // by activity; a choice is final
    using Wire = MEMBERS(BackedTeams, teams);
};

} // namespace server
