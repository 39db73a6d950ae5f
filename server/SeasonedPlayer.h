// A player who has been here for some weeks, for pictures of screens and for journeys that start in mid-game.
#pragma once

namespace server {
class GameServer;
struct Player;

// Level 20 with full purses; eight heroes of level 15; the first two chapters cleared, each mission with two medals.
void Season(GameServer& server, Player& player);

} // namespace server
