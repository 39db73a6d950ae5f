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

// Splits a date text into numbers, words and what is between them.
struct Reader {
    std::string_view left;

    char Peek() const { return left.empty() ? '\0' : left[0]; }
    bool Take(char c) {
        if (Peek() != c) return false;
        left.remove_prefix(1);
        return true;
    }
    void Spaces() {
        while (Take(' ') || Take('\t')) {}
    }
    int Digits(int& value) { // returns how many there were; 0 if too many
        size_t n = 0;
        value = 0;
        while (n < left.size() && left[n] >= '0' && left[n] <= '9') {
            if (n == 9) return 0;
            value = value * 10 + (left[n++] - '0');
        }
        left.remove_prefix(n);
        return int(n);
    }
    std::string Word() { // in lower case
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

// Reads a date text part by part. Each Take returns whether the part makes sense where it is.
struct DateReader : Reader {
    int year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0;
    int64_t fraction = 0; // of the second, in ticks
    int offset = 0;       // of the zone, in minutes ahead of UTC
    bool hasDate = false, hasTime = false, hasZone = false;
    bool twelve = false, afternoon = false; // whether am or pm was given; whether it was pm

    bool TakePart() {
        if (AtLetter()) return TakeWord();
        if (hasTime && !hasZone && (Peek() == '+' || Peek() == '-')) return TakeOffset();
        int first = 0;
        const int digits = Digits(first);
        if (digits == 0) return false;
        if (Take(':')) return TakeTime(first, digits);
        if (hasDate) return false;
        hasDate = true;
        const char mark = Peek();
        return mark == '-' || mark == '/' || mark == '.' ? TakeDate(first, digits, mark) : TakeSpacedDate(first);
    }

    bool ToTwentyFourHours() {
        if (!twelve) return true;
        if (hour < 1 || hour > 12) return false;
        hour = hour % 12 + (afternoon ? 12 : 0);
        return true;
    }

private:
    bool AtLetter() const { return std::isalpha(static_cast<unsigned char>(Peek())); }
    bool AtDigit() const { return std::isdigit(static_cast<unsigned char>(Peek())); }

    bool TakeWord() {
        static constexpr std::string_view weekdays = "monday tuesday wednesday thursday friday saturday sunday";
        const std::string word = Word();
        if (word == "t" && hasDate && !hasTime) return true; // 2024-05-01T13:00
        if ((word == "z" || word == "gmt" || word == "utc") && hasTime && !hasZone) {
            hasZone = true;
            return true;
        }
        if ((word == "am" || word == "pm") && hasTime && !twelve) {
            afternoon = word == "pm";
            twelve = true;
            return true;
        }
        if (word.size() < 3 || weekdays.find(word) == weekdays.npos) return false;
        Take(',');
        return true;
    }

    bool TakeOffset() { // +08:00, +0800, +8
        const int sign = Peek() == '-' ? -1 : 1;
        left.remove_prefix(1);
        int hours = 0, minutes = 0;
        const int digits = Digits(hours);
        if (digits == 4) {
            minutes = hours % 100;
            hours /= 100;
        } else if (digits == 0 || digits > 2 || (Take(':') && Digits(minutes) != 2))
            return false;
        if (hours > 14 || minutes > 59) return false;
        offset = sign * (hours * 60 + minutes);
        hasZone = true;
        return true;
    }

    bool TakeTime(int first, int digits) { // 13:00, 13:00:05, 13:00:05.25
        if (hasTime || digits > 2 || !Digits(minute)) return false;
        hour = first;
        if (Take(':') && !Digits(second)) return false;
        if (Take('.')) {
            if (!AtDigit()) return false;
            for (int64_t unit = DateTime::TicksPerSecond / 10; AtDigit(); left.remove_prefix(1), unit /= 10)
                fraction += (left[0] - '0') * unit;
        }
        hasTime = true;
        return true;
    }

    bool TakeDate(int first, int digits, char mark) { // 2024-05-01, 2024/5, 5/1/2024, 01-May-2024
        Take(mark);
        int next = 0, third = 0, thirdDigits = 0;
        const bool named = AtLetter();
        if (named) next = MonthOf(Word());
        if (named ? next == 0 : Digits(next) == 0) return false;
        if (Take(mark)) {
            thirdDigits = Digits(third);
            if (thirdDigits == 0) return false;
        }
        if (digits > 2) { // year first
            year = first;
            month = next;
            day = thirdDigits ? third : 1;
        } else if (thirdDigits < 3)
            return false;
        else if (named) {
            day = first;
            month = next;
            year = third;
        } else {
            month = first;
            day = next;
            year = third;
        }
        return true;
    }

    bool TakeSpacedDate(int first) { // 15 Nov 1994
        Spaces();
        day = first;
        month = MonthOf(Word());
        Spaces();
        return month && Digits(year) == 4;
    }
};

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
    int64_t guess = ticks - LocalOffset(ticks); // at most an hour off, near a change of the clocks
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
    DateReader in{{text}};
    for (in.Spaces(); !in.left.empty(); in.Spaces())
        if (!in.TakePart()) return false;
    if ((!in.hasDate && !in.hasTime) || !in.ToTwentyFourHours()) return false;
    if (!in.hasDate) { // a time alone means today
        const DateTime today = Now();
        in.year = today.Year();
        in.month = today.Month();
        in.day = today.Day();
    }
    if (!Valid(in.year, in.month, in.day, in.hour, in.minute, in.second, 0)) return false;
    result = Clamped(Of(in.year, in.month, in.day, in.hour, in.minute, in.second).ticks + in.fraction);
    if (in.hasZone) result = Clamped(result.ticks - in.offset * TicksPerMinute).ToLocal();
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
