#include "engine/base/DateTime.h"

#include "engine/base/Lockstep.h"
#include <algorithm>
#include <chrono>
#include <ctime>
#include <stdexcept>

namespace engine {

namespace {

using std::chrono::days;
using std::chrono::sys_days;
using std::chrono::year_month_day;

constexpr int64_t DaysToUnixEpoch = DateTime::UnixEpoch / DateTime::TicksPerDay;

year_month_day CalendarDay(int64_t ticks) {
    return sys_days(days(int(ticks / DateTime::TicksPerDay - DaysToUnixEpoch)));
}

bool Valid(int year, int month, int day, int hour, int minute, int second, int ms) {
    bool date =
        year >= 1 && year <= 9999 &&
        year_month_day(std::chrono::year(year), std::chrono::month(unsigned(month)), std::chrono::day(unsigned(day)))
            .ok();
    return date && hour >= 0 && hour < 24 && minute >= 0 && minute < 60 && second >= 0 && second < 60 && ms >= 0 &&
           ms < 1000;
}

int64_t LocalOffset(int64_t utcTicks) { // how far the local clock is ahead of UTC at this instant
    if (Lockstep::On()) return 0;
    std::time_t seconds = (utcTicks - DateTime::UnixEpoch) / DateTime::TicksPerSecond;
    std::tm local{};
    return localtime_r(&seconds, &local) ? int64_t(local.tm_gmtoff) * DateTime::TicksPerSecond : 0;
}

DateTime Clamped(int64_t ticks) { return {std::clamp(ticks, int64_t(0), DateTime::MaxTicks)}; }

// Takes a date text apart: numbers, words, and what stands between.
struct Reader {
    std::string_view left;

