#include "game/ui/screens/LoadingBarrier.h"

#include "game/facade/Tol.h"

Routine TolvanEngine::LoadingBarrier() {
    do co_await EndOfFrame();
    while (Tol::inst().num > 0);
}
