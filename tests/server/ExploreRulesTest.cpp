// The rules of the exploration, on the floors of the sample world.
#include "game/config/rows/ModeRows.h"
#include "game/net/wire/BattleRecords.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/SocialRecords.h"
#include "server/GameServer.h"
#include "server/Goods.h"

#include <gtest/gtest.h>
#include <set>

using namespace Tolvan::W5::Common;

namespace {
enum { Pass = 43400001 };

struct ExploreRules : testing::Test {
    ExploreRules() {
        server.world.LoadTables(SOURCE_DIR "/content");
        player = &server.world.PlayerOf("anna");
        Ask(OperationCode::ExploreFloorGet);
    }
    int Ask(OperationCode code, OpInfo request = {}) {
        OpInfo answer;
        const int result = server::FindOperation(code)(server, *player, request, answer);
        if (answer.ExploreFloor) run = *answer.ExploreFloor;
        return result;
    }
    void Fight(bool won) {
        while (run.Status == ExploreFloorState::Selection) {
            for (auto& option : run.Options)
                if (option->HeroID == 0) EXPECT_TRUE(met.insert(option->OptionID).second);
            ASSERT_EQ(run.Options.size(), 3u);
            ASSERT_EQ(Ask(OperationCode::ExploreFloorChoose, {.Int32_0 = 1}), ErrorCode::OK);
        }
        ASSERT_EQ(Ask(OperationCode::CreateBattle4ExploreFloor), ErrorCode::OK);
        Ask(OperationCode::CloseBattle, {.BattleReslut = engine::New<ProtoBattleResult>({.State = won})});
    }
    int LoseARun() {
        met.clear();
        if (const int refusal = Ask(OperationCode::ExploreFloorEnter)) return refusal;
        Fight(false);
        return Ask(OperationCode::ExploreFloorReward);
    }
    int64_t Has(int item) const { return server::Owned(*player, item); }

    server::GameServer server;
    server::Player* player;
    ProtoExploreFloor run;
    std::set<int> met;
};
} // namespace

TEST_F(ExploreRules, AWholeRunPaysOnceAndOpensNothingOfTheCampaign) {
    const auto missions = player->state.DictI32.size();
    const auto gold = Has(server::GoldId);
    Ask(OperationCode::ExploreFloorEnter);
    EXPECT_NE(Ask(OperationCode::CreateBattle4ExploreFloor), ErrorCode::OK);
    EXPECT_NE(Ask(OperationCode::ExploreFloorRefresh), ErrorCode::OK);
    EXPECT_NE(Ask(OperationCode::ExploreFloorChoose, {.Int32_0 = 4}), ErrorCode::OK);
    for (int floor = 1; floor <= 5; ++floor) Fight(true);
    EXPECT_EQ(run.Heros.size(), 4u);
    EXPECT_EQ(Ask(OperationCode::ExploreFloorReward), ErrorCode::OK);
    EXPECT_NE(Ask(OperationCode::ExploreFloorReward), ErrorCode::OK);
    EXPECT_EQ(Has(server::GoldId), gold + 1500 + 2 * 4000);
    EXPECT_EQ(run.MaxFloor, 5);
    EXPECT_TRUE(run.Heros.empty());
    EXPECT_EQ(player->state.DictI32.size(), missions);
}

TEST_F(ExploreRules, ARefreshThatIsPaidForBringsAnotherGift) {
    server::Change(*player, Pass, 2000);
    server::Change(*player, server::GoldId, 100'000'000);
    const auto gifts = [&] {
        std::set<std::pair<int, int>> shown;
        for (auto& option : run.Options) shown.emplace(option->ID, option->HeroID);
        return shown;
    };
    for (int time = 0; time < 2000; ++time) {
        ASSERT_EQ(Ask(OperationCode::ExploreFloorEnter), ErrorCode::OK);
        while (run.Options[0]->HeroID == 0) Ask(OperationCode::ExploreFloorChoose, {.Int32_0 = 1}); // a recruit
        const auto before = gifts();
        ASSERT_EQ(Ask(OperationCode::ExploreFloorRefresh), ErrorCode::OK);
        ASSERT_NE(gifts(), before);
        met.clear(), Fight(false);
        Ask(OperationCode::ExploreFloorReward);
    }
}

TEST_F(ExploreRules, AnEntryIsFreeThenTakesATicketThenCrystals) {
    server::Change(*player, Pass, 1 - Has(Pass));
    server::Change(*player, server::CrystalID, 60 - Has(server::CrystalID));
    while (run.Times > 0) ASSERT_EQ(LoseARun(), ErrorCode::OK);
    EXPECT_EQ(Has(Pass), 1);
    EXPECT_EQ(LoseARun(), ErrorCode::OK);
    EXPECT_EQ(Has(Pass), 0);
    EXPECT_EQ(Has(server::CrystalID), 60);
    EXPECT_EQ(LoseARun(), ErrorCode::OK);
    EXPECT_EQ(LoseARun(), ErrorCode::LackCrystals);
    EXPECT_EQ(Has(server::CrystalID), 10);
    server.world.clock.Advance(24 * 3600);
    EXPECT_EQ(LoseARun(), ErrorCode::OK);
}

TEST_F(ExploreRules, ARunEndsWhereAnUpdateHasLeftNoFloorUnlessItComesBack) {
    Ask(OperationCode::ExploreFloorEnter);
    Fight(true), Fight(true);
    const auto gold = Has(server::GoldId);
    const auto leave = [&](int floors) {
        for (int floor = 1; floor <= 5; ++floor)
            server.world.tables.TryGet<ExplorefloorData>(64000000 + floor)->floor = floor <= floors ? floor : 99;
        Ask(OperationCode::ExploreFloorGet);
        return std::pair(run.Status, run.Floor);
    };
    EXPECT_EQ(leave(0), std::pair(int(ExploreFloorState::Init), 0));
    EXPECT_EQ(Ask(OperationCode::ExploreFloorEnter), ErrorCode::MissConfig);
    EXPECT_EQ(leave(2), std::pair(int(ExploreFloorState::Reward), 2));
    EXPECT_EQ(leave(5), std::pair(int(ExploreFloorState::Selection), 3));
    EXPECT_EQ(run.Heros.size(), 4u);
    leave(2);
    EXPECT_EQ(Ask(OperationCode::ExploreFloorReward), ErrorCode::OK);
    EXPECT_EQ(Has(server::GoldId), gold + 1600);
    EXPECT_EQ(run.Status, ExploreFloorState::Init);
}
