#include "game/shelf/extensions/StopWatchExtensions.h"

#include "engine/object/Time.h"

int64_t StopWatchExtensions::GetTicks(const engine::Stopwatch& stopwatch) {
    return int64_t(stopwatch.Seconds() * 1000 * FrequencyMilliseconds);
}
float StopWatchExtensions::GetTicksDeltaAsMilliseconds(const engine::Stopwatch& stopwatch, int64_t previousTicks) {
    return float(double(GetTicks(stopwatch) - previousTicks) / FrequencyMilliseconds);
}
