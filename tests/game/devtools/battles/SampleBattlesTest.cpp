// A few of the battles that `./run battles` plays by the thousand, and what the missions promise.
#include "tests/game/battle/Battles.h"

#include "game/battle/director/WaveLayout.h"
#include "game/devtools/battles/SampleBattles.h"

struct Samples : Battles {};

struct EveryMission : Battles, testing::WithParamInterface<size_t> {
    static constexpr size_t Shares = 6;
};

TEST_P(EveryMission, EndsWithoutAFault) {
    const auto missions = SampleBattles::Missions();
    for (size_t i = GetParam(); i < missions.size(); i += Shares) {
        auto plan = SampleBattles::Plan(missions[i], i + 1);
        plan.frame = 1 / 15.0f;
        EXPECT_TRUE(skirmish.Play(plan).ended);
        EXPECT_EQ(Faults(), "") << "./run battles " << missions[i] << " " << i + 1;
    }
}
INSTANTIATE_TEST_SUITE_P(Samples, EveryMission, testing::Range<size_t>(0, EveryMission::Shares));

TEST_F(Samples, ASeedGivesTheSameBattleHoweverItIsWatched) {
    auto plan = SampleBattles::Plan(21000050, 1);
    plan.frame = 1 / 30.0f;
    const auto first = skirmish.Play(plan).log;
    auto other = plan;
    other.seed = 2;
    EXPECT_NE(skirmish.Play(other).log, first);
    plan.frame = 1 / 60.0f;
    plan.speedIndex = 2;
    plan.effectSeed = 5;
    EXPECT_EQ(skirmish.Play(plan).log, first);
}

TEST_F(Samples, BattlesLeaveNothingBehind) {
    auto leftAfter = [&](uint64_t seed) {
        skirmish.Play({.mission = 21000020, .team = Skirmish::FirstHeroes(9), .seed = seed, .frame = 1 / 15.0f});
        game.Run(5, 0.1f);
        return Skirmish::Leftovers();
    };
    const auto first = leftAfter(1);
    leftAfter(2);
    EXPECT_EQ(leftAfter(3), first);
}

TEST_F(Samples, ANewTeamWinsTheFirstMissionsOnAutoPlay) {
    for (int mission : {21000010, 21000020})
        EXPECT_TRUE(skirmish.Play({.mission = mission, .team = Skirmish::FirstHeroes(1), .frame = 1 / 15.0f}).won)
            << mission;
}

TEST_F(Samples, ATeamThatDoesNothingLosesAgainstTheLastBoss) {
    auto& last = RowOf<MissionData>(21000250);
    last.tollgateId = engine::Split(last.tollgateId, "|").back();
    const auto outcome = skirmish.Play({.mission = last.id,
                                        .team = Skirmish::FirstHeroes(last.monsterLevel),
                                        .players = {Skirmish::Hand, Skirmish::Computer},
                                        .frame = 1 / 15.0f});
    EXPECT_TRUE(outcome.ended && !outcome.won);
}

// Counts of kills must be met exactly, so a wave that could overshoot its count would go on for no reason that players
// can see.
TEST_F(Samples, NoWaveCanMissItsCountOfKills) {
    for (auto& [id, wave] : *Tol::inst().GetExcelDic<TollgateData>()) {
        const WaveLayout layout(*wave);
        auto units = layout.enemies;
        units.insert(units.end(), layout.neutrals.begin(), layout.neutrals.end());
        for (const WaveCondition& rule : {WaveCondition(wave->victoryCondition), WaveCondition(wave->fail)}) {
            for (auto& actor : rule.actors)
                EXPECT_EQ(std::ranges::count(units, engine::ToInt(actor), &WaveLayout::Unit::actorId), 1) << id;
            if (rule.type != WaveCondition::Kills) continue;
            EXPECT_EQ(rule.kills, int(layout.enemies.size()) - 1) << id;
            EXPECT_TRUE(layout.neutrals.empty() && wave->bossIds.empty()) << id; // only bosses call for help
        }
    }
}
