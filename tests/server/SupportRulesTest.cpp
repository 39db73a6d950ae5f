// The board of calls for help on the server, with the sample content.
#include "game/config/rows/MissionRows.h"
#include "game/net/wire/BattleRecords.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/net/wire/SocialRecords.h"
#include "server/Friends.h"
#include "server/GameServer.h"
#include "server/Goods.h"

#include <gtest/gtest.h>
#include <set>

using namespace Tolvan::W5::Common;
using enum OperationCode;

namespace {
struct SupportRules : testing::Test {
    using Pair = std::pair<int, int64_t>;
    server::GameServer server;
    server::Player* anna;
    OpInfo answer;

    SupportRules() {
        server.world.LoadTables(SOURCE_DIR "/content");
        server.world.clock.Set(engine::DateTime::Of(2030, 5, 4, 19));
        anna = &server.world.PlayerOf("anna");
        server::Arrive(server, *anna);
        Ask(SpaceBaseGet);
    }
    int Ask(OperationCode code, const OpInfo& request = {}) {
        answer = {};
        return server::FindOperation(code)(server, *anna, request, answer);
    }
    ProtoFC& Board() { return *anna->state.FC; }
    int SetOut(const ProtoCarnival& call) {
        return Ask(CreateBattle4SpaceBase, {.Int32_0 = call.SectionId, .Int64_0 = call.FriendId});
    }
    int64_t Close(bool won = true) { // returns the gold that it brought
        const int64_t before = server::Owned(*anna, server::GoldId);
        Ask(CloseBattle, {.BattleReslut = engine::New<ProtoBattleResult>({.State = won})});
        return server::Owned(*anna, server::GoldId) - before;
    }
    std::set<Pair> Pairs() {
        std::set<Pair> pairs;
        for (auto& [place, call] : Board().Carnivals) pairs.emplace(call->SectionId, call->FriendId);
        for (auto& call : Board().AllyList) pairs.emplace(call->SectionId, call->FriendId);
        return pairs;
    }
};

TEST_F(SupportRules, ARefreshKeepsWhatIsClearedAndNeverRepeatsAPair) {
    SetOut(*Board().Carnivals.at(3)), Close();
    const int kept = Board().Carnivals.at(3)->Id;
    for (int round = 0; round < 50; ++round) {
        const auto before = Pairs();
        ASSERT_EQ(Ask(SpaceBaseRefresh), ErrorCode::OK);
        ASSERT_EQ(Pairs().size(), 6u); // with the one ally
        EXPECT_EQ(answer.FC->Carnivals.at(3)->Id, kept);
        EXPECT_EQ(std::ranges::count_if(Pairs(), [&](Pair pair) { return before.contains(pair); }), 2);
    }
}

TEST_F(SupportRules, OnlyAVictoryForAnOpenCallPays) {
    const auto call = Board().Carnivals.at(1);
    EXPECT_EQ(SetOut({.SectionId = call->SectionId, .FriendId = 1}), ErrorCode::CanNotSupport);
    EXPECT_EQ(Ask(CreateBattle, {.Int32_0 = 20400000, .Int32_1 = call->SectionId}), ErrorCode::CanNotSupport);
    SetOut(*call);
    EXPECT_EQ(Close(false), 0);
    EXPECT_EQ(call->State, CarnivalState::Emergency);
    SetOut(*call), Ask(SpaceBaseRefresh);
    EXPECT_EQ(Close(), 0);

    const auto ally = Board().AllyList.at(0);
    SetOut(*ally);
    EXPECT_GT(Close(), 0);
    EXPECT_EQ(SetOut(*ally), ErrorCode::SupportOnce);
    EXPECT_EQ(Board().Progress, 0);
}

TEST_F(SupportRules, FiveVictoriesEarnTheBoxOnceADayAndFriendsPayMore) {
    const auto campaign = anna->state.Sections.size();
    int friends = 0;
    for (auto& [place, call] : Board().Carnivals) {
        EXPECT_EQ(Ask(SpaceBaseGetReward), ErrorCode::NotReached);
        const bool ofFriend = call->FriendId == Board().AllyList.at(0)->FriendId;
        const int gold = server.world.tables.TryGet<MissionData>(call->SectionId)->gold;
        ASSERT_EQ(SetOut(*call), ErrorCode::OK);
        EXPECT_EQ(Close(), ofFriend ? gold * 3 / 2 : gold);
        friends += ofFriend;
    }
    EXPECT_EQ(friends, 1);
    EXPECT_EQ(anna->state.Sections.size(), campaign);
    EXPECT_EQ(Ask(SpaceBaseRefresh), ErrorCode::SupportCeiling);
    EXPECT_EQ(Ask(SpaceBaseGetReward), ErrorCode::OK);
    EXPECT_EQ(Ask(SpaceBaseGetReward), ErrorCode::RewardIsReceived);

    server.world.clock.Advance(86400);
    Ask(SpaceBaseGet);
    EXPECT_FALSE(answer.FC->IsReceived);
    ASSERT_EQ(answer.FC->Carnivals.size(), 5u);
    for (auto& [place, call] : answer.FC->Carnivals) EXPECT_EQ(call->State, CarnivalState::Emergency);
}
TEST_F(SupportRules, ACallIsClosedWhileAFriendOfTheCallerIsOnTheWay) {
    const auto call = Board().Carnivals.at(1);
    server::Player* bert = &server.world.PlayerOf("bert");
    server::Player& caller = server.world.PlayerOf("dora");
    call->FriendId = caller.state.User->Id;
    const auto bertSetsOut = [&] {
        std::swap(anna, bert);
        Ask(SpaceBaseGet);
        Board().Carnivals[1] = engine::New<ProtoCarnival>({.SectionId = call->SectionId, .FriendId = call->FriendId});
        EXPECT_EQ(SetOut(*call), ErrorCode::OK);
        std::swap(anna, bert);
    };
    const auto state = [&] { return Ask(SpaceBaseGet), call->State; };
    bertSetsOut();
    EXPECT_EQ(state(), CarnivalState::Emergency); // he is a stranger
    const int64_t id = bert->state.User->Id;
    caller.state.Friends[id] = engine::New<ProtoFriend>({.Id = id, .State = FriendState::Friend});
    EXPECT_EQ(state(), CarnivalState::Parades);
    EXPECT_EQ(SetOut(*call), ErrorCode::CanNotSupport);
    server.world.clock.Advance(11 * 60); // he has walked away
    EXPECT_EQ(state(), CarnivalState::Emergency);
    bertSetsOut();
    std::swap(anna, bert), Close(), std::swap(anna, bert);
    EXPECT_EQ(state(), CarnivalState::Emergency);
    EXPECT_EQ(SetOut(*call), ErrorCode::OK);
}

} // namespace
