// Which chapters and missions a player has, and when they open.
#pragma once
#include "server/World.h"

struct ChapterData;

namespace server {

// Opens every mission that comes after no other, or after one that the player has won.
void OpenMissions(const DataManager& tables, Player& player);
// Lists every chapter of the tables for the player, with its opening time and the address of its picture, and opens
// its missions.
void ListChapters(World& world, Player& player);
// OK, or why the player can't fight there now.
int ChapterRefusal(const World& world, const Player& player, const ChapterData& chapter);

} // namespace server
