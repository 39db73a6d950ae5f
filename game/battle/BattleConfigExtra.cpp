#include "game/battle/BattleConfigExtra.h"

#include "engine/base/Text.h"
#include "engine/object/Time.h"
#include "game/config/rows/TextRows.h"
#include "game/facade/Tol.h"

void BattleConfigExtra::Init() {
    HOOK(this);
    auto setting = [](int id) {
        auto& row = Tol::inst().GetExcelData<SysconfData>(id);
        return row ? row->value : "";
    };
    p_speeds.clear();
    for (auto& [_, speed] : BaseData::SplitListToDict<float>(setting(94001007), '|')) p_speeds.push_back(speed);
    if (p_speeds.empty()) p_speeds = {1, 1.5f};
    Initiative_config = BaseData::SplitListToDict<float>(setting(94801000), '|');
    Safe_configs = BaseData::SplitListToDict<float>(setting(94801001), '|');
    engine::TryParse(setting(94801002), m_EnemyOutRangeFactor);
}

void BattleConfigExtra::Stop() {
    HOOK(this);
    engine::Time::SetScale(1);
}
