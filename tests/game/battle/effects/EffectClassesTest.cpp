// What each type of effect does at its special event, and the props that one of them leaves.
#include "game/battle/board/PropNews.h"
#include "game/battle/effects/TRIGGER.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/net/wire/BattleRecords.h"
#include "tests/game/battle/effects/EffectBattle.h"

struct EffectClasses : EffectBattle {
    static constexpr int Canal = 23000002, Puddle = 23000006;
    int OnCell(int type, const std::string& parameterA, const std::string& columns = R"("isTarget": 1)") {
        return Effect(With("type", type) + R"(, "targetType": "1|0|0", )" + With("parameterA", parameterA) + ", " +
                      columns);
    }
};

TEST_F(EffectClasses, PushesEndAtWhatIsInTheWayAndThatHurts) {
    const std::string collision =
        With("parameterA", Id(Row(DataEnum::Skillattack, R"("type": 1005, "parameterB": 50)")));
    Cell(4, 1).FirstTerrain(Canal);
    const struct {
        const char* what;
        int type, distance;
        Vector2 user, target;
        float userEnds, targetEnds;
        int hp;
    } cases[] = {
        {"a free way", 1016, 2, {1, 0}, {2, 0}, 1, 4, 1000}, {"the edge", 1016, 2, {5, 0}, {6, 0}, 5, 7, 950},
        {"the canal", 1016, 3, {1, 1}, {2, 1}, 1, 3, 950},   {"facing left", 1016, 1, {3, 0}, {2, 0}, 3, 1, 1000},
        {"pulled", 1016, -1, {1, 0}, {3, 0}, 1, 2, 1000},    {"against the user", 1016, -1, {1, 0}, {2, 0}, 1, 2, 950},
        {"an assault", 1018, 2, {1, 0}, {2, 0}, 3, 4, 1000}, {"a short one", 1018, 2, {1, 1}, {2, 1}, 2, 3, 950},
    };
    for (auto& c : cases) {
        auto &user = Put(Mine, c.user), &target = Put(Theirs, c.target);
        user.TurnAround(c.target.x > c.user.x);
        Play(&user, {Effect(With("type", c.type) + R"(, "frontRange": "1*0|2*0", )" + collision + ", " +
                            With("parameterB", Id(c.distance)))});
        EXPECT_EQ(std::tuple(user.m_place.x, target.m_place.x, target.Hp()), std::tuple(c.userEnds, c.targetEnds, c.hp))
            << c.what;
        EXPECT_EQ(Cell(c.targetEnds, c.target.y).m_roleNews, &target) << c.what;
        Remove(user);
        Remove(target);
    }
}

TEST_F(EffectClasses, UnitsJumpAreDraggedAndAreThrown) {
    auto &user = Put(Mine, {1, 0}), &target = Put(Theirs, {1, 2});
    Play(&user, {OnCell(1015, "0.1", R"("frontRange": "3*1")")});
    EXPECT_EQ(user.m_realPlace(), Vector2(4, 1));

    user.TurnAround(false);
    Play(&user, {Effect(R"("type": 4005, "frontRange": "3*1", "parameterA": "1|0")")});
    EXPECT_EQ(target.m_realPlace(), Vector2(3, 1));
    Play(&user, {Effect(R"("type": 4005, "parameterA": "0|0")")});
    EXPECT_EQ(target.m_realPlace(), Vector2(3, 1));

    const int toss = Effect(R"("type": 4010)");
    Give(target, Buff(9));
    Play(&user, {toss});
    EXPECT_EQ(target.m_realPlace(), Vector2(3, 1));
    target.RemoveEffect(EFFECT::DIGNITY);
    Play(&user, {toss});
    EXPECT_NE(target.m_realPlace(), Vector2(3, 1));
    EXPECT_FALSE(Cell(3, 1).m_roleNews);
}

