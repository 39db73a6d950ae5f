#include "game/shelf/BattleCheck.h"
#include "game/shelf/EnemyWeight.h"
#include "tests/game/battle/Battles.h"

TEST(EnemyWeights, StepsTowardsAwayOrBesideTheTarget) {
    const struct {
        Vector2 from;
        int reach;
        bool isNear;
        Vector2 to;
    } cases[] = {{{1, 0}, 2, true, {3, 0}}, {{7, 0}, 2, true, {5, 0}}, {{5, 0}, 1, false, {6, 0}},
                 {{4, 3}, 2, true, {4, 3}}, {{1, 3}, 0, true, {1, 2}}, {{1, 0}, 0, false, {1, 0}}};
    for (auto& one : cases) {
        const EnemyWeight weight{.targerIndex = {4, 1}, .minX = one.reach, .isNear = one.isNear};
        EXPECT_EQ(weight.NextIndex(one.from), one.to) << one.from.x << "," << one.from.y;
    }
}

TEST_F(Battles, ChallengesAreFiledByTheirType) {
    for (auto [id, type] : {std::pair(17999001, 3), {17999002, 22}, {17999003, 3}}) {
        ChallengeData row = RowOf<ChallengeData>(17000004);
        row.id = id, row.type = type;
        Add(row);
    }
    BattleCheck check;
    check.InitChallenge("17999003,17999002,17999001");
    ASSERT_EQ(check.checkDic.size(), 2u);
    ASSERT_EQ(check.checkDic.at(3).size(), 2u);
    EXPECT_EQ(check.checkDic.at(3)[0]->id, 17999003);
}
