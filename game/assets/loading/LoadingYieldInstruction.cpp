#include "game/assets/loading/LoadingYieldInstruction.h"

#include "game/assets/update/TolvanW5Loading.h"

LoadingYieldInstruction::LoadingYieldInstruction() {
    TolvanW5Loading::Instance().Check([complete = CheckComplete] { *complete = true; });
}
