// A wall-clock instant without a time zone, in ticks of 100 ns since 0001-01-01 00:00:00. The earliest instant means
// "not set".
#pragma once
#include "engine/base/Fields.h"

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

struct DateTime {
    int64_t ticks = 0;

    static constexpr int64_t TicksPerMillisecond = 10'000, TicksPerSecond = 10'000'000;
    static constexpr int64_t TicksPerMinute = 60 * TicksPerSecond, TicksPerHour = 60 * TicksPerMinute;
    static constexpr int64_t TicksPerDay = 24 * TicksPerHour;
    static constexpr int64_t MaxTicks = 3'155'378'975'999'999'999; // 9999-12-31 23:59:59.9999999
    static constexpr int64_t UnixEpoch = 621'355'968'000'000'000;  // 1970-01-01

    static DateTime Now();    // local wall clock
    static DateTime UtcNow(); // the same instant in UTC
    static DateTime Of(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, int ms = 0);
    // Lenient: "2024-1-2 3:04", "2024/01/02 03:04:05", "1/2/2024" (the month first), ISO forms, the date of a web
    // reply. A date alone means midnight, a time alone means today. A time with a zone is converted to local time. If
    // the text isn't a date, returns false and leaves the result untouched.
    static bool Parse(std::string_view text, DateTime& result);

    DateTime ToLocal() const; // this must be a UTC time
    DateTime ToUtc() const;   // this must be a local time

    int Year() const;
    int Month() const;
    int Day() const;
    int Hour() const { return int(ticks / TicksPerHour % 24); }
    int Minute() const { return int(ticks / TicksPerMinute % 60); }
    int Second() const { return int(ticks / TicksPerSecond % 60); }
    int DayOfWeek() const { return int((ticks / TicksPerDay + 1) % 7); } // Sunday is 0
    DateTime Date() const { return {ticks - ticks % TicksPerDay}; }

    DateTime AddSeconds(double seconds) const { return {ticks + int64_t(seconds * double(TicksPerSecond))}; }
    double SecondsSince(DateTime earlier) const { return double(ticks - earlier.ticks) / double(TicksPerSecond); }

    // The letters of the pattern: y M d H h m s f (fractions of a second), repeated for more digits.
    std::string Text(std::string_view pattern = "yyyy-MM-dd HH:mm:ss") const;

    auto operator<=>(const DateTime&) const = default;
    using Members = Named<&DateTime::ticks>;
};

} // namespace engine
