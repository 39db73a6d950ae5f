// A simple way to step towards or away from an enemy's cell. The computer player itself weighs cells.
#pragma once
#include "game/Common.h"

struct EnemyWeight {
    // With a reach, `minX` columns nearer or farther; without one, the row beside the target's on this cell's side.
    Vector2 NextIndex(Vector2 current) const;

    Vector2 targerIndex;
    int minX = 0, maxX = 0;
    bool isNear = false;
    float yWeight = 0; // for scripts
};
