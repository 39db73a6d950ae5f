// Settings that outlive a battle: its speeds, auto play, the slow motion, and how the computer weighs places on the
// board. The speed is the game's time scale. Speed and auto play are kept on the device for each player.
#pragma once
#include "game/Common.h"

class RoleNews;

class BattleConfigExtra {
public:
    void Init(); // reads the table of system settings

    int m_speedIndex() const;
    void Setm_speedIndex(int index);
    void ResetSpeedIndex();
    float GetCurrentSpeed() const;
    bool ChangeSpeed();      // goes on to the next speed; false if that is the first one again
    void Active();           // time runs at the chosen speed
    void Stop();             // time runs at normal speed again
    bool speedIsOpen = true; // false if the player can't change the speed: then it is normal, and their choice is kept

    bool m_auto() const;
    void Setm_auto(bool on);

    void SlowPlay();
    void StopSlowPlay(); // does nothing until it has lasted long enough
    void ResetReadySlow();
    double m_slowPlayStartTime = 0; // 0 while no slow motion plays
    bool readySlow = true;          // this wave has had no slow motion yet

    // The factors for the unit's plans; 1 for a plan without an entry.
    float GetInitiativeFactor(RoleNews* unit) const;
    float GetSafeFactor(RoleNews* unit) const;
    float EnemyOutRangeFactor() const;

    std::vector<float> p_speeds;                            // the speeds that ChangeSpeed goes through
    OrderedMap<int, float> Initiative_config, Safe_configs; // by the plan's number - 1
    float m_EnemyOutRangeFactor = 0.5f;
};
