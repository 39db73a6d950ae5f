// Settings that outlive a battle: its speeds, and how the computer weighs places on the board.
#pragma once
#include "game/Common.h"

class BattleConfigExtra {
public:
    void Init(); // from the system's settings
    void Stop(); // time runs at its usual speed again

    std::vector<float> p_speeds;                            // to choose from
    OrderedMap<int, float> Initiative_config, Safe_configs; // by place, from 0
    float m_EnemyOutRangeFactor = 0.5f;
};
