// What screens look up about the player's things.
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/data/DataTool.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/net/wire/ErrorCode.h"
#include "tests/game/data/PlayerWorld.h"

namespace {

struct Helpers : PlayerWorld {
    template <class T> T& Row(int id) { return *tol.dataManager.TryGet<T>(id); }
    static std::string Text(const OrderedMap<int, int>& items) {
        std::string all;
        for (auto& [id, count] : items) all += Format("{0}*{1} ", id, count);
        return all;
    }
};

TEST_F(Helpers, WhatIsLeftOfEquipment) {
    Table("Equipment", R"([{"id": 604, "decompose": "431*2", "strengthenCost": "801|bad|802"}])");
    Table("Itembox", R"([{"id": 801, "itemId": "431*3|432*1"}, {"id": 802, "itemId": "432*4"}])");
    EquipInfo equip;
    equip.EquipmentId = 604;
    for (auto [level, left] : {std::pair{0, "431*2 "}, {1, "431*4 432*1 "}, {2, "431*4 432*1 "}, {3, "431*4 432*4 "}}) {
        equip.Level = level;
        EXPECT_EQ(Text(TolvanExtensions::GetSplitedMaterial(equip)), left);
    }
    store().Equips["a"] = std::make_shared<EquipInfo>(equip);
    store().Equips["b"] = store().Equips["a"];
    EXPECT_EQ(Text(TolvanExtensions::GetSplitedMaterialByEquips({"a", "sold", "b"})), "431*8 432*8 ");
    equip.EquipmentId = 1;
    EXPECT_TRUE(TolvanExtensions::GetSplitedMaterial(equip).empty());
}

TEST_F(Helpers, SkillsOfAWeaponAndLooksOfAHero) {
    Table("Weapon", R"([{"id": 503, "skillId": 300}, {"id": 504}])");
    Table("Skill", R"([{"id": 301, "mainSkillEff": 401}, {"id": 303, "mainSkillEff": 402}, {"id": 304}])");
    Table("Skilleff", R"([{"id": 401}, {"id": 402}])");
    auto& weapon = Row<WeaponData>(503);
    HeroInfo& hero = Hero(1001);
    hero.WeaponInfomation = std::make_shared<WeaponInfo>(tol.dataManager.TryGet<WeaponData>(503), 1, 3);
    EXPECT_EQ(TolvanExtensions::Skill(weapon, nullptr)->id, 401);
    EXPECT_EQ(TolvanExtensions::Skill(weapon, &hero)->id, 402);
    hero.WeaponInfomation->SkillLevel = 4;
    EXPECT_FALSE(TolvanExtensions::Skill(weapon, &hero));
    EXPECT_FALSE(TolvanExtensions::Skill(Row<WeaponData>(504), &hero));

    Ptr<FashionData> fashion;
    EXPECT_FALSE(TolvanExtensions::GetFashionData(nullptr, fashion));
    hero.FashionId = 702;
    EXPECT_TRUE(TolvanExtensions::GetFashionData(hero.Prototype.get(), fashion));
    EXPECT_EQ(fashion->id, 702);
    hero.FashionId = 0;
    EXPECT_TRUE(TolvanExtensions::GetFashionData(hero.Prototype.get(), fashion));
    EXPECT_EQ(fashion->id, 701);
}

TEST_F(Helpers, HalvesOfPercentsRoundAwayFromZero) {
    for (auto [value, text] :
         {std::pair{0.0725f, "7.3%"}, {0.0225f, "2.3%"}, {-0.0725f, "-7.3%"}, {0.1f, "10%"}, {0.0004f, "0%"}})
        EXPECT_EQ(DataTool::GetPropPCT(PROPERTY::CRITCHANCE, value), text);
}

TEST_F(Helpers, ANoticeLeavesAPlayersNameAsItIs) {
    Table("Word", R"([{"id": 5, "cn": "{0}\\nhas luck"}])");
    const auto notice = engine::New<Tolvan::W5::Common::ProtoMsg>();
    notice->Type = 1, notice->I320 = 5, notice->S0 = "a\\nb";
    EXPECT_EQ(DataTool::ToNoticeString(notice), "<color=#00ffea>a\\nb</color>\nhas luck");
}

TEST_F(Helpers, ARankedNameIsAWordIfTheTablesHaveIt) {
    Table("Word", R"([{"id": 5, "cn": "Odo"}])");
    for (auto [word, name] : {std::pair{5, "Odo"}, {0, "Ann"}, {6, "Ann"}}) {
        EXPECT_EQ(TolvanExtensions::FinalName(Tolvan::W5::Common::ProtoRank{.Name = "Ann", .NameId = word}), name);
        EXPECT_EQ(TolvanExtensions::FinalName(Tolvan::W5::Common::ProtoRival{.Name = "Ann", .NameId = word}), name);
    }
}

TEST_F(Helpers, ItemsGoByTheirKeysAndPiecesByTheirIds) {
    using namespace Tolvan::W5::Common;
    const DataTool::ItemCache owned{{ItemGroup::Item, {{431, engine::New<ProtoItem>({.Id = 999})}}}};
    EXPECT_EQ(DataTool::ToListByGroup(owned, ItemGroup::Item, [](auto& row, auto&) { return row.id == 431; }).size(),
              1u);

    OpInfo message;
    message.Equiments["key"] = engine::New<ProtoEquipment>({.Id = "own", .EquipmentId = 601});
    Merge(message);
    EXPECT_TRUE(store().Equips.contains("own"));
    EXPECT_FALSE(store().Equips.contains("key"));
}

TEST_F(Helpers, BeforeTheLoginNothingIsEnough) {
    store().User = nullptr;
    int code = 0;
    EXPECT_FALSE(DataTool::IsEnough(*DataTool::Parser("43000001*5"), code));
    EXPECT_EQ(code, Tolvan::W5::Common::ErrorCode::LackCoins);
}

TEST_F(Helpers, OffersEnd) {
    Table("Recharge", R"([{"id": 901, "frequency": 2}])");
    Tolvan::W5::Common::ProtoCharge charge;
    for (auto [id, times, open] : {std::tuple{901, 1, true}, {901, 2, false}, {902, 0, false}}) {
        charge.Id = id, charge.Times = times;
        EXPECT_EQ(TolvanExtensions::isCanBuy(charge), open);
    }
}

} // namespace
