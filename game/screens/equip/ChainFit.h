// How far the marks that a hero can use fill the holes of one level of a chain.
//
//   auto fit = ChainFit::Of(level.combinationContent, ChainFit::Available(hero), ChainFit::Prefer::First);
#pragma once
#include "game/Common.h"

#include <array>

class HeroInfo;
struct StigmatacombiData;

struct ChainFit {
    static constexpr int Holes = 6;
    using Counts = OrderedMap<int, int>;
    enum class Prefer { First, Last }; // of a hole's alternatives

    // Hole after hole takes the alternative that it prefers among those left, and one copy serves one hole. Where that
    // leaves a hole empty although another choice would fill them all, it is that choice.
    static ChainFit Of(std::string_view combination, Counts available, Prefer prefer);
    static Counts Available(const HeroInfo* hero);       // the bag, and what is in this hero's holes
    static std::vector<Ptr<StigmatacombiData>> Levels(); // of all chains of this edition, from the lowest up

    bool Complete() const;
    int Shown(int hole) const { return pick[size_t(hole)] ? pick[size_t(hole)] : first[size_t(hole)]; }

    int holes = 0;                  // that the level needs
    std::array<int, Holes> first{}; // each hole's first alternative
    std::array<int, Holes> pick{};  // 0 where none is left
};
