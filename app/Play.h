// Runs the client in real time, for whoever sits before its window.
//
// A frame lasts as long as the game's frame rate says. While the player can only wait, the next one follows at once:
// things are read one after the other, each in a frame of its own, and a picture between them would only hold them up.
#pragma once
#include "app/Client.h"

// The player can only wait: at the start up to the gate, and below each picture or sheet that stands for loading. What
// asks them something, downloads or plays a film ends that.
bool OnlyWaits();

// Until the game ends, has had its frames (`--frames`) or meets `test`. Answers how many frames it took.
int Play(Client& client, const std::function<bool()>& test = {});
