// How teams of a level fare in a mission. Having no crowd of players to count, the stand-in reckons it from how far
// the team is ahead of the foes.
#include "engine/io/Json.h"
#include "game/config/rows/MissionRows.h"
#include "game/net/web/Responses.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/GameServer.h"
#include "server/Goods.h"
#include "server/Strength.h"
#include "server/web/WebCall.h"

#include <algorithm>

namespace server {

// The mean of those who are there, as the client tells it.
static int LevelOf(const Player& player, const std::vector<int>& team) {
    int levels = 0, heroes = 0;
    for (int id : team)
        if (auto* hero = Find(player.state.Heros, id)) levels += (*hero)->Level, ++heroes;
    return heroes ? levels / heroes : 0;
}

// The story's missions are made for a team of their foes' level.
static int RateByLevel(const MissionData& mission, int level) {
    constexpr int evenChance = 84, aLevelAhead = 6, aLevelBehind = 12; // per cent, as thousands of battles were won
    const int ahead = level - mission.monsterLevel;
    return std::clamp(evenChance + ahead * (ahead < 0 ? aLevelBehind : aLevelAhead), 2, 99);
}

// In all others, which have one wave, strength decides, and a team's level alone doesn't tell that. The client doesn't
// say who asks, so this takes the mean of players here whose team is of that level.
static int RateByStrength(const World& world, const MissionData& mission, int level) {
    constexpr double evenChance = 99, aHundredth = 3.5; // per cent, as thousands of battles were won
    constexpr int enough = 100;
    constexpr size_t mostAsked = 5000; // spread over all who play on a large server: nobody else is answered meanwhile
    const size_t stride = (world.Count() + mostAsked - 1) / mostAsked;
    double strength = 0;
    int teams = 0;
    for (size_t place = 0; auto& [key, player] : world.Players()) {
        if (teams == enough) break;
        if (place++ % stride != 0) continue;
        if (const auto team = TeamFor(world, *player, mission.chapter); LevelOf(*player, team) == level)
            strength += StrengthOf(world, *player, team), ++teams;
    }
    if (!teams) return 0;
    const double ahead = strength / teams / StrengthOfFoes(world, mission) - 1;
    return int(std::clamp(evenChance + ahead * 100 * aHundredth, 2.0, 99.0));
}

WEB_CALL(API_SECTION_RANK) {
    constexpr int levelsOfABand = 5;
    auto& mission = server.world.tables.TryGet<MissionData>(engine::ToInt(call.Field("section")));
    const int level = std::clamp(engine::ToInt(call.Field("level")), 0, 1000);
    const int lowest = std::max(level - 1, 0) / levelsOfABand * levelsOfABand + 1;
    int rate = 0; // unknown
    if (mission && level > 0)
        rate = mission->tollgateId.find('|') != std::string::npos ? RateByLevel(*mission, level)
                                                                  : RateByStrength(server.world, *mission, level);
    return engine::ToJson(Response_API_SECTION_RANK{.LowerLimit = std::to_string(lowest),
                                                    .UpperLimit = std::to_string(lowest + levelsOfABand - 1),
                                                    .Rate = std::to_string(rate)});
}

} // namespace server
