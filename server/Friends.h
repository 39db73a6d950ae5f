// Who knows whom. Of two real players, each holds a record of the other; with a made-up one, only the real one does.
#pragma once
#include "server/Operation.h"

#include <set>

namespace server {

// At a login: brings the player's records up to date and tells their friends. The first time, one of the townsfolk is
// already a friend and another asks to be.
void Arrive(GameServer& server, Player& player);
// The current cards of those `others`, given by number, whom the player knows.
OpInfo CardsOf(const World& world, const Player& player, const std::set<int64_t>& others);
int CountFriends(const Player& player, Tolvan::W5::Common::FriendState state);
bool CanMakeAFriend(const World& world, const Player& player); // among the townsfolk, who always agree
void TellPartings(const Player& player, OpInfo& told);         // tells which friends' records were removed lately

} // namespace server
