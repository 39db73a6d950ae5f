// The rules of units: their values, health, skills, buffs, parts and bodies.
#include "game/battle/director/BattleCache.h"
#include "game/battle/effects/BaseBuff.h"
#include "game/battle/effects/BaseSkillEff.h"
#include "game/battle/effects/EFFECT.h"
#include "game/battle/units/PartNews.h"
#include "game/facade/NotifyConst.h"
#include "game/net/wire/BattleRecords.h"
#include "tests/game/battle/Battles.h"

namespace {
using Cells = std::vector<Vector2>;

struct Units : Battles {
    void LayApart() { Lay({"........", ".H....a.", "........", "........"}, Skirmish::Hand); }
    std::shared_ptr<int> Count(const char* notification) {
        auto count = std::make_shared<int>();
        Tol::inst().AddNotifyListener(notification, [count](const Value::List&) { ++*count; });
        return count;
    }
};
} // namespace

TEST_F(Units, ValuesGrowWithTheLevelAndBuffsCountBeforePercentages) {
    Actor('a').atk = "100|10", Actor('a').atkPct = "0.5", Actor('a').shield = "200";
    const int plus = Buff(int(PROPERTY::ATK), R"("parameterA": "20", "parameterH": 2)");
    const int cap = Buff(int(PROPERTY::HURTMIN), R"("parameterA": "0.3")");
    LayApart();
    Director().m_monsterAttrPro = {1, 2, 1, 1, 1.5f};
    RoleNews& unit = *RoleNews::Create(Actor('a').id, 1, nullptr, 5);
    EXPECT_EQ(unit.ShieldValue(), 300);
    EXPECT_EQ(unit.Atk(), 420);
    unit.AcceptBuff(plus, 2, nullptr);
    EXPECT_EQ(unit.Atk(), 540);
    EXPECT_EQ(unit.Property(PROPERTY::HURTMIN), 1);
    unit.AcceptBuff(cap, 1, nullptr);
    EXPECT_EQ(unit.Property(PROPERTY::HURTMIN), 0.3f);
}

TEST_F(Units, OneWhoseRowsAreBrokenIsLeftOut) {
    Actor('b').hp = "many", Actor('c').weaponId = "5", Actor('d').plug = "6";
    NormalAttack('a').skillEff += "|7";
    expectedErrors = {"making a unit of the actor", ">5<", ">6<", ">7<"};
    Lay({"......b.", ".H....a.", "......c.", "......d."});
    EXPECT_EQ(Director().GetGroupRoleNews(1).size(), 1u);
    EXPECT_EQ(Director().m_protoCampaign().FightUnitList.size(), 2u);
    for (int round = 0; round < 3; ++round) EndTurns();
    EXPECT_LT(Unit('H').Hp(), Unit('H').HpMax()); // by the effect that does exist
}

TEST_F(Units, HealthAndShieldKeepTheirLimits) {
    LayApart();
    RoleNews& unit = Unit('a');
    const auto shields = Count(NotifyConst::SHIELD_CHANGE), healths = Count(NotifyConst::HP_CHANGE);
    for (auto [change, cap, result] :
         {std::tuple(250, 0.3f, 250), {100, 0.3f, 300}, {50, 0, 350}, {100, 0.3f, 350}, {-400, 0.3f, 0}}) {
        unit.ShieldChange(change, cap);
        EXPECT_EQ(unit.ShieldValue(), result) << change;
    }
    EXPECT_EQ(*shields, 4);
    for (auto [change, result] : {std::pair(-10, 990), {30, 1000}, {-999, 1}, {-1, 0}, {500, 0}}) {
        unit.HPChange(change, true);
        EXPECT_EQ(unit.Hp(), result) << change;
        EXPECT_EQ(unit.isLive(), result > 0);
    }
    EXPECT_EQ(*healths, 4);
}

TEST_F(Units, StatesForbidTheirKindOfSkill) {
    GiveSkill('H', "1*0");
    Lay({"........", ".Ha.....", "........", "........"}, Skirmish::Hand);
    RoleNews& hero = Unit('H');
    using enum EFFECT;
    for (auto [state, attacks, casts, moves] : {std::tuple(DISARM, false, true, true),
                                                {SEAL, true, false, true},
                                                {IMPRISON, true, true, false},
                                                {PALSY, false, false, false}}) {
        hero.AcceptBuff(Buff(int(state)), 1, nullptr);
        EXPECT_EQ(std::tuple(hero.IsCanUseSkill(0), hero.IsCanUseSkill(-1), hero.IsCanMove()),
                  std::tuple(attacks, casts, moves))
            << int(state);
        EXPECT_EQ(std::pair(hero.IsCanAttack(), hero.IsCanSkill()), std::pair(attacks, casts));
        hero.RemoveEffect(state);
    }
}

