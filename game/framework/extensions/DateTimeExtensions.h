// Lengths of time as texts.
#pragma once
#include "game/Common.h"

namespace TolvanEngine::Extensions {

std::string ToStringFormat(double seconds); // "26:05:00": hours, minutes, seconds; nothing left for what is over

}
