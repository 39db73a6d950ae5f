// The ranked exam, the exploration and the friends' challenge.
#pragma once
#include "game/config/BaseData.h"

struct ExaminationData : Row<DataEnum::Examination> {
    int group = 0, groupNum = 0; // the belt
    float promotionPro = 0, downgradePro = 0;
    std::string missonId; // one of these missions is played
};

struct ExaminationrewardData : Row<DataEnum::Examinationreward> {
    int group = 0;
    int rewardRange = 0; // from this rank on
    std::string reward;
};

struct ExplorefloorData : Row<DataEnum::Explorefloor> {
    int floor = 0, challenge = 0, power = 0, ActivityMainId = 0;
    std::string exploreRandomId1, exploreRandomId2, exploreRandomId3;
    std::string reward, rewardShow;
};

// An option on a floor.
struct ExplorerandomData : Row<DataEnum::Explorerandom> {
    enum Type { Recruit = 2, Weapon = 3, RuneSkill = 4, PassiveSkill = 5 };

    int group = 0, maxTime = 0, power = 0;
    std::string necessaryActor, actorID;
    int optionId = 0;
    std::string versionOpen;
};

struct FriendschallengeData : Row<DataEnum::Friendschallenge> {
    std::string range, position, missionId1, missionId2, missionId3, missionId4, missionId5;
};
