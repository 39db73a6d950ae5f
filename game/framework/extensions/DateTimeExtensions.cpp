#include "game/framework/extensions/DateTimeExtensions.h"

#include "engine/object/Time.h"

#include <algorithm>

std::string TolvanEngine::Extensions::ToStringFormat(double seconds) {
    const auto whole = int64_t(std::max(seconds, 0.0));
    return engine::Format("{0:00}:{1:00}:{2:00}", whole / 3600, whole / 60 % 60, whole % 60);
}

int64_t StopWatchExtensions::GetTicks(const engine::Stopwatch& stopwatch) {
    return int64_t(stopwatch.Seconds() * 1000 * FrequencyMilliseconds);
}
float StopWatchExtensions::GetTicksDeltaAsMilliseconds(const engine::Stopwatch& stopwatch, int64_t previousTicks) {
    return float(double(GetTicks(stopwatch) - previousTicks) / FrequencyMilliseconds);
}
