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
    enum class Prefer { First, Last }; // which of a hole's alternatives is tried first

    // Each hole in turn takes its preferred alternative among those left; one copy fills one hole. If that leaves a
    // hole empty although another choice would fill them all, that choice is taken.
    static ChainFit Of(std::string_view combination, Counts available, Prefer prefer);
    static Counts Available(const HeroInfo* hero);       // the marks in the bag and in this hero's holes
    static std::vector<Ptr<StigmatacombiData>> Levels(); // of all chains of this edition, from the lowest up

    bool Complete() const;
    int Shown(int hole) const { return pick[size_t(hole)] ? pick[size_t(hole)] : first[size_t(hole)]; }

    int holes = 0;                  // how many the level needs
    std::array<int, Holes> first{}; // each hole's first alternative
    std::array<int, Holes> pick{};  // the mark chosen for each hole; 0 if none is left
};
