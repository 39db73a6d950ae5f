// What must be true whenever a side's turn begins.
#pragma once
#include <string>
#include <vector>

class BattleManager;

std::vector<std::string> BrokenInvariants(BattleManager& director); // a line for each
