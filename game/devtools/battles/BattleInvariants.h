// What must hold whenever a side is handed the board.
#pragma once
#include <string>
#include <vector>

class BattleManager;

std::vector<std::string> BrokenInvariants(BattleManager& director); // a line for each
