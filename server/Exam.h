// The ranked exam and the duel between friends: battles against the team that another player has saved.
#pragma once
#include "server/Operation.h"

struct MissionData;

namespace server {

// Ends the exam's day if a new one has begun: belts, rewards and attempts of all who take part.
void TurnExamDay(GameServer& server);
// Settles the battle if it was an exam or a duel, and answers whether it was.
bool SettleVersus(GameServer& server, Player& player, const MissionData& mission, const OpInfo& request,
                  OpInfo& answer);

} // namespace server
