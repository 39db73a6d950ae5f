#include "engine/base/Random.h"

#include <bit>

namespace engine {

Random ruleRandom, effectRandom;

// PCG XSH RR 64/32: a linear recurrence whose upper bits are mixed into the result. Uses stream 54.
void Random::Seed(uint64_t seed) {
    state_ = 0;
    Bits();
    state_ += seed;
    Bits();
}

uint32_t Random::Bits() {
    uint64_t old = state_;
    state_ = old * 6364136223846793005u + 109;
    return std::rotr(uint32_t((old >> 18 ^ old) >> 27), int(old >> 59));
}

int Random::Int(int from, int below) {
    if (below <= from) return from;
    uint32_t range = uint32_t(below) - uint32_t(from);
    uint64_t product = uint64_t(Bits()) * range; // its upper half is the result
    if (uint32_t(product) < range)               // a few draws are repeated, or some results would be more frequent
        for (uint32_t least = (0 - range) % range; uint32_t(product) < least;) product = uint64_t(Bits()) * range;
    return int(uint32_t(from) + uint32_t(product >> 32));
}

float Random::Float(float from, float to) {
    double part = (Bits() >> 8) / double((1 << 24) - 1);
    return float(from + (double(to) - from) * part);
}

} // namespace engine
