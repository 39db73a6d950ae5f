// What a player gets for real money. Whichever store has taken it, the purchase is credited here.
#pragma once
#include "server/Operation.h"

struct RechargeData;

namespace server {

// Whether the player can still start to buy it: not too often, and not after the end of its sale.
bool IsOnOffer(const Player& player, const RechargeData& row, engine::DateTime now);
// Gives the goods and pushes the news. An order that was credited before is OK and brings nothing more. A `late` one
// was paid while the server was away, so the player gets it even if it has sold out since.
int Credit(GameServer& server, Player& player, const RechargeData& row, const std::string& order, bool late = false);

// Puts the player's record of every offer into the answer, and what they have spent this month.
void TellCharges(GameServer& server, Player& player, OpInfo& answer);
// Extends all sales by the days between the last visit and today, so that no wrong clock can end one.
void PauseSales(const World& world, Player& player, int lastVisit);
// A month card brings its `item` on each day that the player comes.
void PayMonthCards(GameServer& server, Player& player, OpInfo& answer);

} // namespace server
