// Durations as text.
#pragma once
#include "game/Common.h"

namespace TolvanEngine::Extensions {

std::string ToStringFormat(double seconds); // "26:05:00": hours, minutes, seconds; zeros for negative ones

}
