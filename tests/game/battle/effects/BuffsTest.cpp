// Buffs and passive effects in a running battle.
#include "game/battle/effects/TRIGGER.h"
#include "tests/game/battle/effects/EffectBattle.h"

struct Buffs : EffectBattle {
    static int Stacks(const RoleNews& unit, int buff) {
        return unit.GetBaseBuff(buff) ? unit.GetBaseBuff(buff)->m_overlying() : 0;
    }
};

TEST_F(Buffs, StacksHaveALimitAndEachGiftStartsTheTimeAnew) {
    auto& unit = Put(Mine, {1, 0});
    const int buff = Buff(3003, R"("parameterA": "10", "parameterH": 3, "parameterD": 1)");
    const int gift = OnSelf(With("parameterB", Id(buff) + "*2|0*5|7*x"));
    Play(&unit, {gift});
    EXPECT_EQ(unit.Atk(), 120);
    EndTurns(1);
    Play(&unit, {gift});
    EXPECT_EQ(unit.Atk(), 130);
    EndTurns(1);
    EXPECT_EQ(unit.GetBaseBuff(buff)->RemainingTime(), 1);
    EndTurns(1);
    EXPECT_EQ(unit.Atk(), 100);

    Play(&unit, {gift, OnSelf(With("parameterB", Id(buff) + "*-5"))});
    EXPECT_FALSE(unit.GetBaseBuff(buff));
    Give(unit, Buff(2007));
    Play(&unit, {gift});
    EXPECT_FALSE(unit.GetBaseBuff(buff));
}

TEST_F(Buffs, StacksWearOffOnceAnAttackHoweverManyHitsItHas) {
    auto &raider = Put(Mine, {1, 0}), &target = Put(Theirs, {2, 0});
    const int striking = Buff(3012, R"("parameterH": 5, "parameterE": -1)");
    const int struck = Buff(2009, R"("parameterH": 5, "parameterF": -1)");
    Give(raider, striking, 3);
    Give(target, struck, 2);
    const int flurry = Damage(90, With("skillShowId", Show("1*1*0.3|2*1*0.3|3*1*0.4|4*2")));
    Play(&raider, {flurry, Effect("")});
    EXPECT_EQ(std::pair(Stacks(raider, striking), Stacks(target, struck)), std::pair(2, 1));
    Play(&raider, {flurry});
    EXPECT_EQ(target.Hp(), 1000);
    Play(&raider, {flurry});
    EXPECT_EQ(target.Hp(), 910);
    EXPECT_TRUE(raider.m_effectList.empty());
}

TEST_F(Buffs, StatesTakeAwayWhatTheySay) {
    auto& target = Put(Theirs, {2, 1});
    const int normal = Damage(1, R"("source": "2|2", "frontRange": "1*1")");
    const int unique = Damage(10, R"("source": "0|0", "frontRange": "1*1")");
    const int passive = Damage(100, R"("frontRange": "1*1")");
    const struct {
        int state, dealt;
        bool steps, walks;
    } cases[] = {{2000, 111, false, false},
                 {2001, 110, true, true},
                 {2002, 101, true, true},
                 {2004, 0, false, false},
                 {2013, 111, true, false}};
    for (auto& c : cases) {
        auto& unit = Put(Mine, {1, 0});
        Give(unit, Buff(c.state, R"("parameterA": "1*0")"));
        target.HPChange(1000, false);
        Play(&unit, {normal, unique, passive});
        EXPECT_EQ(1000 - target.Hp(), c.dealt) << c.state;
        EXPECT_EQ(std::pair(unit.IsCanMoveTo({2, 0}), unit.IsCanMoveTo({3, 0})), std::pair(c.steps, c.walks))
            << c.state;
        Remove(unit);
    }
}

TEST_F(Buffs, ATickThatWearsItsHolderOutCountsForTheGiverAndIsTheLast) {
    auto &giver = Put(Mine, {1, 0}), &holder = Put(Theirs, {5, 0}, R"("weaponId": "40100001")");
    Give(holder, Buff(1010, R"("parameterB": 50, "priority": 2)"));
    Give(holder, Buff(1006, R"("parameterB": 600, "priority": 1)"), 1, &giver);
    EndTurns(1);
    EXPECT_EQ(holder.Hp(), 1000);
    EndTurns(1);
    EXPECT_EQ(holder.Hp(), 450);
    EndTurns(2);
    EXPECT_EQ(holder.Hp(), 0);
    EXPECT_EQ(holder.killerNewsId(), giver.newsID());
}

