#include "game/ui/screens/LoadingBarrier.h"

#include "game/assets/loading/LoadingYieldInstruction.h"

Routine TolvanEngine::LoadingBarrier() { co_await LoadingYieldInstruction(); }
