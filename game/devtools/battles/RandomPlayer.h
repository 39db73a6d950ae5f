// Plays a side at random: any unit makes any move, turn or cast that the rules allow. Now and then it gives up. It has
// its own random numbers, so it never affects the battle's.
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
