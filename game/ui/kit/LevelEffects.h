// What the player's level means for their energy, and which features it opens: one row per level, in the table's order.
#pragma once
#include "game/config/rows/ActorRows.h"
#include "game/facade/Tol.h"

class LevelEffects {
public:
    std::vector<Ptr<LeveleffectData>> rows;

    void Read() {
        rows.clear();
        if (auto table = Tol::inst().GetExcelDic<LeveleffectData>())
            for (auto& [id, row] : *table) rows.push_back(row);
    }
    // A level beyond the table gets the nearest row.
    Ptr<LeveleffectData> At(int level) const {
        return rows.empty() ? engine::New<LeveleffectData>() : rows[size_t(std::clamp(level, 1, int(rows.size())) - 1)];
    }
    using Members = MEMBERS(LevelEffects, rows);
};
