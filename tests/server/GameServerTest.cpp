#include "server/GameServer.h"

#include "engine/base/Log.h"
#include "engine/io/Files.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/Operation.h"
#include "tests/server/TestClient.h"

#include <gtest/gtest.h>

using namespace server;
using engine::LogLevel;
using Tolvan::W5::Common::OperationCode;

// Operations of the test's own, on codes that no screen sends.
OPERATION(SetSignature) { // counts how often it was done
    player.state.Int32_4 += 1;
    answer.Int32_0 = player.state.Int32_4;
    answer.S_0 = std::string(size_t(request.Int32_0), 'x');
    return ErrorCode::OK;
}
OPERATION(TalentReset) {
    server.Dismiss(player, Commands::CmdFreeze);
    return ErrorCode::OK;
}
OPERATION(ItemUse) { throw std::runtime_error("broken on purpose"); }

namespace {

struct GameServerTest : testing::Test {
    GameServer game;
    uint32_t now = 0;
    engine::LogCapture log;

    void SetUp() override { ASSERT_EQ(game.Open({.port = 0}), ""); }

    template <class... Clients> void Run(uint32_t milliseconds, Clients&... clients) { // ten milliseconds a step
        for (uint32_t end = now + milliseconds; now < end; now += 10) {
            (clients.Step(now), ...);
            game.Step(now);
        }
    }
};

} // namespace

TEST_F(GameServerTest, AnswersInOrderWithSerialCodeAndTime) {
    TestClient client(game.Port(), "anna");
    Run(50, client);
    ASSERT_TRUE(client.kcp);
    client.Ask(70, OperationCode::Login);
    client.Send({.SerialNumber = 71, .OpCode = OperationCode::SetSignature, .Int32_0 = 5000});
    client.Ask(72, OperationCode::Ping);
    client.Ask(73, OperationCode::ElectCaptain);
    client.Ask(74, OperationCode::ItemUse);
    Run(1000, client);
    ASSERT_EQ(client.heard.size(), 5u);
    for (uint32_t i = 0; i < 5; ++i) {
        EXPECT_EQ(client.heard[i].SerialNumber, 70 + i);
        EXPECT_LT(std::abs(engine::DateTime::Now().SecondsSince(client.heard[i].Time)), 60);
    }
    EXPECT_EQ(client.heard[0].User->Level, 1);
    EXPECT_EQ(client.heard[1].OpCode, OperationCode::SetSignature);
    EXPECT_EQ(client.heard[1].S_0->size(), 5000u);
    EXPECT_EQ(client.heard[2].ReturnCode, 0);
    EXPECT_EQ(client.heard[3].ReturnCode, ErrorCode::UnSupported);
    EXPECT_EQ(client.heard[4].ReturnCode, ErrorCode::ServerError);
    EXPECT_EQ(client.flags, (std::vector{132, 196, 132, 132, 132})); // long ones are packed
}

TEST_F(GameServerTest, DoesNothingTwice) {
    TestClient client(game.Port(), "anna");
    Run(50, client);
    for (int i = 0; i < 3; ++i) client.Ask(7, OperationCode::SetSignature);
    client.Ask(8, OperationCode::SetSignature);
    Run(500, client);
    // The same in a new conversation, as after the server asked to start over.
    client.SayHello();
    Run(50, client);
    client.Ask(8, OperationCode::SetSignature);
    Run(500, client);
    std::vector<int> counts;
    for (auto& answer : client.heard) counts.push_back(answer.Int32_0);
    EXPECT_EQ(counts, (std::vector{1, 1, 1, 2, 2}));
}

TEST_F(GameServerTest, FollowsAClientToItsNewPort) {
    TestClient client(game.Port(), "anna");
    Run(50, client);
    client.Ask(1, OperationCode::Ping);
    Run(300, client);
    client.MoveToNewPort();
    client.Ask(2, OperationCode::Ping);
    Run(300, client);
    ASSERT_EQ(client.heard.size(), 2u);
    game.Push(game.world.PlayerOf("anna"), {.Int32_0 = 5});
    Run(300, client);
    ASSERT_EQ(client.heard.size(), 3u);
    EXPECT_EQ(client.heard[2].SerialNumber, 0u);
    EXPECT_EQ(client.heard[2].Int32_0, 5);
    EXPECT_NE(client.heard[2].Time, engine::DateTime());
}

