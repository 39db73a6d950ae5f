// Plays the turn of one side: it starts the tree of each of its units, the oldest first and one after another, and then
// ends the turn as the player's button does. While it is off, it gets no notifications.
#pragma once
#include "game/framework/base/BaseMono.h"

class AIUnit;

class AICommander : public BaseMono {
public:
    static constexpr const char* logTag = "AI_Commander";

    bool AI_Enable() const;
    void SetAI_Enable(bool value); // switches the commander on or off
    bool isInAIBehavior() const;
    bool isReadyStart() const;
    bool isCanAIStart() const; // it is switched on, its side has the turn, and no unit acts
    void StartAI();            // does nothing unless isCanAIStart()
    void StopAI();             // without ending the turn

    // ---- one turn
    void RefreshGetALL_AIUnits();
    void ReadyALLUnits();
    void GetUnitsToStart();
    void AIStart();
    void NextAIGo();
    void OnUnitAIStart(AIUnit* unit);
    void OnUnitAIEnd(AIUnit* unit, bool isFinish);
    void AIEnd(bool isAIFinish);
    void AutoPathfinding();

    void OnEnable() override;
    void OnDisable() override;
    void OnBattle_Unit_Change(const Value::List& _param); // a unit that joins during the turn acts in it too
    void OnBattleEndNext(const Value::List& _param);

    int GroupID = 1;
    std::vector<Ref<AIUnit>> m_Units, m_UnitsToStart; // the last of m_UnitsToStart is next
    bool m_isInAIBehavior = false;
};
