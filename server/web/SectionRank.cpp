// How teams of a level fare in a mission. Having no crowd of players to count, the stand-in reckons it from how far
// the team is ahead of the foes.
#include "engine/io/Json.h"
#include "game/config/rows/MissionRows.h"
#include "game/net/web/Responses.h"
#include "server/GameServer.h"
#include "server/Goods.h"
#include "server/web/WebCall.h"

#include <algorithm>

WEB_CALL(API_SECTION_RANK) {
    constexpr int levelsOfABand = 5, evenChance = 84, aLevel = 6; // per cent
    auto& mission = server.world.tables.TryGet<MissionData>(engine::ToInt(call.Field("section")));
    const int level = std::clamp(engine::ToInt(call.Field("level")), 0, 1000);
    const int lowest = std::max(level - 1, 0) / levelsOfABand * levelsOfABand + 1;
    const int rate =
        mission && level > 0 ? std::clamp(evenChance + (level - mission->monsterLevel) * aLevel, 2, 99) : 0;
    return engine::ToJson(Response_API_SECTION_RANK{.LowerLimit = std::to_string(lowest),
                                                    .UpperLimit = std::to_string(lowest + levelsOfABand - 1),
                                                    .Rate = std::to_string(rate)});
}
