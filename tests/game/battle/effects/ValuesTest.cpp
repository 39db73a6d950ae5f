// Damage, healing and shields: their formulas, and what changes them on their way to a unit.
#include "game/battle/Battle.h"
#include "game/battle/effects/BaseAttack.h"
#include "tests/ManualScript.h"
#include "tests/game/battle/effects/EffectBattle.h"

#include "engine/script/Interpreter.h"

struct Values : EffectBattle {
    BaseAttack& Attack(const std::string& row, RoleNews* raider, RoleNews* target, int skillPlus = 1, int targets = 1,
                       int parts = 0) {
        return *battle.New<BaseAttack>(Row(DataEnum::Skillattack, row), target, raider, targets, nullptr, parts,
                                       skillPlus);
    }
    int Hit(const std::string& attack, const std::string& columns = R"("isTarget": 1)") {
        return Effect(With("parameterA", Id(Row(DataEnum::Skillattack, attack))) + ", " + columns);
    }
    static std::vector<int> Shares(BaseAttack& attack, float first, float second) {
        SkillShowEvent hits[3] = {{1, SkillShowEvent::Hit}, {2, SkillShowEvent::Hit}, {3, SkillShowEvent::Hit}};
        hits[0].Type1Start = hits[2].Type1End = true;
        hits[0].Param_float0 = first;
        hits[1].Param_float0 = second;
        return {attack.ResultValue(hits), attack.ResultValue(hits + 1), attack.ResultValue(hits + 2)};
    }
};

TEST_F(Values, EveryFactorOfAPhysicalBlowCountsToTheLastPoint) {
    EndTurns(2);
    SetDice(0.25f);
    auto& raider = Put(Mine, {1, 0}, R"("atk": "1000", "skillplus": "0.1", "normalskillplus": "0.2", "hurtplus": "0.2",
        "humanplus": "0.1", "phurtplus": "0.1", "critchance": "0.3", "critcoefficient": "0.5", "race": 2)");
    auto& target = Put(Theirs, {2, 0}, R"("def": "400", "normalskilldef": "0.05", "hurtdef": "0.05", "race": 1,
        "machinedef": "0.05", "critdef": "0.2", "hp": "5000")");
    raider.HPChange(500, false);
    target.HPChange(4000, false);
    auto& attack = Attack(R"("type": 1001, "parameterA": 1.2, "parameterB": 50, "parameterC": 0.1, "parameterD": 0.2,
        "parameterE": -0.1, "parameterF": 0.05, "parameterG": 0.1, "parameterH": 0.2)",
                          &raider, &target, 2, 3);

    EXPECT_EQ(attack.Computational_Int(), -3145);
    EXPECT_NEAR(attack.m_totalValue, -3145.11f, 0.01f);
    EXPECT_TRUE(attack.m_isCrit);
    EXPECT_EQ(Shares(attack, 0.25f, 0.25f), (std::vector{-786, -786, -1573}));
    EXPECT_EQ(Shares(attack, 0.3f, 0.3f), (std::vector{-943, -943, -1259}));

    SetDice(0.31f);
    EXPECT_EQ(attack.Computational_Int(), -1747);
    SetDice(0.25f);
    Give(target, Buff(3017, R"("parameterA": "0.5")"));
    EXPECT_EQ(attack.Computational_Int(), -2500);
}

TEST_F(Values, ScriptsReachTheBonusesByTheirProperties) {
    auto &raider = Put(Mine, {1, 0}, R"("skillplus": "0.5")"), &target = Put(Theirs, {2, 0});
    auto& attack = Attack(R"("type": 1001)", &raider, &target);
    Give(target, Buff(int(PROPERTY::ATK), R"("parameterA": "10", "parameterH": 5)"));
    engine::hook::Replace("BaseAttack::Property", [](auto&) { return Value(0.25f); });
    engine::hook::Replace("BaseBuff::m_overlying", [](auto&) { return Value(4); });
    const float bonus = attack.HurtSkill(), plus = target.dic_buffEffect.begin()->second->m_property();
    engine::hook::RestoreAll();
    EXPECT_EQ(std::pair(bonus, plus), std::pair(0.25f, 40.0f));
    EXPECT_EQ(attack.HurtSkill(), 0.5f);
}

