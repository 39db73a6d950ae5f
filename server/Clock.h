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
    int Today() const { return int(Now().ticks / engine::DateTime::TicksPerDay); } // days since the calendar's first
    // Returns `day`, on which something was last done, or today if it lies further ahead than tomorrow: then the clock
    // was wrong. Tomorrow is believed, since players who travel west go back a day and must not be paid for it twice.
    int Believed(int day) const { return day > Today() + 1 ? Today() : day; }

    // Stops the clock at this time. From then on only `Advance` moves it.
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

    // Moves on to today, and returns the day of the last visit. A new day has begun only if that is before today: it
    // isn't if the clock was put back, nor if the clock then reaches a day that was counted before.
    int Turn(const Clock& clock) {
        const int today = clock.Today();
        int last = day ? clock.Believed(day) : today;
        if (dayBefore == clock.Believed(dayBefore)) last = std::max(last, dayBefore);
        if (day != today) dayBefore = std::exchange(day, today);
        return last;
    }
};

} // namespace server
