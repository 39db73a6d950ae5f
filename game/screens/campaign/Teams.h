// The four slots of a team, for the screens that go through them.
#pragma once
#include "game/data/DataCenter.h"
#include "game/net/wire/PlayerRecords.h"

#include <array>

namespace teams {
using Tolvan::W5::Common::ProtoTeam;
using Heroes = std::array<int, 4>; // 0 is an empty slot

inline Heroes Of(const ProtoTeam& team) { return {team.Hero1, team.Hero2, team.Hero3, team.Hero4}; }
inline Heroes Of(const Ptr<ProtoTeam>& team) { return team ? Of(*team) : Heroes{}; }

inline int& Place(ProtoTeam& team, int slot) {
    return *std::array{&team.Hero1, &team.Hero2, &team.Hero3, &team.Hero4}.at(size_t(slot));
}

// The player's team with this id, or null.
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

// The team as it goes to battle: without heroes whom an update has removed, or the first four if nobody is left.
inline Ptr<ProtoTeam> Fit(const Ptr<ProtoTeam>& team) {
    Heroes heroes = Of(team);
    for (int& hero : heroes)
        if (!DataCenter::Instance()->Heros.contains(hero)) hero = 0;
    const auto [first, second, third, fourth] = heroes == Heroes{} ? FirstFour() : heroes;
    return engine::New<ProtoTeam>(
        {.Id = team ? team->Id : 0, .Hero1 = first, .Hero2 = second, .Hero3 = third, .Hero4 = fourth});
}

} // namespace teams
