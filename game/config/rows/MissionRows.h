// Chapters, their missions, and the board of each wave.
#pragma once
#include "game/config/BaseData.h"

namespace Tolvan::W5::Common {
enum class ChapterType : int;
}

struct ChapterData : Row<DataEnum::Chapter> {
    int describeId2 = 0; // the introduction
    int sorting = 0;
    // A ChapterType: Normal is the story, Others can't be fought again, FriendChallenge is open to everybody, and in
    // FriendChallenge2 and Exam one meets other players' teams.
    int chapterType = 0;
    bool Is(Tolvan::W5::Common::ChapterType kind) const { return chapterType == int(kind); }
    int grouping = 0, groupingName = 0;
    int restrictedType = 0;
    std::string unlockCondition;         // "1*level|2*hero*level|3*hero*stars", all must hold
    int precedentChapter = 0, front = 0; // a chapter and a mission that must be cleared
    int restrictedTime = 0;
    std::string includeMisson;
    std::string chapterReward; // three boxes: "medals*item box|..."
    std::string openDate, openHours;
    int countdown = 0;
    std::string weaponIcon, bust;
    int team = 0; // the saved team that fights here
    std::string versionOpen;
};

struct MissionData : Row<DataEnum::Mission> {
    enum Settlement { Story, Side, Exam, Exploration, Support, Duel }; // the first two belong to the campaign

    int battlefieldTIM = 0;
    int chapter = 0, lastCombat = 0; // where it belongs, and the mission before it
    std::string unlockCondition;     // "1*level|2*hero*level|3*hero*stars", all must hold
    int monsterLevel = 0;
    std::string attributes; // "0" shows none
    std::string tollgateId; // one per wave
    int consume = 0;        // energy
    std::string itemPackageId, sweepItemPackageId, captainPackageId;
    int userExp = 0, heroExp = 0, weaponExp = 0, gold = 0;
    std::string partPreview, preview; // items that may drop
    int weaponShow = 0;
    std::string first;
    std::string challengeIds; // its medals
    int whetherItRaids = 0, eventPoint = 0;
    float chaos = 0; // 1.5: an intrusion may come between the waves 1 and 2
    std::string subtitleId;
    std::string backGround, weatherId; // the map, and effects over it
    int allowTeam = 0;
    int openDialogId = 0;
    std::string openShow;
    int endDialogId = 0;
    std::string endshow;
    int settlementType = 0;                    // a Settlement: how its battle ends for the player
    int search = 0;                            // not 0: isn't named as the place to find an item
    std::string playerAttrPro, monsterAttrPro; // factors: health, attack, defence, magic defence, shield
    std::string SkillRandId, ShowAvatar;
    int sdkEventId = 0; // reported when it is first cleared
};

// One wave on the board of 8 by 4 cells. Units are "actor*x*y".
struct TollgateData : Row<DataEnum::Tollgate> {
    int terrianType = 0;        // 1 with a warning, 2 an intrusion
    std::string playerPosition; // four cells: "x*y"
    std::string friendlyPosition, neutralPosition;
    std::string sceneMonitor;
    std::string monsterPosition;
    std::string terrianIDs;  // 32 terrains, row by row
    std::string terrianProp; // "prop*half-round*x*y"
    std::string randProp;
    std::string victoryCondition, fail; // 1 all dead, "3|actor*actor" these dead, "4|5" so many dead
    int round = 0, roundResults = 0;    // the last round, and whether the player wins when it ends
    std::string sceneSkilleff;
    int backgroundMusic = 0;
    std::string itemPackageId, bossBurstPointPicture, bossIds;
};

struct TerrainData : Row<DataEnum::Terrain> {
    int parent = 0, terrainAI = 0;
    std::string skillEff;
    int stay = 0, isStop = 0, shoot = 0; // 1: only fliers can stand here; a walk ends here; it stops shots
    int trigger = 0;                     // 0 acts on the unit that stands here, 1 while there is none, 2 always
    int change = 0;                      // 0: stays as it is
    int loginEffId = 0, terrainEffId = 0;
    std::string artEffect;
};

struct PropData : Row<DataEnum::Prop> {
    int triggerCamp = 0;              // 0: the same for every side
    int friendlyParty = 0, enemy = 0; // colours of its line: 1 green, 2 red, 3 yellow
    int parent = 0;
    int liveRound = 0;
    int actionType = 0; // 0: set off by the unit that stands on it
    std::string skilleff;
    int refreshMax = 0, actionEffId = 0, isStop = 0;
    int effId = 0, comeEffId = 0; // its model, and how it appears
};

// What earns a medal.
struct ChallengeData : Row<DataEnum::Challenge> {
    int display = 0;
    std::string condition; // as the type asks
};

// Advice after a lost battle.
struct DefeattipsData : Row<DataEnum::Defeattips> {
    int priority = 0;
    int level = 0; // for players below it; 0 is for all
};

struct RandomnumData : Row<DataEnum::Randomnum> {
    float randomNum = 0;
};

struct ResultData : Row<DataEnum::Result> {
    int stage = 0, sign = 0;
    float result = 0;
    std::string endTime;
};
