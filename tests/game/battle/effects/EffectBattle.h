// A battle that waits in the player's first turn, for tests that put their own units on its bare board. One hero and
// one foe, who do nothing, keep it from ending.
#pragma once
#include "tests/game/battle/Battles.h"

struct EffectBattle : Battles {
    void SetUp() override {
        SetDice(0.5f);
        Lay({"H......a", "........", "........", "........"}, Skirmish::Hand);
    }
    static void SetDice(float value) { // what every draw of the table's numbers gives
        for (auto& [_, row] : *Tol::inst().GetExcelDic<RandomnumData>()) row->randomNum = value;
    }
};