TEST_F(EffectClasses, ALargerBodyLooksForRoomAndEndsInTime) {
    const int large = BareActor(R"("Isplug": 2, "plug": "16000001|16000002", "actorShowId": 13190001)");
    auto& unit = Put(Mine, {7, 0});
    unit.HPChange(700, false);
    const int change = OnSelf(R"("type": 4000, )" + With("parameterA", Id(large) + "|1"));
    Play(&unit, {change});
    EXPECT_EQ(std::tuple(unit.actor->id, unit.m_place, unit.Hp()), std::tuple(large, Vector2(6, 0), 700));
    EXPECT_EQ(Cell(7, 1).m_roleNews, &unit);
    EndTurns(2);
    EXPECT_EQ(unit.actor->id, unit.FirstActorID());
    EXPECT_FALSE(Cell(7, 1).m_roleNews);

    for (float x = 0; x < 8; ++x)
        for (float y : {1, 2}) Cell(x, y).FirstTerrain(Canal);
    Play(&unit, {change});
    EXPECT_TRUE(Complains(Id(change) + " >>>> zhao bu dao he shi de wei zhi"));
    EXPECT_EQ(unit.actor->id, unit.FirstActorID());
    EXPECT_EQ(Cell(6, 0).m_roleNews, &unit);
}

TEST_F(EffectClasses, ALargeBodyIsCalledWhereItFits) {
    const int large = BareActor(R"("Isplug": 2, "plug": "16000001|16000002", "actorShowId": 13190001)");
    auto& user = Put(Mine, {1, 0});
    const int call = OnCell(9000, Id(large) + "|0", R"("parameterB": "0|0|0|0|0", "frontRange": "6*0")");
    Play(&user, {call});
    RoleNews* called = Cell(6, 0).m_roleNews;
    ASSERT_TRUE(called);
    EXPECT_EQ(std::pair(called->actor->id, called->m_place), std::pair(large, Vector2(6, 0)));

    Remove(*called);
    auto& inTheWay = Put(Theirs, {6, 1}); // is knocked away, as there is ground for the body
    Play(&user, {OnCell(9000, Id(large) + "|0", R"("parameterB": "0|0|0|0|0", "frontRange": "5*0")")});
    called = Cell(6, 1).m_roleNews;
    EXPECT_EQ(std::pair(called->actor->id, called->m_place), std::pair(large, Vector2(6, 0)));
    EXPECT_EQ(Cell(inTheWay.m_place.x, inTheWay.m_place.y).m_roleNews, &inTheWay);

    Remove(*called);
    Cell(6, 0).FirstTerrain(Canal); // below its anchor
    Play(&user, {OnCell(9000, Id(large) + "|0", R"("parameterB": "0|0|0|0|0", "frontRange": "5*0")")});
    EXPECT_FALSE(Cell(6, 0).m_roleNews);
    called = Director().AllRoles().back();
    EXPECT_EQ(called->actor->id, large);

    Remove(*called);
    for (float x = 0; x < 8; ++x)
        for (float y : {1, 2}) Cell(x, y).FirstTerrain(Canal);
    const size_t units = Director().AllRoles().size(), records = Director().m_protoCampaign().FightUnitList.size();
    Play(&user, {call});
    EXPECT_TRUE(Complains(Id(call) + ": there is no room"));
    EXPECT_EQ(Director().AllRoles().size(), units);
    EXPECT_EQ(Director().m_protoCampaign().FightUnitList.size(), records);
}

TEST_F(EffectClasses, SkillsAndChargeOfTheTargetChange) {
    const int first = Skill(0, {Damage(1)}), second = Skill(0, {Damage(2)});
    auto &user = Put(Mine, {1, 0}),
         &target = Put(Theirs, {2, 0}, R"("initialPower": 1, )" + With("skillId1", Id(first)));
    Play(&user,
         {Effect(R"("type": 4008, "parameterA": "-2")"), Effect(R"("type": 4003, )" + With("parameterA", Id(second))),
          Effect(R"("type": 4002, )" + With("parameterA", Id(Damage(5, R"("trigger": 7)")) + "|"))});
    EXPECT_EQ(std::pair(target.cdTime(), target.uniqueSkill->id), std::pair(-1, second));
    EndTurns(1);
    EXPECT_EQ(user.Hp(), 995);
    Play(&user, {Effect(R"("type": 4003, "parameterA": "none")")});
    EXPECT_FALSE(target.uniqueSkill);
}

TEST_F(EffectClasses, AFinishingBlowSparesTheInvulnerableAndThoseWhoResist) {
    auto& user = Put(Mine, {1, 1});
    auto &plain = Put(Theirs, {2, 0}), &god = Put(Theirs, {2, 1}), &boss = Put(Theirs, {2, 2}, R"("effectLevel": 2)");
    plain.ShieldChange(500, 0);
    Give(god, Buff(2009));
    Play(&user, {Effect(R"("type": 4009, "frontRange": "1*-1|1*0|1*1")")});
    EXPECT_EQ(std::tuple(plain.Hp(), god.Hp(), boss.Hp()), std::tuple(0, 1000, 1000));
    EXPECT_EQ(plain.killerNewsId(), user.newsID());
}

