// A value that changes over time: a smooth curve through the keys, with a slope given at each of them. It is constant
// before the first key and after the last.
#pragma once
#include <vector>

namespace engine {

struct Curve {
    struct Key {
        float time = 0, value = 0, in = 0, out = 0; // the slope on arriving at the key and on leaving it
        bool operator==(const Key&) const = default;
    };
    std::vector<Key> keys; // by rising time

    static Curve Linear(float time0, float value0, float time1, float value1);

    float At(float time) const; // 0 without keys
    bool operator==(const Curve&) const = default;
};

} // namespace engine
