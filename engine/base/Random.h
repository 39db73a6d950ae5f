// Random numbers that are the same on every machine for the same seed.
//
// Whatever decides a battle draws from ruleRandom; what only looks random on the screen draws from effectRandom, so
// that effects never change a battle. Both start with a fixed seed; the client seeds them when it starts.
#pragma once
#include <cstdint>
#include <utility>
#include <vector>

namespace engine {

class Random {
public:
    explicit Random(uint64_t seed = 0) { Seed(seed); }
    void Seed(uint64_t seed);

    int Int(int from, int below);      // `from` to `below` - 1, all equally likely; `from` if there are none
    float Float(float from, float to); // both ends can occur
    uint32_t Bits();                   // 32 random bits

    // Every order is equally likely. std::shuffle may give another one on another machine.
    template <class T> void Shuffle(std::vector<T>& list) {
        for (size_t left = list.size(); left > 1; --left) std::swap(list[left - 1], list[size_t(Int(0, int(left)))]);
    }

private:
    uint64_t state_;
};

extern Random ruleRandom, effectRandom;

} // namespace engine