TEST_F(EffectClasses, ASummonedUnitTakesItsShareAndItsSideAndGoesInTime) {
    Director().m_playerAttrPro = {1.25f, 0, 1, 1, 1};
    auto& user = Put(Mine, {1, 0}, R"("hp": "1600")");
    const int actor = BareActor();
    Play(&user, {OnCell(9000, Id(actor) + "|1", R"("parameterB": "0|0.5|0.5|0|0")"),
                 OnCell(9000, Id(actor) + "|0", R"("parameterB": "1|0|0|0|0", "frontRange": "3*0")")});
    RoleNews *helper = Cell(2, 0).m_roleNews, *traitor = Cell(4, 0).m_roleNews;
    ASSERT_TRUE(helper && traitor);
    EXPECT_EQ(std::tuple(helper->group(), helper->lv(), helper->extraMaxHp(), helper->extraAtk(), helper->Hp()),
              std::tuple(Mine, 30, 800, 0, 2250));
    EXPECT_EQ(traitor->group(), Theirs);
    EXPECT_TRUE(helper->m_roleMono);
    EndTurns(2);
    EXPECT_TRUE(!helper->isLive() && traitor->isLive());
}

TEST_F(EffectClasses, TerrainAndWeatherChangeForAWhile) {
    auto &user = Put(Mine, {1, 0}), &wader = Put(Theirs, {2, 0}, R"("def": "100")");
    Cell(2, 1).FirstTerrain(Canal);
    Play(&user, {OnCell(9001, Id(Puddle) + "|1", R"("frontRange": "1*0|1*1")"), OnCell(9004, "33000011*33000220|1")});
    EXPECT_EQ(std::pair(Cell(2, 0).CurrentID(), Cell(2, 1).CurrentID()), std::pair(Puddle, Canal));
    EXPECT_LT(wader.Property(PROPERTY::DEFSHOW), 100);
    EndTurns(1);
    EXPECT_EQ(Director().weatherEffes.size(), 2u);
    EndTurns(2);
    EXPECT_NE(Cell(2, 0).CurrentID(), Puddle);
    EXPECT_EQ(wader.Property(PROPERTY::DEFSHOW), 100);
    EXPECT_TRUE(Director().weatherEffes.empty());
}

TEST_F(EffectClasses, PropsGoOffByStandingOrByTimeAndOnlyOnce) {
    const auto prop = [&](int actionType, const std::string& effects) {
        return Row(DataEnum::Prop, R"("effId": 33000009, "refreshMax": 5, "liveRound": 1, )" +
                                       With("actionType", actionType) + ", " + With("skilleff", effects));
    };
    const std::string bang = Id(Damage(100, R"("targetType": "0|0|0", "frontRange": "0*0", "backRange": "0*1")"));
    const int trap = prop(0, bang), clock = prop(1, bang), dud = prop(1, "");
    auto &stander = Put(Mine, {1, 0}), &neighbour = Put(Theirs, {1, 1}), &late = Put(Theirs, {3, 0});
    Play(&stander, {OnCell(9002, Id(trap) + "|0", R"("frontRange": "0*0|4*0", "speciality1": 2)"),
                    OnCell(9002, Id(clock) + "|1.5", R"("frontRange": "2*0")"),
                    OnCell(9002, Id(dud) + "|0", R"("frontRange": "1*0")")});
    PropNews* sprung = Cell(1, 0).m_propNews;
    EXPECT_EQ(Cell(3, 0).m_propNews->RemainingTime(), 2);
    EndTurns(1);
    EXPECT_EQ(std::tuple(stander.Hp(), neighbour.Hp(), Director().propNumDic[trap]), std::tuple(900, 900, 1));

    Director().CreatProp(trap, {1, 0}, 0);
    sprung->DestroyProp();
    EXPECT_TRUE(Cell(1, 0).m_propNews);
    EXPECT_EQ(Director().propNumDic[trap], 2);
    stander.PlaceTo({0, 0});
    EndTurns(1);
    EXPECT_TRUE(!Cell(5, 0).m_propNews && !Cell(2, 0).m_propNews);
    EXPECT_EQ(late.Hp(), 1000);
    EndTurns(1);
    EXPECT_EQ(late.Hp(), 900);
    EXPECT_TRUE(Director().GetAllPropNews().empty());
}
