// Steps of a fixed length of game time, whatever the frame rate. Those that are due run at the start of a frame.
//
//   FixedStep::Each().Add(Action<>::Of<&Ball::FixedUpdate>(this));
#pragma once
#include "engine/base/Action.h"

namespace engine {

class FixedStep {
public:
    static constexpr double Length = 0.02; // seconds
    static Signal<>& Each();
    static double Now(); // the game time of the current step, or else of the last one

private:
    friend class Game;
    static void RunDue();
};

} // namespace engine
