// What somebody owns on the first day: a few heroes with what they wear, money, books, and the first missions.
#pragma once
#include "server/World.h"

namespace server {

void FitOut(Player& player, const DataManager& tables);
// Changes the player as if they had cleared the first mission and followed the guide to its end.
void PassOpening(Player& player, const DataManager& tables);

} // namespace server
