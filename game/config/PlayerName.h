// What client and server agree on about the names of players.
#pragma once

// So wide may a name be, in columns (engine/text/Characters.h): 24 narrow letters or 12 wide ones. Every place that
// shows one has that room.
constexpr int WidestName = 24;
