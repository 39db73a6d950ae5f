// A player's mailbox. A letter holds one kind of thing, and names its text by a row of `Mailtemplate`.
#pragma once
#include "server/Goods.h"

namespace server {

// Sends a letter for each of the goods. `told`, an answer or a record to push, gets them with their new count.
void SendMail(World& world, Player& player, int text, const Amounts& goods, OpInfo& told);
// Removes the letters that were overdue at both of the last two visits: one day's clock may be wrong. If very many
// wait, as for a player who never comes back, it is enough that they are overdue today.
void DropOldMail(const World& world, Player& player, OpInfo& told);
void TellLapsedMail(const Player& player, OpInfo& told); // tells which letters have lapsed lately
// Sends the rows of `Globalreward` that are due now and meant for players who began when this one did, each once.
void SendMailForAll(World& world, Player& player, OpInfo& told);
engine::DateTime FirstSeen(const Player& player); // the player's first request; the townsfolk have sent none
// Sends the goods of a row of `Giftcode`: OK, or why not. Capitals, and blanks around the code, don't matter.
int Redeem(World& world, Player& player, const std::string& code, OpInfo& told);

} // namespace server
