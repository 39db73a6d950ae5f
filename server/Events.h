// What goes on in the town: the activities that are open to a player, and the notice that greets them.
#pragma once
#include "server/World.h"

namespace server {

// Opens each activity of the tables that the player doesn't have, and a new round of each that has closed.
void OpenActivities(World& world, Player& player);
// For the bar at the top. It has no message if the tables lack the event that it tells of.
OpInfo Greeting(const World& world, const Player& player);

} // namespace server
