// What the sample world's heroes wear and know really works on the board: the rules may be right but a row wrong.
#include "tests/game/battle/Battles.h"

#include "game/battle/effects/EFFECT.h"
#include "game/battle/view/RoleMono.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/data/DataCenter.h"
#include "game/data/HeroInfo.h"
#include "game/net/wire/SocialRecords.h"

struct HeroesInBattle : Battles {
    enum { Linnet = 10000008, Rook = 10000010 };
    enum { WrensCoat = 49000101, PellsSummer = 49000103, Broom = 40000013, SecondHelping = 40000018 };
    enum { PaperStorm = 31113012 };
    enum { InStep = 32000005, WarmedUp = 32000007, UnderGlass = 32000024, DoNotTouch = 32000030 };
    using Explorer = HeroInfo::ProtoExploreFloorHero;

    static Ptr<HeroInfo> NewHero(int id) { return engine::New(HeroInfo(Tol::inst().GetExcelData<ActorData>(id))); }
    // As the exploration's screen makes one.
    static Ptr<HeroInfo> Recruit(Explorer record) {
        auto hero = NewHero(record.HeroID);
        hero->UpdateProtoFloorHero(engine::New(std::move(record)));
        hero->FinalUpgradeHero(nullptr, nullptr);
        return hero;
    }
    static Ptr<HeroInfo> Dressed(int id, int weapon, int outfit) {
        auto hero = Recruit({.HeroID = id, .WeaponID = weapon});
        hero->exploreFloor = nullptr;
        hero->FashionId = outfit;
        return hero;
    }
    static std::string Seen(const RoleNews& unit) {
        return unit.m_roleMono && unit.m_roleMono->skeletonAnimation ? unit.modelName : "nothing";
    }
    void Fire(RoleNews& unit) {
        unit.SetcdTime(10);
        ASSERT_EQ(unit.UseSkillAndPlayAni(RoleNews::UniqueSkillId), 1);
        ASSERT_TRUE(skirmish.UntilTurn());
    }
};

TEST_F(HeroesInBattle, TheyWearTheirOutfitsAndCarryTheirWeaponsThroughAllWaves) {
    LayWaves({Wave({{Ink, 7, 3}}), Wave({{Ink, 7, 3}})});
    BeginByHand(
        {{.ready = Dressed(Wren, Broom, WrensCoat)}, {.ready = Dressed(Pell, SecondHelping, PellsSummer)}, {Odo}});
    for (int wave : {OwnWave + 0, OwnWave + 1}) {
        ASSERT_EQ(Director().m_tollgateId, wave);
        EXPECT_EQ(Seen(Unit(1)), "wren_2_13");
        EXPECT_EQ(Seen(Unit(2)), "pell_2_18");
        EXPECT_EQ(Seen(Unit(3)), "odo_1_2");
        EXPECT_EQ(Unit(1).fashion->id, WrensCoat); // which gives the pose before her rune skill
        Unit(1).PlaceTo({6, 3});
        Director().GetGroupRoleNews(RoleNews::EnemySide).at(0)->HPChange(wave == OwnWave ? 1 : 10000, false);
        Fire(Unit(1));
    }
}

TEST_F(HeroesInBattle, ExplorersWearTheirOwnOutfitsAndNobodyElses) {
    auto& owned = DataCenter::Instance()->Heros;
    std::vector<int> heroes;
    for (auto& [id, actor] : *Tol::inst().GetExcelDic<ActorData>())
        if (actor->IsHero()) owned[id] = NewHero(id), heroes.push_back(id);
    owned[Wren]->FashionId = WrensCoat;
    for (int id : heroes) EXPECT_EQ(Recruit({.HeroID = id})->FashionId, owned[id]->FashionId) << id;

    LayWaves({Wave({{Ink, 7, 3}})});
    BeginByHand({{.ready = Recruit({.HeroID = Wren})}, {.ready = Recruit({.HeroID = Odo})}});
    EXPECT_EQ(Seen(Unit(1)), "wren_2_1");
    EXPECT_EQ(Seen(Unit(2)), "odo_1_2");
}

TEST_F(HeroesInBattle, SuitsChainsOfMarksAndAnExplorersGiftsTakeHold) {
    enum { NightWatch = 45000001, WeatherReport = 44000002, MarchingSong = 30008001, GiftOfGlass = 30114011 };
    auto suited = Dressed(Tamsin, 0, 0);
    suited->Suits = {NightWatch};
    suited->StigmataInfo.ChainId = WeatherReport;
    LayWaves({Wave({{Ink, 7, 3}, {Seedling, 7, 0}})});
    BeginByHand(
        {{.ready = suited},
         {.ready = Recruit({.HeroID = Odo, .ActiveSkillID = MarchingSong, .PassiveSkillIDList = {GiftOfGlass}})}});
    EXPECT_TRUE(Unit(1).GetBaseBuff(InStep));
    EXPECT_TRUE(Unit(1).GetBaseBuff(WarmedUp));

    EXPECT_TRUE(Unit(2).GetBaseBuff(UnderGlass));
    EXPECT_FALSE(Unit(2).GetBaseBuff(DoNotTouch)); // only the seedling has that sign
    EXPECT_TRUE(Unit(4).GetBaseBuff(DoNotTouch));
    EXPECT_FALSE(Unit(2).GetBaseBuff(InStep));
    Fire(Unit(2));
    EXPECT_TRUE(Unit(2).GetBaseBuff(InStep));
}

TEST_F(HeroesInBattle, WhoHidesIsStillHelpedByFriendsAndByHisOwnSkills) {
    LayWaves({Wave({{Ink, 6, 0}, {Ink, 7, 3}})});
    BeginByHand({{Rook, 5}, {Pell, 5}, {Linnet, 5}});
    RoleNews& rook = Unit(1);
    rook.HPChange(rook.HpMax() / 2, false);
    EndTurns(2); // Pell looks round as her turn begins
    rook.PlaceTo({5, 0});
    Unit(4).HPChange(1, false);
    Fire(rook);
    ASSERT_TRUE(rook.IsHaveEffect(EFFECT::HIDE));
    EXPECT_EQ(rook.cdTime(), 1) << "whoever he sends home charges his rune skill";

    const int before = rook.Hp();
    Fire(Unit(2));
    EXPECT_GT(rook.Hp(), before);
    Fire(Unit(3));
    EXPECT_TRUE(rook.GetBaseBuff(InStep));
}

// The storm spares what they summon, so its row lists the heroes' groups.
TEST_F(HeroesInBattle, ThePaperStormBlowsEveryOneOfThem) {
    LayWaves({Wave({{Ink, 7, 3}})});
    BeginByHand({{.id = Wren}});
    const BaseSkillEff& storm = Make(PaperStorm, &Unit(2));
    for (auto& [id, hero] : *Tol::inst().GetExcelDic<ActorData>()) {
        if (hero->location != 0) continue;
        Unit(1).actor->group = hero->group;
        EXPECT_TRUE(storm.CheckTarget(&Unit(1), false)) << id;
    }
}
