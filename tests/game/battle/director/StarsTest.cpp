// What the stars of a mission ask for, and what the server is told about them.
#include "tests/game/battle/Battles.h"

#include "game/battle/Battle.h"
#include "game/battle/board/PropNews.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/director/BattleStatistics.h"
#include "game/battle/effects/BaseSkillEff.h"
#include "game/data/DataCenter.h"
#include "game/net/wire/BattleRecords.h"
#include "game/net/wire/CampaignRecords.h"

using namespace Tolvan::W5::Common;

struct Stars : Battles {
    enum { Oil = 24000001, Tea, Embers = 23000005, Burning = 32000001 };

    // Wren fells a blot and the barrel, oil a kettle, embers a lump; Odo falls; Pell dips to a quarter and recovers.
    void Fight() {
        auto wave = Wave({{Ink, 6, 0}, {Kettle, 6, 1}, {Moss, 6, 2}, {Candle, 6, 3}});
        wave.neutralPosition = Places({{Barrel, 4, 0}});
        LayWaves({wave}).challengeIds = "17000001|17000002|17000003";
        BeginByHand();
        BattleStatistics& facts = *Tol::inst().m_battleStatistics;
        facts.Kill(5, &Unit(1), 0);
        facts.Kill(9, &Unit(1), 0);
        facts.Kill(6, battle.New<PropNews>(Oil, Vector2{6, 1}, 0.0f), 0);
        facts.Kill(7, Director().GetTerrain({6, 2}), Embers);
        facts.Kill(2, &Unit(8), 0);
        const int dip = Unit(3).HpMax() - Unit(3).HpMax() / 4;
        Unit(3).HPChange(-dip, true);
        Unit(3).HPChange(dip, true);
        for (int unit : {1, 3, 8}) {
            facts.PropTrigger(unit, Tea);
            facts.TerrainTrigger(unit, Embers);
            Unit(unit).AcceptBuff(Burning, 1, BattleCache::Inst().NewBaseSkillEff(31001001, &Unit(1)));
        }
        facts.BossBreak(16000001);
        facts.SkillEffTrigger(31001001);
        facts.WaveEndRound(3);
        facts.WaveEndRound(6);
    }
};

TEST_F(Stars, EachTypeJudgesItsOwnFacts) {
    Fight();
    enum { NotYet, Met, Failed };
    const struct {
        int type;
        const char* condition;
        int result;
        float value;
    } cases[] = {
        {1, "0.2", Met, 0.25f},
        {1, "0.5", Failed, 0.25f},
        {2, "2", Met, 0},
        {3, "5", Failed, 6},
        {3, "6", Met, 0},
        {4, "3|2", Met, 3},
        {4, "4|2", Failed, 3},
        {6, "10000002", Met, 1},
        {6, "10000005", Failed, 0},
        {8, "10000002", Failed, 0},
        {8, "10000005", Met, 0},
        {9, "40000004", Met, 1},
        {9, "40000005", Failed, 0},
        {10, "24000001|1", Met, 1},
        {10, "24000002|0", NotYet, 0},
        {11, "24000002|1", Failed, 2},
        {11, "24000002|2", Met, 2},
        {12, "23000005|1", Failed, 2},
        {13, "23000005|2", Met, 2},
        {13, "23000005|3", NotYet, 2},
        {14, "32000001|1", Failed, 2},
        {14, "32000001|2", Met, 2},
        {17, "0|3", Met, 3},
        {17, "3|3", NotYet, 2},
        {18, "16000001", Met, 1},
        {18, "16000002", NotYet, 0},
        {22, "0", Failed, 1},
        {22, "1", Met, 1},
        {25, "24000002|3", NotYet, 2},
        {26, "10000001|2", Met, 2},
        {26, "10000003|1", NotYet, 0},
        {28, "31001001|1", Met, 1},
        {29, "31001001|0", Failed, 1},
        {30, "11000001*11000002*11000010|3", NotYet, 2},
        {5, "", NotYet, 0},
    };
    for (auto& one : cases) {
        ChallengeData challenge;
        challenge.type = one.type;
        challenge.condition = one.condition;
        float value = -1;
        EXPECT_EQ(Tol::inst().m_battleStatistics->GetChallengeDetail(challenge, value), one.result)
            << one.type << " " << one.condition;
        EXPECT_NEAR(value, one.value, 0.001) << one.type << " " << one.condition;
    }
}

TEST_F(Stars, TheResultNamesOnlyNewStarsAndWhatWasDestroyed) {
    Fight();
    DataCenter::Instance()->Sections[OwnMission] = engine::New<ProtoSection>({.StarStatus = StarState(0b010)});
    Director().BattleEnd(0);
    const auto result = skirmish.Finish().result;
    EXPECT_EQ(result->ChallengeIdList, std::vector{17000003}); // the first is missed, the second was earned before
    EXPECT_EQ(result->DestoryInfo, (OrderedMap<int, int>{{Ink, 1}, {Barrel, 1}, {Tea, 2}, {Embers, 1}}));
}

TEST_F(Stars, ALostBattleEarnsNothing) {
    Fight();
    Director().GiveUp();
    Director().GiveUp();
    const auto outcome = skirmish.Finish();
    EXPECT_EQ(outcome.resultsSent, 1);
    EXPECT_FALSE(outcome.result->State);
    EXPECT_TRUE(outcome.result->ChallengeIdList.empty() && outcome.result->DestoryInfo.empty());
}
