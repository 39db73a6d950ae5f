// An ordinary player's first ten weeks, an evening each day, and some weeks of one who has reached everything. If
// something runs out on the way, it fails here, not after months of somebody's play.
#include "game/config/rows/ActivityRows.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/net/wire/BattleRecords.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/Doings.h"
#include "server/GameServer.h"
#include "server/Goods.h"
#include "server/Townsfolk.h"

#include <gtest/gtest.h>
#include <ranges>

using namespace Tolvan::W5::Common;
using enum OperationCode;

namespace {

constexpr int CornerShop = 50000001, Cogs = 3, Biscuit = 5, Chalk = 12; // and some of its articles
constexpr int ParcelPost = 50000021, WeaponParcel = 1;
constexpr int PlainBelt = 46000010, GingerBiscuit = 43100001, LastChapter = 20003000;
constexpr int NewFriend = 54002003, TwentyLessons = 56000602; // an errand and an entry of events

struct WeeksTest : testing::Test {
    server::GameServer server;
    server::Player* player;
    OpInfo answer;

    WeeksTest() {
        server.world.LoadTables(SOURCE_DIR "/content");
        server.world.pastOpening = true;
        server.world.random.Seed(1);
        server.world.clock.Set(engine::DateTime::Of(2030, 5, 6, 19)); // a Monday
        player = &server.world.PlayerOf("anna");
    }
    bool Ask(OperationCode code, OpInfo request = {}) {
        request.OpCode = code, answer = {};
        server::Doings doings(server, *player, request);
        if (server::FindOperation(code)(server, *player, request, answer) != ErrorCode::OK) return false;
        doings.Count(answer);
        return true;
    }
    bool Win() { // the last mission of the story that is open and for which the energy is enough
        for (auto& [id, mission] : *server.world.tables.TryGetAll<MissionData>() | std::views::reverse)
            if (mission->chapter <= LastChapter && Ask(CreateBattle, {.Int32_0 = mission->chapter, .Int32_1 = id}))
                return Ask(CloseBattle, {.BattleReslut = engine::New<ProtoBattleResult>({.State = true})});
        return false;
    }
    bool Buy(int shop, int article) { return Ask(Shopping, {.Int32_0 = shop, .Int32_1 = article, .Int32_2 = 1}); }
    void RaiseHeroes() {
        Buy(CornerShop, Chalk);
        for (auto& [id, hero] : player->state.Heros) {
            Ask(HeroStarUp, {.Int32_0 = id});
            for (int book = items::FirstBook; book <= items::LastBook; ++book)
                Ask(HeroLevelUp, {.Int32_0 = id, .DictI32 = {{book, int(server::Owned(*player, book))}}});
        }
    }
    void Strengthen(bool takesApart) { // weapons while that is possible, and a new belt, or what one is made of
        for (auto& [id, weapon] : player->state.Weapons) Ask(WeaponUpgrade, {.Int32_0 = id});
        Buy(CornerShop, Cogs);
        if (!Ask(EquipForge, {.Int32_0 = PlainBelt})) return;
        const std::string belt = answer.Equiments.begin()->first;
        Ask(takesApart ? EquipSplit : EquipUpgrade, {.S_0 = belt});
    }
    int Play(int days) { // returns the number of victories
        int wins = 0;
        rewards.clear();
        for (int day = 0; day < days; ++day) {
            Ask(Login);
            Ask(SignIn);
            while (Win()) ++wins;
            RaiseHeroes();
            Strengthen(day % 2);
            Buy(CornerShop, Biscuit);
            Buy(ParcelPost, WeaponParcel); // and with it, now and then, comes a new hero
            Ask(ChargeEnergy, {.Int32_0 = GingerBiscuit});
            for (auto& [id, quest] : OrderedMap(player->state.Quests))
                rewards[id] += Ask(QuestGetReward, {.Int32_0 = id});
            server.world.clock.Advance(24 * 60 * 60);
        }
        return wins;
    }
    void ExpectQuests() {
        for (auto& [id, task] : *server.world.tables.TryGetAll<TaskData>())
            if (task->displayPanel == TaskData::DailyTab || task->displayPanel == TaskData::WeeklyTab)
                EXPECT_GT(rewards[id], 0) << id << " until " << server.world.clock.Now().Text();
    }

    std::map<int, int> rewards; // by quest, of the days that were last played
};

TEST_F(WeeksTest, EnergyAndQuestsGoOn) {
    for (int week = 1; week <= 10; ++week) {
        EXPECT_GT(Play(7), 100) << "in week " << week;
        ExpectQuests();
    }
}

TEST_F(WeeksTest, QuestsAndEventsGoOnWithNothingLeftToReach) {
    for (auto& [id, actor] : *server.world.tables.TryGetAll<ActorData>())
        if (actor->IsHero()) server::Enlist(*player, server.world.tables, *actor);
    for (auto& [id, hero] : player->state.Heros) hero->Level = 70;
    Ask(Login);
    for (int64_t id : server::MadeUpIds(server.world)) Ask(FriendRequest, {.Int64_0 = id});
    Play(14);
    Play(13); // of the next round of events
    ExpectQuests();
    EXPECT_GT(rewards[NewFriend], 0);
    EXPECT_TRUE(Ask(GetActivitySubReward, {.Int32_0 = TwentyLessons}));
}

} // namespace
