// Texts that the HUD and the panels of a battle share.
#pragma once
#include <string>

struct MissionData;

namespace BattleWords {

std::string Wave(const MissionData& mission); // "2/3", or the word for an intruder's wave
void AskToGiveUp();                           // the message box; its OK ends the battle as lost

} // namespace BattleWords
