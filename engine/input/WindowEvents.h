// Turns what the window tells into calls of Input, Screen and Game. The engine does it at the beginning of each frame
// while there is a window.
#pragma once

union SDL_Event;

namespace engine {

class WindowEvents {
public:
    static void Pump();                         // all that wait
    static void Handle(const SDL_Event& event); // one
};

} // namespace engine
