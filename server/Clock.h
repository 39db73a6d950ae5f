// The server's date and time. It goes with the wall clock until a test takes hold of it.
#pragma once
#include "engine/base/DateTime.h"

#include <optional>

namespace server {

class Clock {
public:
    engine::DateTime Now() const { return (stands_ ? *stands_ : engine::DateTime::Now()).AddSeconds(ahead_); }
    int Today() const { return int(Now().ticks / engine::DateTime::TicksPerDay); } // from the calendar's first day
    // The day on which something was last done. One that lies far ahead was told by a wrong clock, and counts as today.
    // Tomorrow stays: whoever travels west comes back from it, and nothing is to pay twice there.
    int Believed(int day) const { return day > Today() + 1 ? Today() : day; }

    void Set(engine::DateTime time) { stands_ = time, ahead_ = 0; } // and there it stands
    void Advance(double seconds) { ahead_ += seconds; }

private:
    std::optional<engine::DateTime> stands_;
    double ahead_ = 0;
};

} // namespace server
