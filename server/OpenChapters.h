// Which chapters a player has, and when they open.
#pragma once
#include "server/World.h"

struct ChapterData;

namespace server {

// Lists every chapter of the tables for the player, with its opening time and the address of its picture.
void ListChapters(World& world, Player& player);
// OK, or why the player can't fight there now.
int ChapterRefusal(const World& world, const Player& player, const ChapterData& chapter);

} // namespace server
