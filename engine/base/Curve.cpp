#include "engine/base/Curve.h"

#include <algorithm>

namespace engine {

Curve Curve::Linear(float time0, float value0, float time1, float value1) {
    float slope = time1 == time0 ? 0 : (value1 - value0) / (time1 - time0);
    return {{{time0, value0, slope, slope}, {time1, value1, slope, slope}}};
}

float Curve::At(float time) const {
    if (keys.empty()) return 0;
    auto next = std::upper_bound(keys.begin(), keys.end(), time, [](float t, const Key& key) { return t < key.time; });
    if (next == keys.begin()) return next->value;
    if (next == keys.end()) return keys.back().value;
    const Key &a = next[-1], &b = *next;
    float length = b.time - a.time, t = (time - a.time) / length, t2 = t * t, t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * length * a.out + (3 * t2 - 2 * t3) * b.value +
           (t3 - t2) * length * b.in;
}

} // namespace engine