TEST_F(Values, TheManualsScriptMakesOneHerosBlowsStronger) {
    auto& attack = Attack(R"("type": 1005, "parameterB": 100)", &Put(Mine, {1, 0}), &Put(Theirs, {2, 0}));
    const int plain = attack.Computational_Int();
    engine::Interpreter scripts;
    scripts.Run(ManualScript("-- Recipes"), "fix");
    EXPECT_EQ(attack.Computational_Int(), plain);
    engine::hook::Replace("RoleNews::FirstActorID", [](auto&) { return Value(int(Wren)); });
    EXPECT_EQ(attack.Computational_Int(), plain * 3 / 2);
    engine::hook::RestoreAll();
}

TEST_F(Values, TheManualsScriptMakesARuneReachFurther) {
    constexpr int WrensRune = 31001001;
    RoleNews& wren = Put(Mine, {1, 0});
    EXPECT_FALSE(Make(WrensRune, &wren).toRightRange.contains({5, 0}));
    engine::Interpreter scripts;
    scripts.Run(ManualScript("-- Recipes"), "fix");
    Tol::inst().ExcelDataInitComplete();
    EXPECT_TRUE(Make(WrensRune, &wren).toRightRange.contains({5, 0}));
}

TEST_F(Values, HealingAndShieldsComeOutToTheLastPoint) {
    auto& raider =
        Put(Mine, {1, 0}, R"("atk": "1000", "def": "300", "hp": "2000", "helpplus": "0.1", "skillplus": "0.1")");
    auto& target = Put(Mine, {2, 0}, R"("bearhelpplus": "0.05", "magicDef": "200")");
    EXPECT_EQ(Attack(R"("type": 1008, "parameterA": 0.5, "parameterB": 100)", &raider, &target).Computational_Int(),
              750);
    EXPECT_EQ(Attack(R"("type": 1011, "parameterF": 10, "parameterB": 100, "parameterE": 0.05, "parameterA": 0.2,
        "parameterD": 0.5)",
                     &raider, &target)
                  .Computational_Int(),
              880);
    EXPECT_EQ(Shares(Attack(R"("type": 1009, "parameterB": 7)", &raider, &target), 0.5f, 0.5f), (std::vector{3, 3, 1}));
}

TEST_F(Values, EachKindHasItsOwnFormulaAndLimits) {
    auto& raider = Put(Mine, {1, 0}, R"("atk": "1000", "skillplus": "0.5", "zxcplus1": "9", "critchance": "2")");
    auto& target = Put(Theirs, {2, 0}, R"("def": "2000", "magicDef": "600", "hp": "8000", "hurtmin": "0.125")");
    target.HPChange(4000, false);
    SetDice(0.82f); // however high the chance, it ends at 0.817 here
    const struct {
        const char* row;
        int value, skillPlus = 1, parts = 0;
    } cases[] = {
        {R"("type": 1001, "parameterA": 1)", -225},                      // 15% gets through any defence
        {R"("type": 1002, "parameterA": 1)", -600},                      //
        {R"("type": 1002, "parameterA": 2, "parameterN": 0.25)", -3000}, // the cap doesn't hold for shares of health
        {R"("type": 1005, "parameterA": 1)", -1500},
        {R"("type": 1005, "parameterA": 1)", -4000, 0}, // a skill's bonus ends at 3
        {R"("type": 1007, "parameterA": 2, "parameterO": 0.5, "parameterL": 0.5)", -4500},
        {R"("type": 1007, "parameterB": 100, "parameterC": 9)", -400},
        {R"("type": 1007, "parameterB": 100, "parameterC": -9)", -25},
        {R"("type": 1007, "parameterB": 0.4)", -1},
        {R"("type": 1007, "parameterB": 100, "parameterK": "1|0.5|0.25")", -50, 1, 2},
        {R"("type": 1007, "parameterB": 100, "parameterK": "2|0.5|0.25")", -100, 1, 4},
        {R"("type": 1009, "parameterB": -50)", 1},
        {R"("type": 1011, "parameterB": -50)", 0},
        {R"("type": 1003, "parameterB": 50)", 0},
    };
    for (auto& c : cases)
        EXPECT_EQ(Attack(c.row, &raider, &target, c.skillPlus, 1, c.parts).Computational_Int(), c.value) << c.row;
    EXPECT_EQ(Attack(R"("type": 1001, "parameterA": 3, "parameterB": 70)", nullptr, &target).Computational_Int(), -70);
}

