// Turns the window's events into calls to Input, Screen and Game. The engine does so at the start of each frame if
// there is a window.
#pragma once

union SDL_Event;

namespace engine {

class WindowEvents {
public:
    static void Pump(); // handles all pending events
    static void Handle(const SDL_Event& event);
};

} // namespace engine
