// What a battle reads from missions and their waves.
#include "game/devtools/ContentCheck.h"

#include "game/battle/director/WaveLayout.h"
#include "game/config/rows/MissionRows.h"
#include "game/framework/base/TolvanExtensions.h"

#include <cmath>

namespace {
using Faults = std::vector<std::string>;

bool IsCell(Vector2 place) {
    return TolvanExtensions::IsValidPlace(place) && place.x == std::floor(place.x) && place.y == std::floor(place.y);
}

void CheckPlaces(const WaveLayout& layout, Faults& faults) {
    OrderedSet<Vector2> taken;
    auto take = [&](const char* column, Vector2 place) {
        if (!IsCell(place))
            faults.push_back(Format("{0}: {1}*{2} is not a cell", column, place.x, place.y));
        else if (!taken.insert(place).second)
            faults.push_back(Format("{0}: somebody else begins at {1}*{2}", column, place.x, place.y));
    };
    for (auto& place : layout.team)
        if (place) take("playerPosition", *place);
    if (std::ranges::count(layout.team, std::optional<Vector2>())) faults.push_back("playerPosition: needs four cells");
    for (auto& unit : layout.enemies) take("monsterPosition", unit.place);
    for (auto& unit : layout.neutrals) take("neutralPosition", unit.place);

    for (auto& prop : layout.props) {
        const Vector2 place{engine::ToFloat(prop.fields[2]), engine::ToFloat(prop.fields[3])};
        if (!IsCell(place) && place != Vector2{-1, -1})
            faults.push_back(Format("terrianProp: {0}*{1} is not a cell", place.x, place.y));
        if (prop.halfRound < 1 || std::fmod(prop.halfRound, 0.5f) != 0)
            faults.push_back(Format("terrianProp: the half-round {0} never comes", prop.halfRound));
    }
}

void CheckCondition(const char* column, const std::string& text, Faults& faults) {
    const WaveCondition rule(text);
    const bool readable = text.empty() || rule.type == WaveCondition::WipeOut || rule.type == WaveCondition::Actors ||
                          (rule.type == WaveCondition::Kills && rule.kills > 0);
    if (!readable) faults.push_back(Format("{0}: \"{1}\" can't be read", column, text));
}
} // namespace

void ContentCheck::CheckFactors() {
    const Table& missions = *Find(DataEnum::Mission);
    for (auto& row : missions.rows) {
        auto& mission = static_cast<const MissionData&>(*row);
        for (auto& [column, text] : {std::pair<const char*, const std::string&>{"playerAttrPro", mission.playerAttrPro},
                                     {"monsterAttrPro", mission.monsterAttrPro}}) {
            const auto factors = engine::Split(text, "|");
            float factor = 0;
            if (!text.empty() && (factors.size() != MissionFactors || !std::ranges::all_of(factors, [&](auto& one) {
                                      return engine::TryParse(one, factor);
                                  })))
                Tell(missions.file,
                     Format("row {0}, {1}: \"{2}\" isn't {3} numbers", mission.id, column, text, int(MissionFactors)));
        }
    }
}

void ContentCheck::CheckWaves() {
    const Table& waves = *Find(DataEnum::Tollgate);
    for (auto& row : waves.rows) {
        auto& wave = static_cast<const TollgateData&>(*row);
        const WaveLayout layout(wave);
        Faults faults = layout.faults;
        CheckPlaces(layout, faults);
        CheckCondition("victoryCondition", wave.victoryCondition, faults);
        CheckCondition("fail", wave.fail, faults);
        for (auto& fault : faults) Tell(waves.file, Format("row {0}, {1}", wave.id, fault));
    }
}
