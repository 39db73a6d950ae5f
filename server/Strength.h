// How strong a team is, to match it with others: by what its heroes or foes can do, with level, stars and all that they
// wear. Skills and ranges don't count. Strength grows like attack and like health, so a tenth more is a clear lead.
#pragma once
#include "server/World.h"

#include <vector>

struct MissionData;

namespace server {

// The four heroes, or 0, whom the player has saved for a chapter; without any, the first ones.
std::vector<int> TeamFor(const World& world, const Player& player, int chapter);
double StrengthOf(const World& world, const Player& player, const std::vector<int>& heroes);
double StrengthOfFoes(const World& world, const MissionData& mission); // of its strongest wave

} // namespace server
