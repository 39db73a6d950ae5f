// What happens around every request, whichever operation handles it. Before it, the player is brought up to date: new
// quests, activities and mail. After it, what they have done counts towards quests and activities. So operations need
// to know about neither.
#pragma once
#include "server/Operation.h"

namespace server {

// What a quest's `taskType`, or the first field of an activity's `condition1`, asks for.
enum class Deed {
    // Things that are done, counted from the start of the quest. Once all heroes have the highest level, or nobody is
    // left to make friends with, a victory counts in place of that.
    WinBattle = 1, // with a target "mission*count", only in that mission
    RaiseHero = 2, // by one level
    EatForEnergy = 3,
    Strengthen = 4, // a weapon or a piece of equipment: weapons alone have too few steps for a weekly quest
    MakeMark = 5,
    MakeFriend = 6,
    // Things that have been reached, no matter when.
    LineUp = 7, // heroes in the fullest team
    MissionCleared = 20,
    HeroLevel = 21, // the highest
    PiecesWorn = 22,
    PlayerLevel = 23,
    CampTasks = 24 // finished tasks of the stage that this quest completes
};

struct QuestCalendar : Calendar {}; // the player's last visits, on which quests, letters and sales depend

struct Done {
    Deed deed;
    int times = 1;
    int mission = 0;
};

class Doings {
public:
    Doings(GameServer& server, Player& player, const OpInfo& request);
    void Count(OpInfo& answer); // called once the operation has succeeded

private:
    std::vector<Done> Deeds(const OpInfo& answer) const;

    GameServer& server_;
    Player& player_;
    const OpInfo& request_;
    // The values before the operation.
    int mission_ = 0, heroLevels_ = 0;
    int level_ = 0, friends_ = 0;
};

// Counts what a player has done, and puts the records that this changes into `told`.
void CountDeeds(World& world, Player& player, const std::vector<Done>& deeds, OpInfo& told);

} // namespace server
