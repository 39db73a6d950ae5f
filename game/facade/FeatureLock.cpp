#include "game/facade/FeatureLock.h"

#include "game/config/rows/MissionRows.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/facade/Tol.h"
#include "game/net/wire/ErrorCode.h"

using Tolvan::W5::Common::ErrorCode;

bool FeatureLock::IsMet() const {
    const auto player = DataCenter::Instance();
    if (condition == Locked || !player) return false;
    if (IsMission()) return player->IsSectionClear(condition);
    return (player->User ? player->User->Level : 0) >= condition;
}

void FeatureLock::Tell(int word) const {
    if (word < 1) return;
    // The server can close a feature that usually needs a level. Then "Reach level -1" would make no sense.
    if (condition == Locked && Tol::inst().Word(word).find("{0}") != std::string::npos) word = ErrorCode::ToOpenUp;
    Value::List arguments{condition};
    if (IsMission()) { // if it is in no table, its id is shown
        auto& mission = Tol::inst().GetExcelData<MissionData>(condition);
        arguments = mission ? Value::List{mission->subtitleId, mission->NameByWord()} : Value::List{condition, ""};
    }
    Tol::inst().TipsText(word, 0, {}, -1, 0, arguments);
}
