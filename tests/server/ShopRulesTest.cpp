// Shops, draws and offers, by the tables of the sample content.
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/ShopRows.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/Draws.h"
#include "server/GameServer.h"
#include "server/Purchases.h"

#include <gtest/gtest.h>
#include <map>
#include <set>

using namespace Tolvan::W5::Common;
using server::CrystalID, server::HonourId;

namespace {
constexpr int CornerShop = 50000001, HonourBoard = 50000002, BrassExchange = 50000003, WeaponParcels = 50000021;
constexpr int Key = 43000009, Parcel = 43500001, Rook = 10000010, RooksWeapon = 40000010, Splinter = 43320001;
constexpr double Day = 86400;

struct ShopRules : testing::Test {
    ShopRules() {
        server.world.LoadTables(SOURCE_DIR "/content");
        server.world.clock.Set(engine::DateTime::Of(2030, 1, 9, 12)); // a Wednesday
        player = &server.world.PlayerOf("anna");
    }
    int Ask(OperationCode code, int a = 0, int b = 0, int c = 0) {
        OpInfo request;
        request.Int32_0 = a, request.Int32_1 = b, request.Int32_2 = c, request.Time = session;
        answer = {};
        return server::FindOperation(code)(server, *player, request, answer);
    }
    int64_t Owns(int item) { return server::Owned(*player, item); }
    int Pay(int offer) {
        return server::Credit(server, *player, *server.world.tables.TryGet<RechargeData>(offer),
                              std::to_string(++orders));
    }

