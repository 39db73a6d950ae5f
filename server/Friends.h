// Who knows whom. Each of two real players holds a record of the other; of a made-up one only the real one does.
#pragma once
#include "server/Operation.h"

namespace server {

// At a login: brings the player's records up to date and tells their friends. The first time, one of the townsfolk is
// a friend already and another asks to be.
void Arrive(GameServer& server, Player& player);
void TellFriends(GameServer& server, const Player& player); // how the player looks now, to those who are online
int CountFriends(const Player& player, Tolvan::W5::Common::FriendState state);
bool CanMakeAFriend(const World& world, const Player& player); // of the townsfolk, who always agree
void TellPartings(const Player& player, OpInfo& told);         // the records that were lately taken away, as deleted

} // namespace server
