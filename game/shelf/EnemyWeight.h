// A simple way to step towards or away from an enemy's cell. The computer player doesn't use it: it weighs cells.
#pragma once
#include "game/Common.h"

struct EnemyWeight {
    // With a reach, `minX` columns nearer or farther; without one, the row next to the target's, on this cell's side.
    Vector2 NextIndex(Vector2 current) const;

    Vector2 targerIndex;
    int minX = 0, maxX = 0;
    bool isNear = false;
    float yWeight = 0; // for scripts
};
