// What client and server agree on about the names of players.
#pragma once

// The greatest width of a name, in columns (engine/text/Characters.h): 24 narrow letters or 12 wide ones. Every place
// that shows a name has room for it.
constexpr int WidestName = 24;
