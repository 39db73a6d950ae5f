// How teams of a level fare in a mission. With too few players to count, the stand-in estimates it from how far the
// team is ahead of the foes.
#include "engine/io/Json.h"
#include "game/config/rows/MissionRows.h"
#include "game/net/web/Responses.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/GameServer.h"
#include "server/Goods.h"
#include "server/Strength.h"
#include "server/web/WebCall.h"

#include <algorithm>
#include <cmath>

namespace server {

// The mean level of the heroes that the player has, as the client reports it.
static int LevelOf(const Player& player, const std::vector<int>& team) {
    int levels = 0, heroes = 0;
    for (int id : team)
        if (auto* hero = Find(player.state.Heros, id)) {
            levels += (*hero)->Level;
            ++heroes;
        }
    return heroes ? levels / heroes : 0;
}

// Victories in a hundred battles: half at 0, four in five at 1.4, nearly all at 4, as thousands of battles have shown.
static int Wins(double lead) { return std::clamp(int(100 / (1 + std::exp(-lead))), 2, 99); }

// Story missions are made for a team of their foes' level. Three levels below that, it still wins half of the time.
static int WinsByLevel(const MissionData& mission, int level) {
    constexpr int even = -3;
    constexpr double steepness = 1.2;
    return Wins((level - mission.monsterLevel - even) * steepness);
}

// In other missions strength decides, which a team's level alone doesn't show. The client doesn't say who asks, so this
// takes the mean of players here with a team of that level. With 85% of its foes' strength it wins half of the time.
static int WinsByStrength(const World& world, const MissionData& mission, int level) {
    constexpr double even = 0.85, steepness = 24;
    constexpr int enough = 100;
    constexpr size_t mostAsked = 5000; // spread over all players on a large server: nobody else is answered meanwhile
    const size_t stride = (world.Count() + mostAsked - 1) / mostAsked;
    double strength = 0;
    int teams = 0;
    for (size_t place = 0; auto& [key, player] : world.Players()) {
        if (teams == enough) break;
        if (place++ % stride != 0) continue;
        if (const auto team = TeamFor(world, *player, mission.chapter); LevelOf(*player, team) == level) {
            strength += StrengthOf(world, *player, team);
            ++teams;
        }
    }
    if (!teams) return 0;
    return Wins((strength / teams / StrengthOfFoes(world, mission) - even) * steepness);
}

WEB_CALL(API_SECTION_RANK) {
    constexpr int levelsOfABand = 5;
    auto& mission = server.world.tables.TryGet<MissionData>(engine::ToInt(call.Field("section")));
    const int level = std::clamp(engine::ToInt(call.Field("level")), 0, 1000);
    const int lowest = std::max(level - 1, 0) / levelsOfABand * levelsOfABand + 1;
    int rate = 0; // unknown
    if (mission && level > 0) {
        auto& chapter = server.world.tables.TryGet<ChapterData>(mission->chapter);
        const bool isOfTheStory = chapter && chapter->Is(Tolvan::W5::Common::ChapterType::Normal);
        rate = isOfTheStory ? WinsByLevel(*mission, level) : WinsByStrength(server.world, *mission, level);
    }
    return engine::ToJson(Response_API_SECTION_RANK{.LowerLimit = std::to_string(lowest),
                                                    .UpperLimit = std::to_string(lowest + levelsOfABand - 1),
                                                    .Rate = std::to_string(rate)});
}

} // namespace server
