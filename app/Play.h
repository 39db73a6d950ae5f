// Runs the client in real time, for somebody at its window.
//
// A frame lasts as long as the game's frame rate says. While the player can only wait, the next one follows at once:
// things are loaded one after the other, each in its own frame, and drawing in between would only delay them.
#pragma once
#include "app/Client.h"

// Whether the player can only wait: at the start up to the gate, and under each picture or sheet that stands for
// loading. Not while something asks them a question, downloads or plays a film.
bool OnlyWaits();

// Runs until the game ends, the frames of `--frames` are over, or `test` returns true. Returns how many frames it took.
int Play(Client& client, const std::function<bool()>& test = {});
