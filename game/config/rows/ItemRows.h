// Items, and what things cost.
#pragma once
#include "game/config/BaseData.h"

// Everything that a player can own a number of, including currencies.
struct ItemData : Row<DataEnum::Item> {
    int seqencing = 0, tabs = 0;
    std::string isOpen; // "0|1": opens like a box
    int parameter = 0;  // experience or energy that one gives
    // Of currencies: 1 gold, 2 crystals, 3 energy, 4 honour, 5 contribution, 6 none, 7 stigmata points, 8 friendship.
    int location = 0;
    std::string itemPackageId;
    int max = 0;
    int jump = 0; // 1: tells where to find it
    std::string model;
};

struct ItemboxData : Row<DataEnum::Itembox> { // several items under one id
    std::string itemId;                       // "item*count|..."
};

struct ItempackageData : Row<DataEnum::Itempackage> {
    std::string itemWeight;
};

// What it costs to do something once more. Prices are "item*count"; an empty one means that there are no more chances.
struct CostData : Row<DataEnum::Cost> {
    int times = 0; // how often it has been done
    int stigmatacost = 0;
    std::string exchangeCost, honorCost, exploreCost;
    std::string rewardMail;
    int warehouseCeilinge = 0; // room for equipment at this step
    std::string warehouseCost;
};

// The experience that one level takes.
struct ExpData : Row<DataEnum::Exp> {
    int level = 0;
    int heroExp = 0, heroGeneralExp = 0; // for the next level, and all since the first
    int userExp = 0, userGeneralExp = 0;
    std::string weaponExp, weaponGeneralExp; // by quality, from 0
};

struct GlobalrewardData : Row<DataEnum::Globalreward> {
    std::string beginTime, endTime, accountStart, accountEnd;
    int mailTempId = 0;
    std::string reward, versionOpen;
};

struct DailyadditionData : Row<DataEnum::Dailyaddition> {
    int day = 0;
    std::string metaphysicsBonus, luckyBonus;
    int stigmataTimes = 0, stigmataTimesLimit = 0;
    std::string stigmataBonus, stigmataReduce, stigmataCostIncrease, stigmataCostReduce;
};
