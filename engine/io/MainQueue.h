// Lets other threads run something on the main thread, the only one that may touch objects, assets and the game's data.
#pragma once
#include <functional>

namespace engine {

bool OnMainThread();
void NeedMainThread(); // throws on any other thread

// Callable from any thread. Actions run in the order added, at the start of a frame; an error in one stops no other.
void RunOnMain(std::function<void()> action);
// Called by the frame loop. What is added meanwhile runs at the next call.
void RunQueued();
bool HasQueued(); // whether the next call has something to run

} // namespace engine
