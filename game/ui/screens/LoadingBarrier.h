// Waits for the end of the first frame in which no asset is being loaded.
#pragma once
#include "game/Common.h"

namespace TolvanEngine {

Routine LoadingBarrier();

} // namespace TolvanEngine
