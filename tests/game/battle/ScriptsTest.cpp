// Scripts read a battle while it runs. Its objects hold plain pointers to each other, so with the sanitizer this also
// finds dangling ones.
#include "tests/game/battle/Battles.h"
#include "tests/game/facade/ScriptReach.h"

#include "engine/script/Interpreter.h"

using ScriptedBattle = Battles;

TEST_F(ScriptedBattle, EverythingCanBeReadInEveryTurn) {
    ScriptReach scripts;
    LayWaves({Wave({{Ink, 7, 0}, {Moss, 7, 3}}), Wave({{Candle, 6, 1}})});
    BeginByHand();
    for (int turn = 0; turn < 12 && !skirmish.SoFar().ended; ++turn) {
        scripts.Look();
        EXPECT_NE(scripts.Find(Unit(1).modelName), "");
        PlayTurnByComputer();
    }
    scripts.Look();
}

TEST_F(ScriptedBattle, TheCellsInReachMayChangeWhileTheyAreWalked) {
    engine::Interpreter scripts;
    scripts.Run("replace('RoleNews.IsHaveEffect', function(original, self)"
                "    self.RoundMoveRange = self.RoundMoveRange"
                "    return original() "
                "end)",
                "fix");
    LayWaves({Wave({{Ink, 7, 0}, {Moss, 7, 3}})});
    BeginByHand();
    PlayTurnByComputer();
    EXPECT_FALSE(Unit(1).RoundMoveRange.empty());
}