    char Peek() const { return left.empty() ? '\0' : left[0]; }
    bool Take(char c) { return Peek() == c && (left.remove_prefix(1), true); }
    void Spaces() {
        while (Take(' ') || Take('\t')) {}
    }
    int Digits(int& value) { // answers how many there were; 0 also for too many
        size_t n = 0;
        value = 0;
        while (n < left.size() && left[n] >= '0' && left[n] <= '9') {
            if (n == 9) return 0;
            value = value * 10 + (left[n++] - '0');
        }
        left.remove_prefix(n);
        return int(n);
    }
    std::string Word() { // in small letters
        std::string word;
        for (; std::isalpha(static_cast<unsigned char>(Peek())); left.remove_prefix(1)) word += char(left[0] | 0x20);
        return word;
    }
};

int MonthOf(std::string_view word) {
    static constexpr std::string_view names = "janfebmaraprmayjunjulaugsepoctnovdec";
    size_t at = word.size() < 3 ? names.npos : names.find(word.substr(0, 3));
    return at == names.npos || at % 3 ? 0 : int(at / 3) + 1;
}

} // namespace

DateTime DateTime::UtcNow() {
    if (Lockstep::On()) return Lockstep::Now();
    using Ticks = std::chrono::duration<int64_t, std::ratio<1, TicksPerSecond>>;
    auto now = std::chrono::system_clock::now().time_since_epoch();
    return {UnixEpoch + std::chrono::duration_cast<Ticks>(now).count()};
}
DateTime DateTime::Now() { return UtcNow().ToLocal(); }

DateTime DateTime::ToLocal() const { return Clamped(ticks + LocalOffset(ticks)); }
DateTime DateTime::ToUtc() const {
    int64_t guess = ticks - LocalOffset(ticks); // off by an hour at most, near a change of the clocks
    return Clamped(ticks - LocalOffset(guess));
}

DateTime DateTime::Of(int year, int month, int day, int hour, int minute, int second, int ms) {
    if (!Valid(year, month, day, hour, minute, second, ms)) throw std::out_of_range("no such date or time");
    sys_days date =
        year_month_day(std::chrono::year(year), std::chrono::month(unsigned(month)), std::chrono::day(unsigned(day)));
    return {(date.time_since_epoch().count() + DaysToUnixEpoch) * TicksPerDay + hour * TicksPerHour +
            minute * TicksPerMinute + second * TicksPerSecond + ms * TicksPerMillisecond};
}

int DateTime::Year() const { return int(CalendarDay(ticks).year()); }
int DateTime::Month() const { return int(unsigned(CalendarDay(ticks).month())); }
int DateTime::Day() const { return int(unsigned(CalendarDay(ticks).day())); }

bool DateTime::Parse(std::string_view text, DateTime& result) {
    Reader in{text};
    int year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0, offset = 0;
    int64_t fraction = 0;
    bool hasDate = false, hasTime = false, hasZone = false, afternoon = false, twelve = false;

    for (in.Spaces(); !in.left.empty(); in.Spaces()) {
        if (std::isalpha(static_cast<unsigned char>(in.Peek()))) {
            std::string word = in.Word();
            if (word == "t" && hasDate && !hasTime) continue;
            if ((word == "z" || word == "gmt" || word == "utc") && hasTime && !hasZone)
                hasZone = true;
            else if ((word == "am" || word == "pm") && hasTime && !twelve)
                twelve = true, afternoon = word == "pm";
            else if (word.size() >= 3 &&
                     std::string_view("monday tuesday wednesday thursday friday saturday sunday").find(word) !=
                         std::string_view::npos)
                in.Take(',');
            else
                return false;
            continue;
        }
        if (hasTime && !hasZone && (in.Peek() == '+' || in.Peek() == '-')) { // +08:00, +0800, +8
            int sign = in.Take('+') ? 1 : (in.Take('-'), -1), hours = 0, minutes = 0;
            int digits = in.Digits(hours);
            if (digits == 4)
                minutes = hours % 100, hours /= 100;
            else if (digits == 0 || digits > 2 || (in.Take(':') && in.Digits(minutes) != 2))
                return false;
            if (hours > 14 || minutes > 59) return false;
            offset = sign * (hours * 60 + minutes);
            hasZone = true;
            continue;
        }
        int first = 0, digits = in.Digits(first);
        if (digits == 0) return false;
        if (in.Take(':')) {
            if (hasTime || digits > 2 || !in.Digits(minute)) return false;
            hour = first;
            if (in.Take(':') && !in.Digits(second)) return false;
            if (in.Take('.')) {
                int64_t unit = TicksPerSecond / 10;
                if (!std::isdigit(static_cast<unsigned char>(in.Peek()))) return false;
                for (; std::isdigit(static_cast<unsigned char>(in.Peek())); in.left.remove_prefix(1), unit /= 10)
                    fraction += (in.left[0] - '0') * unit;
            }
            hasTime = true;
            continue;
        }
        if (hasDate) return false;
        char mark = in.Peek();
        if (mark == '-' || mark == '/' || mark == '.') {
            in.Take(mark);
            int second_ = 0, third = 0, thirdDigits = 0;
            bool named = std::isalpha(static_cast<unsigned char>(in.Peek()));
            if (named ? !(second_ = MonthOf(in.Word())) : !in.Digits(second_)) return false;
            if (in.Take(mark) && !(thirdDigits = in.Digits(third))) return false;
            if (digits > 2)
                year = first, month = second_, day = thirdDigits ? third : 1; // the year first
            else if (thirdDigits < 3)
                return false;
            else if (named)
                day = first, month = second_, year = third;
            else
                month = first, day = second_, year = third;
        } else { // 15 Nov 1994
            in.Spaces();
            day = first;
            month = MonthOf(in.Word());
            in.Spaces();
            if (!month || in.Digits(year) != 4) return false;
        }
        hasDate = true;
    }

    if (!hasDate && !hasTime) return false;
    if (twelve) {
        if (hour < 1 || hour > 12) return false;
        hour = hour % 12 + (afternoon ? 12 : 0);
    }
    if (!hasDate) { // a time alone is one of today
        DateTime today = Now();
        year = today.Year(), month = today.Month(), day = today.Day();
    }
    if (!Valid(year, month, day, hour, minute, second, 0)) return false;
    result = Clamped(Of(year, month, day, hour, minute, second).ticks + fraction);
    if (hasZone) result = Clamped(result.ticks - offset * TicksPerMinute).ToLocal();
    return true;
}

std::string DateTime::Text(std::string_view pattern) const {
    std::string out;
    auto add = [&](int value, size_t width) {
        std::string digits = std::to_string(value);
        if (digits.size() < width) out.append(width - digits.size(), '0');
        out += digits;
    };
    for (size_t i = 0, n; i < pattern.size(); i += n) {
        char c = pattern[i];
        for (n = 1; i + n < pattern.size() && pattern[i + n] == c;) ++n;
        switch (c) {
        case 'y': add(n <= 2 ? Year() % 100 : Year(), n); break;
        case 'M': add(Month(), n); break;
        case 'd': add(Day(), n); break;
        case 'H': add(Hour(), n); break;
        case 'h': add((Hour() + 11) % 12 + 1, n); break;
        case 'm': add(Minute(), n); break;
        case 's': add(Second(), n); break;
        case 'f': {
            std::string digits = std::to_string(TicksPerSecond + ticks % TicksPerSecond).substr(1);
            out += digits.substr(0, n);
            break;
        }
        default: out.append(n, c);
        }
    }
    return out;
}

} // namespace engine
