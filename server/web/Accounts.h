// The accounts of the web API. Each leads to one player, for good.
#pragma once
#include "server/World.h"

namespace server {

// Makes the account of a channel's member, or gives it to another player. Only a digest of the secret is kept.
void OpenAccount(World& world, const std::string& member, const std::string& secret, const std::string& playerKey);
std::string MemberWhoMade(const Player& player); // whose first login made this player; "" if none did
void ForgetMember(World& world, const Player& player);

} // namespace server
