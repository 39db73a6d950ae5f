// `tolvan watch`: starts any mission without the menus, to be played in the window or for pictures of chosen moments.
#pragma once
#include <string>
#include <vector>

int WatchBattle(const std::vector<std::string>& arguments); // the program's exit code
