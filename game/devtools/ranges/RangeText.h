// The text of a range as both range tools write it: "1*0|0*1|0*-1|-1*0", from the largest x and the largest y down.
#pragma once
#include "game/Common.h"

namespace range_text {
int CompareV2(Vector2 a, Vector2 b);             // below 0 if `a` has the smaller x, or with the same the smaller y
std::string Write(std::vector<Vector2> offsets); // and logs it
} // namespace range_text
