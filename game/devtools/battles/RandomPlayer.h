// Plays a side without a thought: any unit makes any move, turn or cast that the rules allow. Now and then it gives up.
// It has its own dice, so it never shifts the battle's.
#pragma once
#include "engine/base/Random.h"
#include "game/Common.h"

class RoleNews;

class RandomPlayer : public engine::Object {
public:
    explicit RandomPlayer(uint64_t seed) : dice_(seed) {}
    Routine PlayTurn(int side); // and ends it
    bool gaveUp = false;

private:
    bool OneIn(int times) { return dice_.Int(0, times) == 0; }
    void Move(RoleNews& unit);
    void Cast(RoleNews& unit);

    engine::Random dice_;
};
