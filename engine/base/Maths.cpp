#include "engine/base/Maths.h"

#include <climits>

namespace engine {

int ToNearestInt(double whole) {
    if (std::isnan(whole)) return 0;
    return whole <= INT_MIN ? INT_MIN : whole >= INT_MAX ? INT_MAX : int(whole);
}

} // namespace engine
