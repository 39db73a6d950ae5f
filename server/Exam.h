// The ranked exam and the duel between friends: battles against the team that another player has saved.
#pragma once
#include "server/Operation.h"

struct MissionData;

namespace server {

// Ends the exam's day if a new one has begun, and settles it for this player: belt, reward and attempts.
void TurnExamDay(GameServer& server, const Player& player);
// Settles the exam's day for some of the other players: everybody would have to wait if it were done for all at once.
void SettleExams(GameServer& server, size_t most = 10);
// Settles the battle if it was an exam or a duel, and returns whether it was.
bool SettleVersus(GameServer& server, Player& player, const MissionData& mission, const OpInfo& request,
                  OpInfo& answer);

} // namespace server
