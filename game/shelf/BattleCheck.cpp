#include "game/shelf/BattleCheck.h"

#include "game/config/rows/MissionRows.h"
#include "game/facade/Tol.h"

CLASS(BattleCheck, Call<&BattleCheck::InitChallenge>, Call<&BattleCheck::Check>);

void BattleCheck::InitChallenge(const std::string& challengeIds) {
    HOOK(this, challengeIds);
    for (auto& [_, id] : BaseData::SplitToInt32List(challengeIds, ','))
        if (auto& row = Tol::inst().GetExcelData<ChallengeData>(id)) checkDic[row->type].push_back(row);
}

void BattleCheck::Check() { HOOK(this); }
