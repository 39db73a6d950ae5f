// The battles that `./run battles` plays: a mission and a seed decide teams, levels and who plays.
#pragma once
#include "game/devtools/battles/Skirmish.h"

struct SampleBattles {
    // The seed's remainder chooses the kind. The first two are the same: mixed heroes of the mission's level on auto
    // play.
    enum Kind { AtLevel, AlsoAtLevel, RandomAgainstComputer, AllRandom, Veterans, KindCount };
    static Kind KindOf(uint64_t seed) { return Kind(seed % KindCount); }

    static std::vector<int> Missions();
    static Skirmish::Plan Plan(int mission, uint64_t seed);
};
