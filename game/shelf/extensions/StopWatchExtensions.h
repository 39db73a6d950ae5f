// Dates for file names, and measuring short times.
#pragma once
#include "engine/base/DateTime.h"
#include "game/Common.h"

namespace engine {
class Stopwatch;
}

namespace TolvanEngine::Extensions {

inline std::string ToFormatFileName(engine::DateTime date, std::string_view format) { return date.Text(format); }

} // namespace TolvanEngine::Extensions

struct StopWatchExtensions {
    static constexpr int64_t FrequencyMilliseconds = 10'000; // ticks per millisecond
    static int64_t GetTicks(const engine::Stopwatch& stopwatch);
    static float GetTicksDeltaAsMilliseconds(const engine::Stopwatch& stopwatch, int64_t previousTicks);
};