TEST_F(Units, ACastTakesChargeAndActionAndItsTargetAnswersOnce) {
    SkillData& skill = GiveSkill('H', "1*0", 2);
    skill.skillEff += "|" + Strike("1*0", 0).skillEff;
    SkillData& answer = Strike("1*0", 0);
    EffectOf(answer).trigger = int(TRIGGER::HURTAFTER), EffectOf(answer).triggerRound = "2|0|0",
    EffectOf(answer).source = "5|0";
    Actor('a').skillId2 = std::to_string(answer.id);
    const int hidden = Buff(int(EFFECT::HIDE));
    Lay({"........", ".Ha.....", "........", "........"}, Skirmish::Hand);
    RoleNews& hero = Unit('H');

    bool ended = false;
    hero.SetcdTime(1);
    EXPECT_EQ(hero.UseSkillAndPlayAni(-1, [&] { ended = true; }), 0);
    EXPECT_TRUE(ended);
    EXPECT_FALSE(BattleCache::Inst().IsSkillTime);

    hero.SetcdTime(5);
    hero.AcceptBuff(hidden, 1, nullptr);
    Cast(Unit('H'));
    EXPECT_EQ(std::pair(hero.cdTime(), hero.actionTimes()), std::pair(0, 0));
    EXPECT_FALSE(hero.IsHaveEffect(EFFECT::HIDE));
    EXPECT_LT(Unit('a').Hp(), 1000);
    EXPECT_EQ(Unit('a').dic_trigger.at(int(TRIGGER::HURTAFTER)).at(answer.mainSkillEff)->m_useNum, 1);
}

TEST_F(Units, AChainStepsOnlyAfterACastThatRan) {
    const int first = Strike("1*0", 0).id, second = Strike("1*0", 0).id;
    auto &chain = Add<SkillreleaseData>(), &never = Add<SkillreleaseData>();
    chain.releaseWeight = 30, chain.skillChain = Format("{0}*1|{1}*0", first, second);
    never.skillChain = "1*0";
    Actor('H').skillRelease = Format("{0}|{1}", never.id, chain.id);
    Actor('a').skillRelease = std::to_string(never.id);
    expectedErrors = {Format("No skill can be drawn from the chain {0}", never.id)};
    Lay({"........", ".Ha.....", "........", "........"}, Skirmish::Hand);
    EXPECT_FALSE(Unit('a').uniqueSkill);
    RoleNews& hero = Unit('H');
    auto next = [&] { return std::pair(hero.uniqueSkill->id, hero.NextUniqueState()); };
    EXPECT_EQ(next(), std::pair(first, true));
    Cast(Unit('H'));
    EXPECT_EQ(next(), std::pair(second, false));
    hero.TurnAround(false); // nobody is there
    EXPECT_EQ(hero.UseSkillAndPlayAni(RoleNews::UniqueSkillId), 0);
    EXPECT_EQ(next(), std::pair(second, false));
    hero.TurnAround(true);
    Cast(Unit('H'));
    EXPECT_EQ(next(), std::pair(first, true));
}

TEST_F(Units, BuffsStackWearOffAndRunOut) {
    const int timed = Buff(int(EFFECT::FLY), R"("parameterD": 1, "parameterH": 3)");
    const int worn = Buff(int(EFFECT::FLY), R"("parameterF": -1, "parameterH": 3)");
    LayApart();
    RoleNews& unit = Unit('a');
    unit.AcceptBuff(worn, -1, nullptr);
    EXPECT_TRUE(unit.m_effectList.empty());
    unit.AcceptBuff(worn, 2, nullptr);
    unit.AcceptBuff(timed, 2, nullptr);
    EndTurns();
    unit.AcceptBuff(timed, 2, nullptr); // restarts its time
    EXPECT_EQ(unit.GetBaseBuff(timed)->m_overlying(), 3);
    for (bool strikes : {true, false, false}) unit.SkillEffFight(strikes);
    EXPECT_FALSE(unit.GetBaseBuff(worn));
    EndTurns();
    EXPECT_TRUE(unit.IsHaveEffect(EFFECT::FLY));
    EndTurns();
    EXPECT_FALSE(unit.IsHaveEffect(EFFECT::FLY));
}

