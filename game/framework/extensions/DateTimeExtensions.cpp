#include "game/framework/extensions/DateTimeExtensions.h"

#include <algorithm>

std::string TolvanEngine::Extensions::ToStringFormat(double seconds) {
    const auto whole = int64_t(std::max(seconds, 0.0));
    return engine::Format("{0:00}:{1:00}:{2:00}", whole / 3600, whole / 60 % 60, whole % 60);
}
