// How other threads hand something to the main thread, which alone may touch objects, assets and the game's data.
#pragma once
#include <functional>

namespace engine {

bool OnMainThread();
void NeedMainThread(); // raises an error on any other

// Any thread may add. Actions run in the order added, at the start of a frame, each guarded on its own.
void RunOnMain(std::function<void()> action);
// Called by the frame loop. What is added meanwhile runs at the next call.
void RunQueued();
bool HasQueued(); // there is something for the next call

} // namespace engine