TEST_F(Values, ShieldsAndStatesDecideWhatAHitDoes) {
    auto& raider = Put(Mine, {1, 0});
    const char *blow = R"("type": 1005, "parameterB": 100)", *healing = R"("type": 1009, "parameterB": 100)";
    const struct {
        const char *what, *attack;
        int state, shield, hpAfter, shieldAfter;
        const char* effect = R"("dodge": 1)";
    } cases[] = {
        {"a thin shield", blow, 0, 30, 430, 0},
        {"a thick one", blow, 0, 150, 500, 50},
        {"force passes it", R"("type": 1007, "parameterB": 100)", 0, 150, 400, 150},
        {"invulnerable", blow, 2009, 30, 500, 30},
        {"dodged", blow, 2005, 0, 500, 0},
        {"can't be dodged", blow, 2005, 0, 400, 0, R"("dodge": 0)"},
        {"resisted", blow, 0, 0, 500, 0, R"("effectLevel": -1)"},
        {"hidden", blow, 8, 0, 500, 0},
        {"found", blow, 8, 0, 400, 0, R"("didden": 1)"},
        {"above the ground", blow, 7, 0, 500, 0, R"("source": "7|1")"},
        {"not above props", blow, 7, 0, 400, 0, R"("source": "8|1")"},
        {"untouched by props", blow, 11, 0, 500, 0, R"("source": "8|1")"},
        {"healed", healing, 2009, 0, 600, 0},
        {"bleeding", healing, 2012, 0, 500, 0},
        {"a shield has its limit", R"("type": 1011, "parameterB": 400, "parameterH": 0.25)", 0, 30, 500, 250},
    };
    for (auto& c : cases) {
        auto& target = Put(Theirs, {2, 0});
        target.HPChange(500, false);
        target.ShieldChange(c.shield, 0);
        if (c.state) Give(target, Buff(c.state));
        Play(&raider, {Hit(c.attack, c.effect)});
        EXPECT_EQ(std::pair(target.Hp(), target.ShieldValue()), std::pair(c.hpAfter, c.shieldAfter)) << c.what;
        Remove(target);
    }
}

TEST_F(Values, TheUserGainsItsShareOfAllDamageBeforeShields) {
    auto& raider = Put(Mine, {1, 0});
    Put(Theirs, {2, 0}).ShieldChange(500, 0);
    Put(Theirs, {2, 1});
    const int drain =
        Hit(R"("type": 1005, "parameterB": 125, "parameterI": 0.2, "parameterJ": 0.5)", R"("frontRange": "1*0|1*1")");
    raider.HPChange(500, false);
    Play(&raider, {drain});
    EXPECT_EQ(std::pair(raider.Hp(), raider.ShieldValue()), std::pair(550, 125));
    Give(raider, Buff(2012));
    Play(&raider, {drain});
    EXPECT_EQ(std::pair(raider.Hp(), raider.ShieldValue()), std::pair(550, 250));
}

TEST_F(Values, TicksRoundDownInSinglePrecision) {
    auto& holder = Put(Theirs, {2, 0}, R"("hp": "9000")");
    const auto tick = [&](const char* giver, int type, const char* row, int stacks) {
        auto& from = Put(Mine, {1, 0}, giver);
        const int buff = Buff(type, row + std::string(R"(, "parameterH": 3)"));
        Give(holder, buff, stacks, &from);
        Remove(from);
        const int before = holder.Hp();
        holder.GetBaseBuff(buff)->Execute();
        return holder.Hp() - before;
    };
    EXPECT_EQ(tick(R"("atk": "1000", "hurtplus": "0.5")", 1006, R"("parameterA": "0.5")", 2), -1500);
    EXPECT_EQ(tick(R"("atk": "1000", "skillplus": "0.1", "hurtplus": "0.2")", 1006,
                   R"("parameterA": "0.1", "parameterB": 20)", 3),
              -469);
    EXPECT_EQ(tick("", 1010, R"("parameterB": 12.7, "stackedSystem": 1)", 3), 12);
    holder.ShieldChange(5, 0);
    EXPECT_EQ(tick("", 1006, R"("parameterB": 12.3)", 1), -8);
    EXPECT_EQ(holder.ShieldValue(), 0);
    Give(holder, Buff(2009));
    Give(holder, Buff(2012));
    EXPECT_EQ(tick("", 1006, R"("parameterB": 50)", 1), 0);
    EXPECT_EQ(tick("", 1010, R"("parameterB": 50)", 1), 0);
}
