// Takes real time out of a game, so that a run repeats exactly on any machine, however busy, and on any day. While one
// exists, the wall clock follows the frames and has no time zone, a job is done when `RunJob` returns, and a web
// transfer ends by the next frame. Only for tools with their own servers: a server that doesn't reply blocks the game.
#pragma once
#include "engine/base/DateTime.h"

#include <atomic>

namespace engine {

class Lockstep {
public:
    explicit Lockstep(DateTime start) { ticks_ = start.ticks; }
    ~Lockstep() { ticks_ = 0; }
    Lockstep(const Lockstep&) = delete;

    static bool On() { return ticks_ != 0; }
    static DateTime Now() { return {ticks_}; }
    static void Advance(double seconds) { // called every frame
        if (On()) ticks_ += int64_t(seconds * DateTime::TicksPerSecond);
    }

private:
    static inline std::atomic<int64_t> ticks_ = 0;
};

} // namespace engine
