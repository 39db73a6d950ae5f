#include "game/facade/FeatureLock.h"

#include "game/config/rows/MissionRows.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/facade/Tol.h"

bool FeatureLock::IsMet() const {
    const auto player = DataCenter::Instance();
    if (condition == Locked || !player) return false;
    if (IsMission()) return player->IsSectionClear(condition);
    return (player->User ? player->User->Level : 0) >= condition;
}

void FeatureLock::Tell(int word) const {
    if (word < 1) return;
    Value::List arguments{condition};
    if (IsMission()) { // of one that is in no table, the id is told
        auto& mission = Tol::inst().GetExcelData<MissionData>(condition);
        arguments = mission ? Value::List{mission->subtitleId, mission->NameByWord()} : Value::List{condition, ""};
    }
    Tol::inst().TipsText(word, 0, {}, -1, 0, arguments);
}
