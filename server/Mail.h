// A player's mailbox. A letter holds one kind of thing, and names its text by a row of `Mailtemplate`.
#pragma once
#include "server/Goods.h"

namespace server {

// One letter for each of the goods. They go into `told` with the new count: an answer, or a record to push.
void SendMail(World& world, Player& player, int text, const Amounts& goods, OpInfo& told);
// Letters that have waited too long lapse, once that was so at the last visit, too: one day's clock may be wrong. Where
// very many wait, as for one who never comes back, that isn't asked.
void DropOldMail(const World& world, Player& player, OpInfo& told);
void TellLapsedMail(const Player& player, OpInfo& told); // those that have lately gone so, as deleted
// The rows of `Globalreward` whose time it is and that are for players as old as this one, each once.
void SendMailForAll(World& world, Player& player, OpInfo& told);
engine::DateTime FirstSeen(const Player& player); // its first request; the townsfolk have sent none
// Sends the goods of a row of `Giftcode`: OK, or why not. Capitals and blanks around the code don't matter.
int Redeem(World& world, Player& player, const std::string& code, OpInfo& told);

} // namespace server