TEST_F(GameServerTest, AnswersADoubledHelloWithTheSameConversation) {
    TestClient client(game.Port(), "anna");
    Run(50, client);
    std::string first = client.welcome;
    client.socket.Send(client.hello);
    Run(50, client);
    EXPECT_EQ(client.welcome, first);
    client.SayHello();
    Run(50, client);
    EXPECT_NE(client.welcome, first);
    EXPECT_EQ(game.Sessions(), 2u);
    client.Ask(1, OperationCode::Login);
    Run(300, client);
    EXPECT_EQ(game.Sessions(), 1u); // the other one is forgotten
    EXPECT_EQ(client.closed, -1);
}

TEST_F(GameServerTest, TellsWhyAClientMayNotStay) {
    auto closedWith = [&](std::string token) {
        TestClient client(game.Port(), std::move(token));
        Run(50, client);
        return client.kcp ? -1 : client.closed;
    };
    EXPECT_EQ(closedWith(""), 18);
    game.world.PlayerOf("berta").refused = Commands::CmdFreeze;
    EXPECT_EQ(closedWith("berta"), 9);
    game.world.closed = Commands::CmdMaintain;
    EXPECT_EQ(closedWith("anna"), 16);
    game.world.closed = Commands::CmdNOP;

    TestClient first(game.Port(), "anna"), second(game.Port(), "anna");
    Run(50, first, second);
    first.Ask(1, OperationCode::Login);
    Run(300, first, second);
    second.Ask(1, OperationCode::Login);
    Run(300, first, second);
    EXPECT_EQ(first.closed, 7);
    EXPECT_EQ(second.closed, -1);

    second.Ask(2, OperationCode::TalentReset); // ends the very conversation it came on
    Run(300, first, second);
    EXPECT_EQ(second.closed, 9);
    EXPECT_EQ(game.Sessions(), 0u);

    second.closed = -1;
    second.Ask(3, OperationCode::Ping);
    Run(300, second);
    EXPECT_EQ(second.closed, 9); // it had not heard
    second.closed = -1;
    Run(60000);
    Run(6000, second);
    EXPECT_EQ(second.closed, 8); // a conversation that nobody remembers starts over
}

TEST_F(GameServerTest, RubbishCostsOneLogLine) {
    TestClient client(game.Port(), "anna");
    Run(50, client);
    std::string segment = "12345678901234567890123456789012345";
    std::memcpy(segment.data(), &client.kcp->Conv, 8);
    for (const std::string& datagram :
         {std::string("x"), std::string(8, '\0'), std::string(24, '\0'), std::string(1400, 'x'), segment}) {
        for (int i = 0; i < 20; ++i) client.socket.Send(datagram);
        Run(20, client);
    }
    client.kcp->Send("neither encrypted nor a request");
    client.kcp->Send(std::string(1, char(131)) + std::string(64, 'x'));
    client.Ask(0, OperationCode::Login);
    Run(500, client);
    EXPECT_EQ(log.Count(LogLevel::Warning) + log.Count(LogLevel::Error) + log.Count(LogLevel::Exception), 1);
    client.Ask(1, OperationCode::Login); // and it is still served
    Run(500, client);
    EXPECT_EQ(client.heard.size(), 1u);
}

TEST_F(GameServerTest, ALocalGameGoesOnTomorrow) {
    std::string file = std::string(SCRATCH_DIR) + "/players.json";
    engine::CreateFolder(SCRATCH_DIR);
    engine::DeleteFile(file);
    game.Close();
    for (int day = 1; day <= 2; ++day) {
        ASSERT_EQ(game.Open({.port = 0, .state = file}), "");
        TestClient client(game.Port(), "a secret token");
        Run(50, client);
        if (day == 1)
            game.world.PlayerOf("a secret token").state.Heros[80] =
                engine::New<Tolvan::W5::Common::ProtoHero>({.Id = 80, .Armor = "x\"1"});
        client.Ask(7, OperationCode::SetSignature); // it comes again on the second day
        client.Ask(8, OperationCode::Login);
        Run(500, client);
        ASSERT_EQ(client.heard.size(), 2u);
        EXPECT_EQ(client.heard[0].Int32_0, 1);
        EXPECT_EQ(client.heard[1].Heros.at(80)->Armor, "x\"1");
        game.Close();
    }
    std::string text;
    ASSERT_TRUE(engine::ReadFile(file, text));
    EXPECT_EQ(text.find("a secret token"), std::string::npos);

    for (std::string foreign : {"{\"words\": 1}", "[]", "{\"players\": {"}) { // never written over
        engine::WriteFile(file, foreign);
        EXPECT_NE(game.Open({.port = 0, .state = file}), "");
        game.Close();
        ASSERT_TRUE(engine::ReadFile(file, text));
        EXPECT_EQ(text, foreign);
    }
}