// Each passive adds a stack of its own buff to a witness, so the stacks count how often it has gone off.
TEST_F(Buffs, EachTriggerGoesOffAtItsMoment) {
    auto& witness = Put(Neutral, {4, 2});
    OrderedMap<TRIGGER, int> counters;
    std::vector<int> passives;
    for (int trigger = 1; trigger <= 10; ++trigger) {
        const int buff = counters[TRIGGER(trigger)] = Buff(3015, R"("parameterH": 9)");
        passives.push_back(Effect(R"("target": "0|1|0", "frontRange": "4*2", "speciality1": 2, )" +
                                  With("trigger", trigger) + ", " + With("parameterB", Id(buff) + "*1")));
    }
    const auto goneOff = [&] {
        std::string names;
        for (auto [trigger, buff] : counters) {
            for (int n = Stacks(witness, buff); n > 0; --n) names += std::string(engine::NameOfValue(trigger)) + " ";
            Give(witness, buff, -9);
        }
        return names;
    };
    auto& unit = Put(Mine, {1, 0}, With("skillId2", Id(Skill(1, passives))));
    EXPECT_EQ(goneOff(), "INIT ");
    Director().TriggerMoreRole(TRIGGER::LOADSHOW, {});
    Play(nullptr, {});
    EXPECT_EQ(goneOff(), "LOADSHOW ");
    EndTurns(1);
    EXPECT_EQ(goneOff(), "ROUNDSTART ALLNORMALBEFORE ROUNDEND ");

    auto& foe = Put(Theirs, {2, 0});
    const int blow = Skill(2, {Damage(600, With("skillShowId", Show("1*1*0.9|2*1*0.05|3*1*0.05")))});
    Cast(foe, blow);
    EXPECT_EQ(goneOff(), "HURTAFTER ");
    Cast(unit, blow);
    EXPECT_EQ(goneOff(), "ATKBEFORE ATKAFTER ");
    Cast(unit, blow);
    EXPECT_EQ(goneOff(), "ATKBEFORE ATKAFTER KILL ");
    Cast(Put(Theirs, {2, 0}), blow);
    EXPECT_EQ(goneOff(), "DEAD ");
    EXPECT_FALSE(Cell(1, 0).m_roleNews);
}

TEST_F(Buffs, PassivesAnswerTheAttackerAndTheKiller) {
    const int answer = Damage(10, R"("trigger": 6, "triggerSkillType": 2, "target": "1|0|0", "frontRange": "0")");
    const int revenge = Damage(100, R"("trigger": 8, "target": "3|0|0")");
    Put(Theirs, {2, 0}, With("skillId2", Id(Skill(1, {answer, revenge}))));
    auto &raider = Put(Mine, {1, 0}), &bystander = Put(Mine, {2, 1});
    Cast(raider, Skill(2, {Damage(400, R"("source": "2|2")")}));
    EXPECT_EQ(raider.Hp(), 990);
    const int unique = Skill(0, {Damage(400, R"("source": "0|0")")});
    Cast(raider, unique);
    EXPECT_EQ(raider.Hp(), 990);
    Cast(raider, unique);
    EXPECT_EQ(std::pair(raider.Hp(), bystander.Hp()), std::pair(890, 1000));
}

TEST_F(Buffs, RoundConditionsCountFromTheEffectsOwnStart) {
    EndTurns(2);
    auto& unit = Put(Mine, {1, 0});
    const std::pair<const char*, const char*> cases[] = {
        // from the half-round 2 on
        {"", "x.x.x.x."},      {"1|0|0", ".x.x.x.x"}, {"2|1|4", "....xxxx"}, {"2|2|2", "..xx...."},
        {"2|3|3", "xxxx...."}, {"0|4|2", "..x...x."}, {"2|4|0", "........"}};
    for (auto [condition, expected] : cases) {
        Director().Setm_halfRound(2);
        auto& effect = Make(Effect(With("triggerRound", condition)), &unit);
        std::string usable;
        for (float half = 2; half < 6; half += 0.5f) {
            Director().Setm_halfRound(half);
            usable += effect.RoundCompare() ? "x" : ".";
        }
        EXPECT_EQ(usable, expected) << condition;
    }
}

TEST_F(Buffs, PassivesAreTakenOffWhenTheirUsesOrRoundsAreOver) {
    const char* charging = R"("type": 4008, "trigger": 2, "triggerRound": "0|0|0", )";
    const int twice = OnSelf(charging + std::string(R"("parameterA": "1", "effTime": 2)"));
    const int early = OnSelf(charging + std::string(R"("parameterA": "10", "triggerRound": "0|3|2")"));
    auto& unit = Put(Mine, {1, 0}, With("skillId2", Id(Skill(1, {twice, early}))));
    EndTurns(6);
    EXPECT_EQ(unit.cdTime(), 12);
    EXPECT_FALSE(unit.IsHaveTrigger(TRIGGER::ROUNDSTART));
}
