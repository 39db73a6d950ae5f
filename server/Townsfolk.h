// Made-up players, so that nobody is alone on a small server. Each is a row of `Simulationplayer` and is built from it
// when it is needed. None is kept in the file, so no token leads to one.
#pragma once
#include "server/World.h"

namespace server {

bool IsMadeUp(int64_t id);                          // their ids are lower than those of real players
std::vector<int64_t> MadeUpIds(const World& world); // in the order of the table
int MadeUpBelt(const World& world, int64_t id);     // 0 for a real player
int MadeUpNameWord(const World& world, int64_t id); // for records that name a word; 0 for a real player
std::string MadeUpName(const World& world, int64_t id, const std::string& language);
bool IsMadeUpName(const World& world, const std::string& name); // in any language, with or without its blanks

// A real or a made-up player, to look at; null for an id that nobody has. A made-up one has its `User`, four `Heros`
// with their `Weapons` and `Equiments`, and the same team in every place of `Teams`. Its name is in the given language.
Ptr<const Player> Anybody(const World& world, int64_t id, const std::string& language = "en");

} // namespace server
