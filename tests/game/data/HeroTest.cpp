// What follows from a hero's level, stars and everything it wears.
#include "tests/game/data/PlayerWorld.h"

#include <cstdlib>
#include <new>

using namespace Tolvan::W5::Common;
using engine::New;
using P = ::PROPERTY;

// Counts what the whole test program takes from the heap.
static thread_local size_t taken = 0;
void* operator new(size_t size) {
    ++taken;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void* operator new(size_t size, const std::nothrow_t&) noexcept { return ++taken, std::malloc(size); }
void operator delete(void* memory, const std::nothrow_t&) noexcept { std::free(memory); }
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace {

struct HeroTest : PlayerWorld {
    HeroInfo& hero = Hero(1001);
    void Tell(ProtoHero record) { // what the hero wears stays
        record.Id = hero.Id;
        EXPECT_TRUE(hero.InitHero(New(record)));
        hero.FinalUpgradeHero(&store().Equips, &store().Weapons);
    }
    void Wear(const std::string& id, int row, int level, int wearer) {
        store().Equips[id] =
            New(EquipInfo(ProtoEquipment{.Id = id, .EquipmentId = row, .HeroId = wearer, .Level = level}));
    }
};

TEST_F(HeroTest, OnlyCompleteHeroesOfThisEditionExist) {
    ASSERT_EQ(store().Heros.size(), 2u);
    EXPECT_EQ(hero.State, HeroState::Locked);
    EXPECT_EQ(hero.FashionId, 701);
    EXPECT_EQ(Hero(10010).Level, 3);
    EXPECT_EQ(Hero(10010).Star, 2);
    EXPECT_EQ(store().Fashions.size(), 1u);
    EXPECT_EQ(hero.dic_property.size(), 33u);
    EXPECT_EQ(hero[P::HP], 1000);
    EXPECT_EQ(hero[P::HPSHOW], 1200);
    EXPECT_EQ(hero[P::ATK], 200); // with its weapon's 100
    EXPECT_EQ(hero[P::HPCURRENT], 0);
}

TEST_F(HeroTest, LevelStarsAndGearAddUp) {
    Tell({.Level = 11, .Star = 2, .Weapon = 501});
    EXPECT_EQ(hero[P::HP], 1700);                     // 1000 + 10 * 50 + 200
    EXPECT_EQ(hero[P::ATK], 100 + 10 * 5 + 30 + 100); // and the weapon
    Wear("a", 601, 2, 1001);
    Wear("b", 602, 1, 1001);
    Wear("c", 601, 2, 10010);
    Tell({.Level = 11, .Star = 2, .Weapon = 501});
    EXPECT_EQ(hero[P::ATK], 280 + 22.5f); // two columns of one piece, times 1.5
    EXPECT_EQ(hero[P::HP], 1780);
    EXPECT_EQ(hero[P::HURTMIN], 0.5f); // the least of 0.5 and 0.3 * 2
    Wear("b", 602, 0, 1001);
    Tell({.Level = 11, .Star = 2, .Weapon = 501});
    EXPECT_EQ(hero[P::HURTMIN], 0.3f);
}

TEST_F(HeroTest, LinkedWeaponsGiveWhileTheyAreLocked) {
    EXPECT_TRUE(store().Weapons.at(502)->IsLocked);
    hero.FinalUpgradeHero(nullptr, &store().Weapons);
    EXPECT_EQ(Hero(10010)[P::CRITCHANCE], 0.05f);
    EXPECT_EQ(hero[P::CRITCHANCE], 0.05f); // its id is part of another's: 1001 and 10010
}

TEST_F(HeroTest, SuitsNeedWhatTheSlotsName) {
    Wear("a", 601, 0, 1001);
    Wear("b", 602, 0, 1001);
    Tell({.Level = 1, .Weapon = 501});
    EXPECT_TRUE(hero.Suits.empty());
    Tell({.Level = 1, .Weapon = 501, .Armor = "b", .Belt = "a"});
    EXPECT_EQ(hero.Suits, std::vector{901}); // 602 is named by a suit that it doesn't belong to
    Wear("a", 601, 0, 10010);                // another hero has it by now
    Tell({.Level = 1, .Weapon = 501, .Armor = "b", .Belt = "a"});
    EXPECT_TRUE(hero.Suits.empty());
    Wear("a", 601, 0, 1001);
    Tell({.Level = 1, .Weapon = 502, .Belt = "a"});
    EXPECT_TRUE(hero.Suits.empty());
}

TEST_F(HeroTest, ASuitsListWithoutANumberAsksForNothing) {
    Table("Suit", R"([{"id": 901, "weaponId": 501, "clothesId": "none|"}, {"id": 903, "badgeId": "-"}])");
    Tell({.Level = 1, .Weapon = 501});
    EXPECT_EQ(hero.Suits, (std::vector{901, 903}));
}

TEST_F(HeroTest, ScriptsReachEveryStepOfItsValues) {
    engine::hook::Replace("HeroInfo::StringToSingle", [](auto&) { return Value(7); });
    engine::hook::Replace("HeroInfo::CalculateProperty", [](auto&) { return Value(100); });
    Tell({.Level = 1});
    engine::hook::RestoreAll();
    EXPECT_EQ(hero[::PROPERTY::DEF], 107);
}

TEST_F(HeroTest, WhatAnUpdateHasTakenAwayGivesWayToTheFirst) {
    Tell({.Weapon = 502, .FashionId = 702});
    EXPECT_EQ(std::pair(hero.Weapon, hero.FashionId), std::pair(502, 702));
    Tell({.Weapon = 599, .FashionId = 799});
    EXPECT_EQ(std::pair(hero.Weapon, hero.FashionId), std::pair(501, 701));
}

TEST_F(HeroTest, TheLastLevelIsRemembered) {
    Tell({.Level = 5, .Exp = 7});
    EXPECT_EQ(hero.LastLevel, 5);
    Tell({.Level = 6, .Exp = 1});
    EXPECT_EQ(hero.LastLevel, 5);
    EXPECT_EQ(hero.LastExp, 7);
    EXPECT_FALSE(hero.InitHero(New<ProtoHero>({.Id = 10010, .Level = 9})));
    EXPECT_EQ(hero.Level, 6);
}

TEST_F(HeroTest, PlansFallBackToTheHerosOwn) {
    auto plans = [this](int packed) {
        hero.UpdateAIStrategy(packed);
        return std::array{hero.AIStrage1, hero.AIStrage2, hero.AIStrage3};
    };
    EXPECT_EQ(plans(0), (std::array{3, 2, 1}));
    EXPECT_EQ(plans(197121), (std::array{1, 2, 3}));
    EXPECT_EQ(plans(512), (std::array{3, 2, 1}));
    EXPECT_EQ(store().GetHeroAIStrategy(1001, 5, 0), 3);
    EXPECT_EQ(store().AIStrategy.at(5).at(1001), 0x010203);
    EXPECT_EQ(store().GetHeroAIStrategy(1001, 5, 2), 1);
}

TEST_F(HeroTest, ComputingItAnewTakesNoMemory) {
    Wear("a", 601, 2, 1001);
    Wear("b", 602, 1, 1001);
    Tell({.Level = 11, .Star = 2, .Weapon = 501, .Armor = "b", .Belt = "a", .Hole1StigmataId = 1});
    const size_t before = taken;
    for (int level = 1; level < 50; ++level) {
        hero.Level = level;
        hero.FinalUpgradeHero(&store().Equips, &store().Weapons);
    }
    EXPECT_EQ(taken, before);
    EXPECT_EQ(hero[P::HP], 1000 + 48 * 50 + 200 + 80);
}

// ---- pieces, weapons, marks

TEST_F(HeroTest, APieceThatBecomesAnotherKeepsNothing) {
    EquipInfo piece(ProtoEquipment{.Id = "a", .EquipmentId = 601, .Level = 2});
    EXPECT_EQ(piece[P::ATK], 22.5f);
    piece.Refresh({.Id = "a", .EquipmentId = 603});
    EXPECT_EQ(piece[P::ATK], 0);
    EXPECT_EQ(piece[P::DEF], 7);
    std::pair<int, float> slot{1, 1};
    EXPECT_FALSE(piece.PropertyIndex(1, slot, 0));
    EXPECT_EQ(slot, (std::pair<int, float>()));
    EXPECT_FALSE(piece.PropertyIndex(5, slot, 0));
    EXPECT_TRUE(piece.PropertyIndex(2, slot, 3));
    EXPECT_EQ(slot, (std::pair{3006, 21.0f}));
    piece.Refresh({.EquipmentId = 602, .Level = 7}); // beyond the last factor
    EXPECT_EQ(piece[P::HP], 80);
}

TEST_F(HeroTest, WeaponsGrow) {
    auto& weapon = *store().Weapons.at(501);
    weapon.Refresh({.Id = 501, .Level = 10, .Exp = 3, .SkillLevel = 2});
    EXPECT_EQ(weapon.Atk, 136);
    EXPECT_EQ(weapon.LevelAtk(20), 176);
    EXPECT_FALSE(weapon.IsLocked);
}

TEST_F(HeroTest, MarksFormChains) {
    Table("Stigmata", R"([{"id": 1, "attribute": 3017, "value": 0.4}, {"id": 2, "attribute": 3017, "value": 0.3},
        {"id": 3, "attribute": 3000, "value": 80}, {"id": 4, "attribute": 3000, "value": -5}])");
    Table("Stigmatacombi",
          R"([{"id": 10, "level": 2, "combinationContent": "1*7|2", "versionOpen": "7", "attribute": "3003*9"},
        {"id": 11, "level": 5, "combinationContent": "1|2|3|4", "versionOpen": "7"},
        {"id": 12, "level": 5, "combinationContent": "1|2|3", "versionOpen": "7"},
        {"id": 13, "level": 9, "combinationContent": "1|2|3", "versionOpen": "2001"}])");
    struct Case {
        std::vector<int> marks;
        int chain;
    } cases[] = {{{1, 2}, 0}, {{1, 2, 0, 4}, 0}, {{1, 2, 4}, 10}, {{7, 2, 3}, 10}, {{1, 2, 3}, 12}, {{1, 2, 3, 4}, 11}};
    for (auto& one : cases) EXPECT_EQ(StigmataInfo::CheckChain(one.marks), one.chain) << one.marks.size();
    StigmataInfo holes;
    holes.Init(std::array{1, 2, 4});
    EXPECT_EQ(holes[P::HURTMIN], 0.3f);
    EXPECT_EQ(holes[P::HP], 0);
    EXPECT_EQ(holes[P::ATK], 9);
    holes.Init(std::array{3});
    EXPECT_EQ(holes[P::HP], 80);
    EXPECT_EQ(holes[P::ATK], 0);
    EXPECT_TRUE(holes.IsStigmataPlugIn(0));
    EXPECT_FALSE(holes.IsStigmataPlugIn(6));
}

} // namespace
