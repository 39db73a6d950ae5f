// Who knows whom. Each of two real players holds a record of the other; of a made-up one only the real one does.
#pragma once
#include "server/Operation.h"

#include <set>

namespace server {

// At a login: brings the player's records up to date and tells their friends. The first time, one of the townsfolk is
// a friend already and another asks to be.
void Arrive(GameServer& server, Player& player);
// How others whom the player knows look now; by number.
OpInfo CardsOf(const World& world, const Player& player, const std::set<int64_t>& others);
int CountFriends(const Player& player, Tolvan::W5::Common::FriendState state);
bool CanMakeAFriend(const World& world, const Player& player); // of the townsfolk, who always agree
void TellPartings(const Player& player, OpInfo& told);         // the records that were lately taken away, as deleted

} // namespace server
