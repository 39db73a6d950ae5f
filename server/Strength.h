// How strong a team is, to match it with others. It counts the values of the heroes or foes, with their level, stars
// and all that they wear, but no skills and ranges. It scales with attack and health, so a tenth more is a clear lead.
#pragma once
#include "server/World.h"

#include <vector>

struct MissionData;

namespace server {

// The four heroes that the player has saved for a chapter, 0 for an empty place. If none are saved, the first four.
std::vector<int> TeamFor(const World& world, const Player& player, int chapter);
double StrengthOf(const World& world, const Player& player, const std::vector<int>& heroes);
double StrengthOfFoes(const World& world, const MissionData& mission); // of its strongest wave

} // namespace server
