// The four places of a team, for the screens that walk them.
#pragma once
#include "game/data/DataCenter.h"
#include "game/net/wire/PlayerRecords.h"

#include <array>

namespace teams {
using Tolvan::W5::Common::ProtoTeam;
using Heroes = std::array<int, 4>; // 0 is an empty place

inline Heroes Of(const ProtoTeam& team) { return {team.Hero1, team.Hero2, team.Hero3, team.Hero4}; }
inline Heroes Of(const Ptr<ProtoTeam>& team) { return team ? Of(*team) : Heroes{}; }

inline int& Place(ProtoTeam& team, int slot) {
    return *std::array{&team.Hero1, &team.Hero2, &team.Hero3, &team.Hero4}.at(size_t(slot));
}

// The player's team with this id, or none.
inline Ptr<ProtoTeam> Saved(int id) {
    auto& all = DataCenter::Instance()->Teams;
    return all.contains(id) ? all.at(id) : nullptr;
}

// The first four heroes who have joined the player.
inline Heroes FirstFour() {
    Heroes heroes{};
    size_t count = 0;
    for (auto& [id, hero] : DataCenter::Instance()->Heros)
        if (hero->State == HeroInfo::HeroState::Opened && count < heroes.size()) heroes[count++] = id;
    return heroes;
}

} // namespace teams
