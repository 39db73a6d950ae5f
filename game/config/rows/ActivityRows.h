// Activities, quests and check-ins.
#pragma once
#include "game/config/BaseData.h"

struct ActivitymainData : Row<DataEnum::Activitymain> {
    enum Page { SignInPage = 1, ProgressPage = 2, WorldCupPage = 3, QuestPage = 10 };
    enum Type { HolidaySignIn = 4, ClaimedAtOnce = 6, Exploration = 9 };

    int showType = 0; // its page, or 0
    int isShowTime = 0;
    int bookmark = 0; // 1 or more: it has a tab
    int order = 0;
    int sysconfID = 0; // the switch that must be on
    int endType = 0;
    std::string endParameters, preOpenDate, preCloseDate, openDate, closeDate;
    std::string bannerJump, activityJump; // where a tap leads
    std::string activityicon;             // "picture|animation" of the banner at home
    std::string presentation, activityTaskWord, publicityIcon;
    int button1 = 0, function1 = 0; // a word, and what it does: 0 follows the jump, 1 signs in
    std::string Jump1;
    int button2 = 0, function2 = 0;
    std::string Jump2;
    int name2Id = 0;
    std::string tab, versionOpen;
};

struct ActivitydetailsData : Row<DataEnum::Activitydetails> {
    int parentId = 0;
    std::string activityData; // by the parent's type: 1 a chapter, 2 shops, 3 a forge entry; or a quest
    std::string condition1, condition2;
    std::string reward;
    std::string position; // "x|y"
    int display = 0, mainTemplateId = 0;
    std::string turnTo;
    int seqencing = 0;
};

// A quest.
struct TaskData : Row<DataEnum::Task> {
    enum Tab { NoTab = 0, StoryTab = 1, WeeklyTab = 2, DailyTab = 3, TonightTab = 7, Elsewhere = 10 };
    enum Type { OfferedWithMission = 1 };

    int seqencing = 0;
    int displayPanel = 0; // its tab
    std::string show;     // "1*level" up to that level, "2*quest" after that quest, "3*mission" after that mission
    std::string unlock, lockCondition;
    int weight = 0;
    std::string tollgateId; // one of these waves intrudes
    int loginDetection = 0, taskType = 0;
    std::string target; // "count" or "what*count"
    int totalProgress = 0;
    std::string reward;
    int retain = 0; // not 0: stays listed
    std::string turnTo;
    int automatic = 0, dialog1Id = 0, dialog2Id = 0;
    std::string versionOpen;
};

struct CheckinData : Row<DataEnum::Checkin> {
    int days = 0;
    std::string signedAwards, grandTotal; // "item*count" for this day, and for `days` check-ins in all
};

struct TrainingcampData : Row<DataEnum::Trainingcamp> {
    int stage = 0;
    std::string taskID1, correspondIcon;
    int taskID2 = 0; // the last quest
    std::string propaganda;
};
