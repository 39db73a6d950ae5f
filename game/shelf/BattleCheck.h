// A mission's challenges by type. Only scripts use it; battles use BattleStatistics.
#pragma once
#include "game/Common.h"

struct ChallengeData;

class BattleCheck : public engine::Object {
public:
    void InitChallenge(const std::string& challengeIds); // joined by ","
    void Check();                                        // does nothing

    OrderedMap<int, std::vector<Ptr<ChallengeData>>> checkDic;
    OrderedMap<int, int> challengeStateDic; // by challenge
};
