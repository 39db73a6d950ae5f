// A wave's row, parsed: who stands where, the ground, and the props that come over time. An entry that can't be read is
// left out and named in `faults`.
#pragma once
#include "game/Common.h"

#include <array>
#include <optional>

struct TollgateData;

struct WaveLayout {
    static constexpr int Columns = 8, Rows = 4, TeamSize = 4;
    static constexpr int UsualTerrain = 23000001; // everywhere, if the row names none
    explicit WaveLayout(const TollgateData& row);

    struct Unit {
        int actorId;
        Vector2 place;
        int entry; // its index in the text
    };
    struct Prop {
        float halfRound;
        std::vector<std::string> fields; // prop, half-round, x, y
    };

    std::array<int, Columns * Rows> terrains{};        // row by row
    std::array<std::optional<Vector2>, TeamSize> team; // by place in the team
    std::vector<Unit> monitor, enemies, neutrals;      // one monitor at most
    std::vector<Prop> props;
    std::vector<std::string> faults; // "column: what is wrong"
};

constexpr size_t MissionFactors = 5; // in `playerAttrPro` and `monsterAttrPro`; without any, all are 1

// What ends a wave: "" all others are down; "1" the same, but those of location 4 don't count; "3|actor*actor" these
// are down; "4|5" so many are down.
struct WaveCondition {
    enum Type { Default = 0, WipeOut = 1, Actors = 3, Kills = 4 };
    explicit WaveCondition(const std::string& text); // a text without its parameter counts as ""

    int type = Default;
    std::vector<std::string> actors;
    int kills = 0;
};
