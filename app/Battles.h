// `tolvan battles`: plays seeded battles by the thousand and reports what went wrong in them, what never happened, and
// how often each mission is won. docs/battle.md says what is checked.
#pragma once
#include <string>
#include <vector>

int PlayBattles(const std::vector<std::string>& arguments); // the program's exit code
