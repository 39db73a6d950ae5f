// The computer player of a battle. It has a commander for each side, which lets the side's units act one after another
// and then ends the turn. The enemy's is always on; the player's is auto play.
#pragma once
#include "game/framework/base/BaseMono.h"

class AICommander;

class AIManager : public BaseMono {
public:
    static constexpr const char* AI_GROUP_ENABLE = "AI_GROUP_ENABLE"; // a preference's key, followed by the side

    void Initialize(); // once, while the battle is set up
    void SetPVEAISetting();

    void SetAIEnable(int groupID, bool _Enable); // if the side has the turn and no unit acts, starts at once
    bool isEnable(int groupID) const;
    bool isReadyStart(int groupID) const; // its commander is on and not in the middle of a turn
    void ResumeAutoPlay();                // after a skill or a walk during which the player switched it on
    Ref<AICommander> GetAICommander(int groupID) const;
    Ref<AICommander> GetCurrentAICommander() const;
    void OnRoundStart(const Value::List& _param);

    static bool GetAISaved(int groupID);
    static void SetAISaved(int groupID, bool isEnable);
    static int GetPlayerGroup();
    static int GetEnemyGroup();
    static int GetNeutralGroup();
    static bool isPlayerGroup(int groupID);
    static bool isQuiting();

    // Returns a random entry. It takes one of the battle's own random numbers, even for a single entry, but none if the
    // list is empty.
    template <class T> static T GetBattleRandom(const std::vector<T>& list) {
        HOOK_RETURN(list);
        return list.empty() ? T{} : list[GetBattleRandomIndex(list.size())];
    }

    void OnCreate() override;
    void OnQuit() override;
    void OnDestroyBefore() override;

    OrderedMap<int, Ref<AICommander>> AICommanders;

private:
    static size_t GetBattleRandomIndex(size_t count);
};
