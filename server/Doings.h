// What goes with every request, whichever operation answers it. Before it, the player is brought up to today: new
// quests, activities and mail. After it, what they have done counts towards quests and activities. So an operation
// needs to know of neither.
#pragma once
#include "server/Operation.h"

namespace server {

// What a quest's `taskType`, or the first field of an activity's `condition1`, asks for.
enum class Deed {
    // Things that are done, and counted from when the quest begins. Once all heroes are at the highest level, or nobody
    // is left to make friends with, a victory counts as that.
    WinBattle = 1, // with a target "mission*count", only there
    RaiseHero = 2, // by one level
    EatForEnergy = 3,
    Strengthen = 4, // a weapon or a piece of equipment: weapons alone have too few steps for a quest of every week
    MakeMark = 5,
    MakeFriend = 6,
    // Things that are so, since whenever.
    LineUp = 7, // heroes in the fullest team
    MissionCleared = 20,
    HeroLevel = 21, // the highest
    PiecesWorn = 22,
    PlayerLevel = 23,
    CampTasks = 24 // finished ones of the stage that this quest crowns
};

struct QuestCalendar : Calendar {}; // of the player's own visits: quests, letters and sales go by it

struct Done {
    Deed deed;
    int times = 1;
    int mission = 0;
};

class Doings {
public:
    Doings(GameServer& server, Player& player, const OpInfo& request);
    void Count(OpInfo& answer); // once the operation has succeeded

private:
    std::vector<Done> Deeds(const OpInfo& answer) const;

    GameServer& server_;
    Player& player_;
    const OpInfo& request_;
    // As they stood before the operation.
    int mission_ = 0, heroLevels_ = 0;
    int level_ = 0, friends_ = 0;
};

// Counts what a player has done, and puts the records that it moves into the message.
void CountDeeds(World& world, Player& player, const std::vector<Done>& deeds, OpInfo& told);

} // namespace server
