// The server's date and time. It follows the wall clock until a test sets it.
#pragma once
#include "engine/base/DateTime.h"
#include "engine/base/Fields.h"

#include <algorithm>
#include <optional>
#include <utility>

namespace server {

class Clock {
public:
    engine::DateTime Now() const { return (stands_ ? *stands_ : engine::DateTime::Now()).AddSeconds(ahead_); }
    int Today() const { return int(Now().ticks / engine::DateTime::TicksPerDay); } // from the calendar's first day
    // The day on which something was last done. One that lies further ahead than tomorrow came from a wrong clock, and
    // counts as today. Tomorrow stays: whoever travels west goes back a day, and must not be paid for it twice.
    int Believed(int day) const { return day > Today() + 1 ? Today() : day; }

    // From then on the clock stands still, and only Advance moves it.
    void Set(engine::DateTime time) {
        stands_ = time;
        ahead_ = 0;
    }
    void Advance(double seconds) { ahead_ += seconds; }

private:
    std::optional<engine::DateTime> stands_;
    double ahead_ = 0;
};

// The last two days on which somebody came. The clock may have been wrong on one of them.
struct Calendar {
    int day = 0, dayBefore = 0;
    using Wire = MEMBERS(Calendar, day, dayBefore);

    // Moves on to today, and returns the day of the last visit. That is today if the clock was put back, and again when
    // it catches up with a day that has already been: so no day begins twice.
    int Turn(const Clock& clock) {
        const int today = clock.Today();
        int last = day ? clock.Believed(day) : today;
        if (dayBefore == clock.Believed(dayBefore)) last = std::max(last, dayBefore);
        if (day != today) dayBefore = std::exchange(day, today);
        return last;
    }
};

} // namespace server
