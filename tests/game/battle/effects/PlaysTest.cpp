// The course of a play: a show's events, two passes, and rows that are broken.
#include "engine/object/Time.h"
#include "game/battle/director/BattleStatistics.h"
#include "game/battle/effects/SkillTexts.h"
#include "game/battle/hud/BattleHitNum.h"
#include "game/framework/utils/TemplatePools.h"
#include "tests/game/battle/effects/EffectBattle.h"

using Plays = EffectBattle;

TEST_F(Plays, EventsAreSortedMarkedAndGivenAnEnd) {
    auto& unit = Put(Mine, {1, 0});
    unit.AniDurationSave("long", 1.01f);
    const std::pair<const char*, const char*> cases[] = {
        // frame:kind, then first hit, last hit, last action
        {R"("eventGroup": "15*2|10*1*0.5|5*1*0.5")", "5:1< 10:1> 15:2! 15:0 "},
        {R"("eventGroup": "10*1*0.5|10*0|10*2*7", "sound": "40*9*86001001")", "10:1<> 10:2! 10:0 40:9 "},
        {R"("eventGroup": "5*2", "effEventGroup": "9*4*33000001", "fireAni": "long")", "5:2>! 9:4 31:0 "},
        {R"("totalFrame": 9)", "0:0 "},
    };
    for (auto [show, expected] : cases) {
        auto& effect = Make(Effect(With("skillShowId", Row(DataEnum::Skillshow, show))), &unit);
        effect.Reset();
        std::string events;
        for (auto& e : effect.eventList)
            events += Format("{0}:{1}{2}{3}{4} ", e.Frame, e.eventType, e.Type1Start ? "<" : "", e.Type1End ? ">" : "",
                             e.ExecuteFinal ? "!" : "");
        EXPECT_EQ(events, expected) << show;
    }
    for (const char* text : {"5*9", "5*2|", "x*2", "5*1*much", "5"})
        EXPECT_ANY_THROW(Extension::ToSkillShowEvents(7, text)) << text;
    EXPECT_TRUE(Complains("Error: SkillshowData 7 ToSkillShowEvents"));
}

TEST_F(Plays, NothingHappensAfterTheEndButTheShowsLengthIsWaitedFor) {
    auto &unit = Put(Mine, {1, 0}), &target = Put(Theirs, {2, 0});
    const int show = Row(DataEnum::Skillshow, R"("eventGroup": "3*1*0.25|6*0|20*1*0.75", "totalFrame": 60)");
    const double start = engine::Time::Now();
    Play(&unit, {Damage(100, With("skillShowId", show))});
    EXPECT_NEAR(engine::Time::Now() - start, 2, 0.2);
    EXPECT_EQ(target.Hp(), 975);
}

TEST_F(Plays, ASecondPassStrikesBehindAndCountsAsTheSameUse) {
    auto &unit = Put(Mine, {3, 0}), &ahead = Put(Theirs, {4, 0}), &behind = Put(Theirs, {2, 0});
    const int both = Damage(100, R"("backRange": "-1*0", "effTime": 1)");
    const int skill = Skill(2, {both, Damage(10)});
    Cast(unit, skill);
    EXPECT_EQ(std::pair(ahead.Hp(), behind.Hp()), std::pair(890, 900));
    EXPECT_EQ(Tol::inst().m_battleStatistics->m_skillEffTriggerCount[both], 1);
    EXPECT_FALSE(unit.currentToRight());
    Cast(unit, skill);
    EXPECT_EQ(std::pair(ahead.Hp(), behind.Hp()), std::pair(890, 890));
}

TEST_F(Plays, WhoDiesWithTwoPassesLeavesAfterTheSecond) {
    const int burst = Damage(100, R"("trigger": 8, "backRange": "-1*0")");
    auto& bomb = Put(Theirs, {3, 0}, With("skillId2", Id(Skill(1, {burst}))));
    auto &ahead = Put(Mine, {2, 0}), &behind = Put(Mine, {4, 0});
    ahead.UseSkillAndPlayAni(Skill(2, {Damage(1000)}));
    ASSERT_TRUE(skirmish.Until([&] { return behind.Hp() == 900; }));
    EXPECT_EQ(Cell(3, 0).m_roleNews, &bomb);
    ASSERT_TRUE(skirmish.UntilTurn());
    EXPECT_FALSE(Cell(3, 0).m_roleNews);
    EXPECT_EQ(std::pair(ahead.Hp(), Director().m_deading), std::pair(900, 1));
}

TEST_F(Plays, FurtherEffectsFollowTheTargetsOfTheFirst) {
    auto &unit = Put(Mine, {1, 0}), &target = Put(Theirs, {2, 0});
    const int push = Effect(R"("type": 1016, "parameterB": "3")");
    Cast(unit, Skill(2, {push, Damage(100), Damage(10, R"("target": "2|0|0", )" + With("skilleffPre", Id(push)))}));
    EXPECT_EQ(std::pair(target.m_place.x, target.Hp()), std::pair(5.0f, 990));
}

TEST_F(Plays, ABrokenRowCostsItsEffectAndIsNamed) {
    auto &unit = Put(Mine, {1, 0}), &target = Put(Theirs, {2, 0});
    const int badShow = Show("1*1");
    const int badAttack = Row(DataEnum::Skillattack, R"("type": 1005, "parameterK": "1|many")");
    const std::vector broken{Damage(1, R"("target": "0|0")"),
                             Damage(1, R"("frontRange": "1*0|2")"),
                             Damage(1, R"("hpPer": "0*1")"),
                             Damage(1, R"("skillShowId": 0)"),
                             Damage(1, With("skillShowId", badShow)),
                             Effect(With("parameterA", Id(badAttack))),
                             Effect(R"("type": 4005, "parameterA": "1")"),
                             39999999};
    auto effects = broken;
    effects.push_back(Damage(100));
    Play(&unit, effects);
    EXPECT_EQ(target.Hp(), 900);
    for (int id : broken) EXPECT_TRUE(Complains(Id(id))) << id;
    EXPECT_TRUE(Complains(Id(badShow)));
}

// A damage number ends by itself after some seconds, and by the next blow it may belong to another unit.
TEST_F(Plays, ALateBlowHasANumberOfItsOwn) {
    auto &user = Put(Mine, {1, 0}), &target = Put(Theirs, {2, 0});
    int blows = 0, stale = 0;
    engine::hook::Replace("BattleHitNum::ShowHitNum", [&](auto& call) {
        const auto* number = call->args[0].template To<BattleHitNum*>();
        ++blows, stale += number->Owner().template Get<SG::PoolObject>()->isPooled;
        call->ownBody = true;
        return Value();
    });
    Play(&user, {Damage(100, With("skillShowId", Show("1*1*0.5|300*1*0.5|301*2")))});
    engine::hook::RestoreAll();
    EXPECT_EQ(std::tuple(blows, stale, target.Hp()), std::tuple(2, 0, 900));
}