TEST_F(Units, ALargeBodyKnocksOthersAwayAndLeavesNoCellBlocked) {
    GivePart('a', "1*0|1*1", "1*0");
    Lay({"........", "........", ".H..I.a.", "........"}, Skirmish::Hand);
    RoleNews& boss = Unit('a');
    EXPECT_EQ(CellsOf('a'), (Cells{{5, 1}, {5, 2}, {6, 1}}));

    boss.PlaceTo({3, 1});
    boss.TurnAround(true); // towards I, who stays
    EXPECT_EQ(CellsOf('a'), (Cells{{3, 1}, {4, 2}}));
    EXPECT_EQ(CellsOf('I'), (Cells{{4, 1}}));

    boss.PlaceTo({0, 1});
    EXPECT_EQ(CellsOf('a'), (Cells{{0, 1}, {1, 1}, {1, 2}}));
    EXPECT_EQ(CellsOf('H'), Cells{Unit('H').m_realPlace()});
    boss.Leave();
    EXPECT_EQ(CellsOf('a'), Cells{});
}

TEST_F(Units, ALargeBodyThatWalksToTheEdgeStaysOnTheBoard) {
    GivePart('a', "0*0|1*0", "0*0");
    LayApart();
    Unit('a').MoveRun({7, 2});
    ASSERT_TRUE(skirmish.UntilTurn());
    EXPECT_EQ(CellsOf('a'), (Cells{{6, 2}, {7, 2}}));
}

TEST_F(Units, WhoIsPlacedOnOneWithDignityIsKnockedAwayItself) {
    Actor('a').repel = 1;
    LayApart();
    Unit('H').PlaceTo({6, 2});
    EXPECT_EQ(CellsOf('a'), (Cells{{6, 2}}));
    EXPECT_EQ(CellsOf('H'), Cells{Unit('H').m_realPlace()});
}

TEST_F(Units, APartBreaksOnceAndOnlyByItsOwnKindOfBlow) {
    BosspartData &arm = GivePart('a', "1*0", "1*0"), &head = GivePart('a', "0*0|0*1", "0*1");
    arm.partSort = 2, head.partSort = 1, arm.effBone = "arm";
    Actor('a').hp = "1003";
    LayApart();
    Actor('a').Isplug = 1;
    RoleNews& boss = Unit('a');
    PartNews& part = *boss.GetPartNewsByPlace({5, 2}); // it faces left
    Vector2 hit;
    EXPECT_TRUE(boss.AttackPlace({5, 2}, hit));
    EXPECT_EQ(hit, Vector2(-1, 0));
    EXPECT_TRUE(boss.AttackPlaceOrder({{5, 2}, {6, 2}}, hit));
    EXPECT_EQ(hit, Vector2(0, 1));

    const auto changes = Count(NotifyConst::BREAK_CHANGE);
    for (auto [kind, damage, left] : {std::tuple(2, -100, 250), {1, -245, 5}, {1, -25, 0}, {1, -25, 0}}) {
        EXPECT_EQ(boss.AttackPart(kind, damage, {-1, 0}), "arm");
        EXPECT_EQ(part.m_breakValue, left);
    }
    EXPECT_EQ(*changes, 2);
    EXPECT_EQ(Director().m_newBreakIds, std::vector{boss.newsID()});
}

TEST_F(Units, AnotherBodyKeepsHealthAndEndsInTime) {
    const int own = GiveSkill('a', "1*0", 9).id, other = GiveSkill('b', "2*0", 9).id;
    const int kept = Buff(int(EFFECT::FLY), R"("changeIsClear": 1)"), lost = Buff(int(EFFECT::SEAL));
    Lay({"........", ".H....a.", "........", "......c."}, Skirmish::Hand);
    auto change = [&](RoleNews& unit) {
        unit.ChangeBody(Actor('b').id, 1, "");
        unit.MoveTo(unit.m_place);
    };
    RoleNews &unit = Unit('a'), &summoned = Unit('c');
    unit.HPChange(-100, true);
    for (int buff : {kept, lost}) unit.AcceptBuff(buff, 1, nullptr);
    change(unit), change(unit), change(summoned);
    summoned.SetstartRound(1), summoned.Setduration(1);
    EXPECT_EQ(unit.uniqueSkill->id, other);
    EXPECT_EQ(unit.m_effectList, std::vector{EFFECT::FLY});
    EndTurns();
    EXPECT_EQ(unit.actor->id, Actor('b').id);
    EndTurns();
    EXPECT_EQ(std::tuple(unit.actor->id, unit.uniqueSkill->id, unit.Hp()), std::tuple(Actor('a').id, own, 900));
    EXPECT_EQ(CellsOf('a'), (Cells{{6, 2}}));
    EXPECT_FALSE(summoned.isLive()); // its life ended together with its shape
}
