#include "game/battle/ai/AITendency.h"

#include "game/config/rows/SkillRows.h"
#include "game/facade/Tol.h"

namespace {
enum { UsualTendency = 14000000 };
}

Ptr<AitendencyData> AITendency::DefaultAITendecyData() {
    HOOK_RETURN();
    return Tol::inst().GetExcelData<AitendencyData>(UsualTendency);
}
