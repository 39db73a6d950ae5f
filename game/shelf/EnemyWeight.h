// A simple way to step towards or away from an enemy's cell. The computer player doesn't use it: it weighs cells.
#pragma once
#include "game/Common.h"

struct EnemyWeight {
    // Returns the cell `minX` columns nearer to the target, or farther from it. If `minX` and `maxX` are 0, returns the
    // cell in the same column that is one row away from the target's row.
    Vector2 NextIndex(Vector2 current) const;

    Vector2 targerIndex;
    int minX = 0, maxX = 0;
    bool isNear = false;
    float yWeight = 0; // for scripts
};
