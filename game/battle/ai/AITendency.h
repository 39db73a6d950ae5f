// Constants shared by the rows of the table of tendencies.
#pragma once
#include "game/Common.h"

struct AitendencyData;

class AITendency {
public:
    static constexpr const char* AITendency_Value_MAX = "MAX";
    static constexpr const char* AITendency_Value_MIN = "MIN";

    static Ptr<AitendencyData> DefaultAITendecyData(); // for a skill that names none
};
