// The campaign of the sample world, as the server leads players through it.
#include "game/config/rows/MissionRows.h"
#include "game/net/wire/BattleRecords.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/GameServer.h"
#include "server/Goods.h"

#include <gtest/gtest.h>

using namespace Tolvan::W5::Common;

namespace {
enum { Second = 21000020, EndOfFirst = 21000050, EndOfThird = 21000250, Snow = 21520010, StraySplinter = 43320070 };

struct CampaignRules : testing::Test {
    CampaignRules() {
        server.world.LoadTables(SOURCE_DIR "/content");
        player = &server.world.PlayerOf("anna");
        player->state.DictI32[21000010] = 1;
        player->state.DictI32[Second] = 0;
        Ask(OperationCode::Login);
    }
    int Ask(OperationCode code, OpInfo request = {}) {
        answer = {};
        return server::FindOperation(code)(server, *player, request, answer);
    }
    int Create(int mission) {
        return Ask(OperationCode::CreateBattle,
                   {.Int32_0 = server.world.tables.TryGet<MissionData>(mission)->chapter, .Int32_1 = mission});
    }
    void Win(int mission, OrderedMap<int, int> broken = {}) {
        ASSERT_EQ(Create(mission), ErrorCode::OK) << mission;
        Ask(OperationCode::CloseBattle,
            {.BattleReslut = engine::New<ProtoBattleResult>({.State = true, .DestoryInfo = broken})});
    }
    auto Drops(OriginType origin) {
        return std::ranges::count(answer.ViewItems, origin, [](auto& item) { return item->Origin; });
    }

    server::GameServer server;
    server::Player* player;
    OpInfo answer;
};
} // namespace

TEST_F(CampaignRules, OneWinOfEachMissionLeadsThroughTheStoryOnTheEnergyThatComesWithIt) {
    for (auto& [id, mission] : *server.world.tables.TryGetAll<MissionData>())
        if (id >= Second && id <= EndOfThird) Win(id);
    EXPECT_EQ(server::Owned(*player, StraySplinter), 3);
}

TEST_F(CampaignRules, AMissionThatAnUpdatePutsBehindOneThatWasWonIsOpen) {
    enum { Third = 21000030, Fourth = 21000040 };
    Win(Second);
    player->state.DictI32.erase(Snow); // came with an update, too, and waits for none
    server.world.tables.TryGet<MissionData>(Fourth)->lastCombat = Second;
    Ask(OperationCode::Login);
    for (const int mission : std::array<int, 3>{Third, Fourth, Snow})
        EXPECT_TRUE(answer.DictI32.contains(mission)) << mission;
}

TEST_F(CampaignRules, RefusesAChapterThatIsNotTheMissionsLockedOrStillToCome) {
    EXPECT_EQ(Ask(OperationCode::CreateBattle, {.Int32_0 = 20002000, .Int32_1 = Second}), ErrorCode::SectionNotExists);
    EXPECT_EQ(Create(21301010), ErrorCode::ChapterIsLocked); // by a mission
    EXPECT_EQ(Create(21510010), ErrorCode::ChapterIsLocked); // by the player's level
    player->state.User->Level = 9;
    player->state.DictI32[21000110] = 0;
    EXPECT_EQ(Create(21000110), ErrorCode::ChapterIsLocked); // by the chapter before it
    EXPECT_EQ(Create(Snow), ErrorCode::YetOpen);
    server.world.clock.Advance(7 * 24 * 3600 + 1);
    Ask(OperationCode::Login);
    EXPECT_EQ(Create(Snow), ErrorCode::OK);
}

TEST_F(CampaignRules, BrokenPartsBringTheirDrops) {
    player->state.DictI32[EndOfFirst] = 0;
    Win(EndOfFirst);
    EXPECT_EQ(Drops(OriginType::Destory), 0);
    Win(EndOfFirst, {{16000003, 1}});
    EXPECT_EQ(Drops(OriginType::Destory), 1);
}

TEST_F(CampaignRules, AMissionThatAQuestAsksForCostsNoEnergy) {
    FileDataManager::InitDataManager("TaskRecord", R"([{"id": 54999999, "type": 1, "target": "21000020*1"}])",
                                     server.world.tables);
    player->state.Quests.clear();
    server::Change(*player, server::EnergyId, 2 - server::Owned(*player, server::EnergyId));
    EXPECT_NE(Create(Second), ErrorCode::OK);
    player->state.Quests[54999999] = engine::New<ProtoQuest>({.Id = 54999999});
    Win(Second);
    EXPECT_EQ(server::Owned(*player, server::EnergyId), 2);
}

TEST_F(CampaignRules, ThePlayersLevelEndsWithItsTable) {
    server::Deal{server, *player, answer}.Learn(10'000'000);
    EXPECT_EQ(player->state.User->Level, 70);
    EXPECT_EQ(answer.DictI32[VaryType::Exp], 2150);
}

TEST_F(CampaignRules, BeyondTheTableALevelHoldsTheEnergyOfTheLastRow) {
    player->state.User->Level = 99;
    EXPECT_EQ(server::EnergyRoom(*player, server.world.tables), 240);
}

TEST_F(CampaignRules, TheTeamThatWonLastInAnOlderFileGoesOnInAllChapters) {
    auto& teams = player->state.Teams;
    for (int chapter : {20001000, 20002000, 20003000, 20500000})
        teams[chapter] = engine::New<ProtoTeam>({.Id = chapter, .Hero1 = chapter});
    player->state.Chapters.at(20001000)->Progress = 15;
    player->state.Chapters.at(20002000)->Progress = 1;
    Ask(OperationCode::Login);
    EXPECT_EQ(answer.Teams.at(20001000)->Hero1, 20002000);
    EXPECT_EQ(answer.Teams.at(20001000)->Id, 20001000);
    EXPECT_EQ(answer.Teams.size(), 3u); // and those of the exam and of the school below
}