    server::GameServer server;
    server::Player* player;
    engine::DateTime session; // of the client
    OpInfo answer;
    int orders = 0;
};

TEST_F(ShopRules, ANewPeriodAndARefreshRenewTheLimits) {
    ASSERT_EQ(Ask(OperationCode::Shopping, CornerShop, 2, 3), ErrorCode::OK);
    EXPECT_EQ(answer.Shops[CornerShop]->OpeningDate, engine::DateTime::Of(2030, 1, 7));
    server.world.clock.Advance(4 * Day);
    EXPECT_EQ(Ask(OperationCode::Shopping, CornerShop, 2, 1), ErrorCode::PurchaseTimes);
    server.world.clock.Advance(Day);
    EXPECT_EQ(Ask(OperationCode::Shopping, CornerShop, 2, 1), ErrorCode::OK);
    EXPECT_EQ(Ask(OperationCode::ShopRefresh, CornerShop), ErrorCode::NotExist);

    EXPECT_EQ(Ask(OperationCode::ShopRefresh, HonourBoard), ErrorCode::LackHonor);
    server::Change(*player, HonourId, 2000);
    ASSERT_EQ(Ask(OperationCode::Shopping, HonourBoard, 3, 1), ErrorCode::OK);
    for (int time = 0; time < 5; ++time) ASSERT_EQ(Ask(OperationCode::ShopRefresh, HonourBoard), ErrorCode::OK);
    EXPECT_EQ(answer.Shops[HonourBoard]->Records.size(), 8u);
    EXPECT_EQ(answer.Shops[HonourBoard]->Records[51000103], 0);
    EXPECT_EQ(Ask(OperationCode::ShopRefresh, HonourBoard), ErrorCode::PurchaseTimes);
    EXPECT_EQ(Owns(HonourId), 2000 - 300 - 750);
    server.world.clock.Advance(Day);
    Ask(OperationCode::GetShops);
    EXPECT_EQ(answer.Shops[HonourBoard]->Times, 0);
}

TEST_F(ShopRules, ARefreshAlwaysBringsSomethingNew) {
    server::Change(*player, CrystalID, 100000);
    for (int week = 0; week < 30; ++week, server.world.clock.Advance(7 * Day)) {
        Ask(OperationCode::GetShops);
        for (int time = 0; time < 5; ++time) {
            const auto before = player->state.Shops[BrassExchange]->Records;
            ASSERT_EQ(Ask(OperationCode::ShopRefresh, BrassExchange), ErrorCode::OK);
            EXPECT_TRUE(std::ranges::any_of(answer.Shops[BrassExchange]->Records,
                                            [&](auto& article) { return !before.contains(article.first); }));
        }
    }
}

TEST_F(ShopRules, TheCapCountsWhatIsWorn) {
    auto& article = *server.world.tables.TryGet<ShopcommodityData>(51000003);
    article.limitNum = 1;
    player->state.Heros.begin()->second->Hole3StigmataId = 42000005;
    server::AddPiece(*player, 41000013);
    for (int owned : {42000005, 41000013, 40000001}) {
        article.itemId = owned;
        EXPECT_EQ(Ask(OperationCode::Shopping, CornerShop, 3, 1), ErrorCode::HoldCap) << owned;
    }
}

TEST_F(ShopRules, SeveralAtOnceDontPassTheCap) {
    auto& article = *server.world.tables.TryGet<ShopcommodityData>(51000003);
    article.itemId = Splinter, article.itemNum = 2, article.costNum = 1, article.upperLimit = 0;
    article.limitNum = int(Owns(Splinter)) + 6;
    EXPECT_EQ(Ask(OperationCode::Shopping, CornerShop, 3, 4), ErrorCode::HoldCap);
    EXPECT_EQ(Ask(OperationCode::Shopping, CornerShop, 3, 3), ErrorCode::OK);
    EXPECT_EQ(Owns(Splinter), article.limitNum);
}

TEST_F(ShopRules, WhatNoEditionHasIsNotForged) {
    auto& tables = server.world.tables;
    auto closeAndAsk = [&](auto& row, const std::string& cost, OperationCode code, int refusal) {
        for (auto [item, count] : server::Amounts::Of(cost)) server::Change(*player, item, count);
        const std::string editions = row.versionOpen;
        for (const char* none : {"", "0"}) {
            row.versionOpen = none;
            EXPECT_EQ(Ask(code, row.id, 1), refusal) << row.id;
        }
        row.versionOpen = editions;
        EXPECT_EQ(Ask(code, row.id, 1), ErrorCode::OK) << row.id;
    };
    auto& weapon = *tables.TryGet<WeaponData>(RooksWeapon);
    auto& recipe = *tables.TryGetAll<ForginglistData>()->begin()->second;
    auto& mark = *tables.TryGet<StigmataData>(42000001);
    closeAndAsk(weapon, weapon.cost, OperationCode::WeaponForge, ErrorCode::WeaponNotExists);
    closeAndAsk(recipe, recipe.cost, OperationCode::EquipForge, ErrorCode::NotExist);
    closeAndAsk(mark, mark.demand, OperationCode::StigmataCompound, ErrorCode::NotExist);
}

TEST_F(ShopRules, EveryBoxIsDrawnByTheChancesThatItsShopShows) {
    auto& tables = server.world.tables;
    for (auto& [id, article] : *tables.TryGetAll<ShopcommodityData>()) {
        auto* shop =
            server::FirstRow<ShopData>(tables, [&](auto& row) { return row.bookmark && row.group == article->group; });
        if (!shop) continue;
        constexpr int draws = 20000;
        std::map<int, double> share;
        for (auto& thing : server::Draw::From(server.world, article->itemId, draws).things)
            share[thing.id] += 1.0 / draws;
        double whole = 0;
        for (auto& [line, chance] : *tables.TryGetAll<DrawpreviewData>()) {
            if (std::to_string(chance->group) != shop->drawPreviewGroup) continue;
            double drawn = 0;
            for (int i = 0; const int thing = Lenient::Part<int>(chance->articleID, i); ++i) drawn += share[thing];
            EXPECT_NEAR(drawn, chance->probability, 0.015) << line;
            whole += chance->probability;
        }
        EXPECT_NEAR(whole, 1, 1e-5) << id;
    }
}

TEST_F(ShopRules, TheFirstParcelBringsANewStudentAndTheNextOnesGoByChance) {
    constexpr int newcomers = 200;
    int seconds = 0;
    std::set<int> met;
    for (int i = 0; i < newcomers; ++i) {
        player = &server.world.PlayerOf(std::to_string(i));
        const auto buyAndCountNewStudents = [&] {
            const size_t before = player->state.Heros.size();
            EXPECT_EQ(Ask(OperationCode::Shopping, WeaponParcels, 1, 1), ErrorCode::OK);
            for (auto& [id, hero] : answer.Heros) met.insert(id);
            return int(player->state.Heros.size() - before);
        };
        EXPECT_EQ(Ask(OperationCode::Shopping, 50000022, 1, 1), ErrorCode::OK); // cloth doesn't use up the promise
        EXPECT_EQ(buyAndCountNewStudents(), 1) << i;
        seconds += buyAndCountNewStudents();
    }
    EXPECT_GE(met.size(), 8u); // everybody who isn't there from the start
    EXPECT_LT(seconds, newcomers / 3);
}

TEST_F(ShopRules, BeyondAThousandOrdersAMonthNothingIsOnOfferAndWhatWasPaidComesWithTheNext) {
    const RechargeData& crystals = *server.world.tables.TryGet<RechargeData>(52000001);
    auto isOnOffer = [&] { return server::IsOnOffer(*player, crystals, server.world.clock.Now()); };
    auto tellLate = [&] { return server::Credit(server, *player, crystals, "paid before the others", true); };
    for (int purchase = 0; purchase < 1000; ++purchase) ASSERT_EQ(Pay(crystals.id), ErrorCode::OK) << purchase;
    const int64_t before = Owns(CrystalID);
    EXPECT_FALSE(isOnOffer());
    EXPECT_EQ(tellLate(), ErrorCode::PurchaseTimes);
    server.world.clock.Advance(31 * Day);
    EXPECT_TRUE(isOnOffer());
    for (int times = 0; times < 2; ++times) EXPECT_EQ(tellLate(), ErrorCode::OK);
    EXPECT_EQ(Owns(CrystalID), before + crystals.quantity + crystals.extraDiamonds);
}

TEST_F(ShopRules, WhoeverOwnsAThousandPiecesDrawsNoMoreAndPaysNothing) {
    constexpr int clothParcels = 50000022, ten = 2, price = 450;
    server::Change(*player, CrystalID, 2 * price);
    for (auto [pieces, outcome, paid] :
         {std::tuple(999, int(ErrorCode::OK), price), {1000, ErrorCode::WarehouseFull, 0}}) {
        while (std::ssize(player->state.Equiments) < pieces) server::AddPiece(*player, 41000004);
        const int64_t before = Owns(CrystalID);
        EXPECT_EQ(Ask(OperationCode::Shopping, clothParcels, ten, 1), outcome) << pieces;
        EXPECT_EQ(Owns(CrystalID), before - paid) << pieces;
    }
}

TEST_F(ShopRules, AWeaponBringsItsHeroThenStarsThenItsWorth) {
    const int64_t splinters = Owns(Splinter);
    server::Deal{server, *player, answer}.Give({{RooksWeapon, 7}}, OriginType::LuckyDraw, Parcel);
    std::vector<int> stars;
    for (auto& item : answer.ViewItems)
        if (item->Origin == OriginType::HeroStarUp && item->Id == Rook) stars.push_back(item->Count);
    EXPECT_EQ(stars, (std::vector{1, 2, 3, 4, 5, 6}));
    EXPECT_EQ(answer.Heros[Rook]->Star, 6);
    EXPECT_TRUE(answer.Weapons.contains(RooksWeapon));
    EXPECT_EQ(Owns(Splinter), splinters + 20);
}

TEST_F(ShopRules, AWeaponWhoseHeroAnUpdateHasTakenAwayComesBackWithThem) {
    server.world.tables.AddList<ActorData>({});
    server::Deal{server, *player, answer}.Give({{RooksWeapon, 1}}, OriginType::Charge);
    for (auto& thing : server::Draw::From(server.world, Parcel, 100, player).things)
        EXPECT_FALSE(server.world.tables.TryGet<WeaponData>(thing.id)) << "is drawn without its hero";
    server.world.LoadTables(SOURCE_DIR "/content");
    Ask(OperationCode::Login);
    EXPECT_TRUE(answer.Heros.contains(Rook));
    EXPECT_TRUE(answer.Weapons.contains(RooksWeapon));
}

TEST_F(ShopRules, NothingIsPaidForAnEmptyBox) {
    EXPECT_EQ(Ask(OperationCode::OpenBox, Parcel, 2), ErrorCode::OpFault);
    EXPECT_EQ(Ask(OperationCode::OpenBox, 43500002, 5), ErrorCode::ItemNotEnough);
    EXPECT_EQ(Ask(OperationCode::CostAKey, Key), ErrorCode::ItemNotEnough);
    server.world.tables.TryGet<ItemData>(Parcel)->itemPackageId = "99";
    const auto before = std::pair(Owns(CrystalID), Owns(Parcel));
    EXPECT_EQ(Ask(OperationCode::Shopping, WeaponParcels, 1, 1), ErrorCode::NotExist);
    EXPECT_EQ(Ask(OperationCode::OpenBox, Parcel, 1), ErrorCode::NotExist);
    EXPECT_EQ(std::pair(Owns(CrystalID), Owns(Parcel)), before);
}

TEST_F(ShopRules, AnUndecidedDrawIsGrantedOnceWhenAnotherClientLogsIn) {
    for (auto& [id, chance] : *server.world.tables.TryGetAll<DrawpreviewData>()) chance->articleID = "43700001";
    server::Change(*player, Key, 1);
    ASSERT_EQ(Ask(OperationCode::CostAKey, Key), ErrorCode::OK);
    int shown = 0;
    for (auto& item : answer.ViewItems) shown += item->Count;
    Ask(OperationCode::Login); // after a silence, with the draw still on the screen
    EXPECT_EQ(Owns(43700001), 0);
    session = server.world.clock.Now();
    Ask(OperationCode::Login);
    EXPECT_EQ(answer.Items[43700001]->Count, shown);
    EXPECT_EQ(Ask(OperationCode::DestroyKey, Key), ErrorCode::NothingHappened);
}

TEST_F(ShopRules, AKeyForetellsTheStarsThatKeepingItsDrawBrings) {
    for (auto& [id, chance] : *server.world.tables.TryGetAll<DrawpreviewData>())
        chance->articleID = std::to_string(RooksWeapon);
    for (auto& [id, amount] : *server.world.tables.TryGetAll<DrawData>()) amount->limit = 1;
    const auto stars = [&] {
        std::vector<int> told;
        for (auto& item : answer.ViewItems)
            if (item->Origin == OriginType::HeroStarUp) told.push_back(item->Count);
        return told;
    };
    server::Change(*player, Key, 2);
    for (int first : {1, 2}) { // the hero joins, and is then an old friend
        player->state.Heros.erase(Rook);
        if (first == 2) server::Enlist(*player, server.world.tables, *server.world.tables.TryGet<ActorData>(Rook));
        ASSERT_EQ(Ask(OperationCode::CostAKey, Key), ErrorCode::OK);
        auto foretold = stars();
        foretold.erase(std::unique(foretold.begin(), foretold.end()), foretold.end()); // no more than the last star
        ASSERT_FALSE(foretold.empty());
        EXPECT_EQ(foretold.front(), first);
        EXPECT_EQ(player->state.Heros.contains(Rook), first == 2);
        ASSERT_EQ(Ask(OperationCode::DestroyKey, Key), ErrorCode::OK);
        EXPECT_EQ(stars(), foretold);
    }
}

TEST_F(ShopRules, ACardPaysThirtyDaysAndASaleEnds) {
    constexpr int card = 52000005, sale = 52000009;
    Ask(OperationCode::GetShops);
    EXPECT_EQ(answer.Charges[sale]->Timeout, server.world.clock.Now().AddSeconds(14 * Day));
    const int64_t crystals = Owns(CrystalID);
    ASSERT_EQ(Pay(card), ErrorCode::OK);
    for (int halfDay = 0; halfDay < 70; ++halfDay) Ask(OperationCode::Ping), server.world.clock.Advance(Day / 2);
    EXPECT_EQ(Owns(CrystalID), crystals + 300 + 30 * 100);
    Ask(OperationCode::GetShops);
    EXPECT_EQ(answer.Charges[sale]->Status, ObjectStatus::Deleted);
    EXPECT_EQ(Pay(sale), ErrorCode::PurchaseTimes);
}

} // namespace
