// Ranges set by the content, such as the pitch of a sound, and random choices. They are for effects only: no rule of a
// battle may depend on them.
#pragma once
#include "game/Common.h"

struct IntRange {
    int min = 0, max = 0;

    int GetRandomValue() const; // both ends included
    int Clamp(int value) const;
    bool IsInRange(int value) const;
    float GetNormalisedValue(int value) const; // 0 at `min`, 1 at `max`
    struct Members;
};

struct FloatRange {
    float min = 0, max = 0;

    float GetValue(float t) const; // `min` at 0, `max` at 1
    float GetRandomValue() const;
    float Clamp(float value) const;
    bool IsInRange(float value) const;
    float GetNormalisedValue(float value) const;
    struct Members;
};

struct Vector2Range {
    Vector2 min, max;

    Vector2 GetValue(float t) const;
    Vector2 GetRandomValue() const; // each component separately
    Vector2 Clamp(Vector2 value) const;
    struct Members;
};

struct Vector3Range {
    Vector3 min, max;

    Vector3 GetValue(float t) const;
    Vector3 GetRandomValue() const;
    void GetRandomValue(Vector3& val) const;
    struct Members;
};

struct IntRange::Members : MEMBERS(IntRange, min, max) {};
struct FloatRange::Members : MEMBERS(FloatRange, min, max) {};
struct Vector2Range::Members : MEMBERS(Vector2Range, min, max) {};
struct Vector3Range::Members : MEMBERS(Vector3Range, min, max) {};

namespace chance {
int Below(int count); // 0 to count - 1
int Weighted(const std::vector<int>& weights);
void Reseed();
} // namespace chance

template <class T> struct ExtRandom {
    static bool SplitChance() { return chance::Below(2) == 0; }
    static bool Chance(int nProbabilityFactor, int nProbabilitySpace) { // true with a chance of factor / space
        return chance::Below(nProbabilitySpace) < nProbabilityFactor;
    }
    static const T& Choice(const std::vector<T>& list) { return list.at(size_t(chance::Below(int(list.size())))); }
    static const T& WeightedChoice(const std::vector<T>& list, const std::vector<int>& nWeights) { // a weight per item
        return list.at(size_t(chance::Weighted(nWeights)));
    }
    // A list that is moved in is left empty. For the same seed, the order differs from engine::Random::Shuffle's.
    static std::vector<T> Shuffle(std::vector<T> list) {
        std::vector<T> shuffled;
        while (!list.empty()) {
            auto taken = list.begin() + chance::Below(int(list.size()));
            shuffled.push_back(std::move(*taken));
            list.erase(taken);
        }
        return shuffled;
    }
    static void RandomizeSeed() { chance::Reseed(); }
};
