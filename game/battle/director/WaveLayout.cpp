#include "game/battle/director/WaveLayout.h"

#include "game/config/rows/MissionRows.h"

using engine::Split, engine::TryParse;

namespace {
// `read` gets the fields and the number of each entry of a column, and returns whether they make sense.
template <class F>
void EachEntry(const char* column, const std::string& text, size_t count, std::vector<std::string>& faults, F read) {
    if (text.empty()) return;
    int number = 0;
    for (auto& entry : Split(text, "|")) {
        const auto fields = Split(entry, "*");
        if (fields.size() < count || !read(fields, number))
            faults.push_back(Format("{0}: \"{1}\" can't be read", column, entry));
        ++number;
    }
}

bool ReadPlace(const std::vector<std::string>& fields, size_t first, Vector2& place) {
    return TryParse(fields[first], place.x) && TryParse(fields[first + 1], place.y);
}

std::vector<WaveLayout::Unit> ReadUnits(const char* column, const std::string& text, std::vector<std::string>& faults) {
    std::vector<WaveLayout::Unit> units;
    EachEntry(column, text, 3, faults, [&](auto& fields, int entry) {
        WaveLayout::Unit unit{.entry = entry};
        if (!TryParse(fields[0], unit.actorId) || !ReadPlace(fields, 1, unit.place)) return false;
        units.push_back(unit);
        return true;
    });
    return units;
}
} // namespace

WaveLayout::WaveLayout(const TollgateData& row) {
    EachEntry("terrianIDs", row.terrianIDs, 1, faults, [&](auto& fields, int cell) {
        return cell >= Columns * Rows || TryParse(fields[0], terrains[size_t(cell)]);
    });
    if (row.terrianIDs.empty())
        terrains.fill(UsualTerrain);
    else if (const size_t cells = Split(row.terrianIDs, "|").size(); cells < terrains.size())
        faults.push_back(Format("terrianIDs: {0} cells in place of {1}", int(cells), Columns * Rows));

    EachEntry("playerPosition", row.playerPosition, 2, faults, [&](auto& fields, int slot) {
        Vector2 place;
        if (!ReadPlace(fields, 0, place)) return false;
        if (slot < TeamSize) team[size_t(slot)] = place;
        return true;
    });
    monitor = ReadUnits("sceneMonitor", row.sceneMonitor, faults);
    if (monitor.size() > 1) monitor.resize(1);
    enemies = ReadUnits("monsterPosition", row.monsterPosition, faults);
    neutrals = ReadUnits("neutralPosition", row.neutralPosition, faults);

    EachEntry("terrianProp", row.terrianProp, 4, faults, [&](auto& fields, int) {
        int id;
        float halfRound;
        Vector2 place;
        if (!TryParse(fields[0], id) || !TryParse(fields[1], halfRound) || !ReadPlace(fields, 2, place)) return false;
        props.push_back({halfRound, fields});
        return true;
    });
}

WaveCondition::WaveCondition(const std::string& text) {
    if (text.empty()) return;
    const auto pieces = Split(text, "|");
    type = engine::ToInt(pieces[0]);
    if (type != Actors && type != Kills) return;
    if (pieces.size() < 2)
        type = Default;
    else if (type == Actors)
        actors = Split(pieces[1], "*");
    else
        kills = engine::ToInt(pieces[1]);
}
