#include "game/shelf/EnemyWeight.h"

Vector2 EnemyWeight::NextIndex(Vector2 current) const {
    HOOK_RETURN(this, current);
    auto sign = [](float value) { return float((value > 0) - (value < 0)); };
    if (minX == 0 && maxX == 0) return {current.x, targerIndex.y + sign(current.y - targerIndex.y)};
    return {current.x + sign(targerIndex.x - current.x) * float(isNear ? minX : -minX), current.y};
}
