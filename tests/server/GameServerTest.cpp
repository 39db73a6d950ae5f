#include "tests/server/GameServerTest.h"

#include "game/net/transport/Bytes.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/Operation.h"

using namespace server;
using engine::LogLevel;
using Tolvan::W5::Common::OperationCode;

// Operations of the test's own, on codes that no screen sends.
OPERATION(SetSignature) { // counts how often it was done
    player.state.Int32_4 += 1;
    answer.Int32_0 = player.state.Int32_4;
    answer.S_0 = engine::SecureRandom(size_t(request.Int32_0)); // nothing that could be packed
    return ErrorCode::OK;
}
OPERATION(TalentReset) {
    server.Dismiss(player, Commands::CmdFreeze);
    return ErrorCode::OK;
}
OPERATION(ItemUse) { throw std::runtime_error("broken on purpose"); }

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

// A client sends no other request until it has its answer.
TEST_F(GameServerTest, ARequestWhoseAnswerIsTooLongIsRefused) {
    TestClient client(game.Port(), "anna");
    Run(50, client);
    client.Send({.SerialNumber = 1, .OpCode = OperationCode::SetSignature, .Int32_0 = 400'000});
    client.Ask(2, OperationCode::SetSignature);
    Run(500, client);
    std::vector<std::pair<int, int>> answers;
    for (auto& answer : client.heard) answers.emplace_back(answer.ReturnCode, answer.Int32_0);
    EXPECT_EQ(answers, (std::vector<std::pair<int, int>>{{ErrorCode::ServerError, 0}, {0, 1}})); // it did nothing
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

TEST_F(GameServerTest, TellsApartTwoSessionsThatCountThroughTheSameNumbers) {
    const auto noon = engine::DateTime::Of(2024, 1, 1, 12, 0, 0);
    std::vector<int> counts;
    for (auto began : {noon, noon.AddSeconds(0.002)}) {
        TestClient client(game.Port(), "anna");
        Run(50, client);
        for (int i = 0; i < 2; ++i)
            client.Send({.SerialNumber = 7, .OpCode = OperationCode::SetSignature, .Time = began});
        Run(500, client);
        for (auto& answer : client.heard) counts.push_back(answer.Int32_0);
    }
    EXPECT_EQ(counts, (std::vector{1, 1, 2, 2}));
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
    Run(31'000, client);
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

    second.Ask(2, OperationCode::TalentReset); // ends the very conversation that it came on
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

TEST_F(GameServerTest, WhoGetsAPortOfTheGatewayDoesNotHearWhatIsMeantForTheOneBefore) {
    TestClient asleep(game.Port(), "anna"), neighbour(game.Port(), "berta");
    Run(50, asleep, neighbour);
    for (TestClient* client : {&asleep, &neighbour}) client->Ask(1, OperationCode::Login);
    Run(300, asleep, neighbour);
    neighbour.socket = std::move(asleep.socket);
    neighbour.Ask(2, OperationCode::Ping);
    Run(300, neighbour);
    TestClient again(game.Port(), "anna");
    Run(50, again, neighbour);
    again.Ask(1, OperationCode::Login);
    Run(300, again, neighbour);
    EXPECT_EQ(game.Sessions(), 2u);
    EXPECT_EQ(neighbour.closed, -1);
}

TEST_F(GameServerTest, ADeviceThatWasOutOfReachDoesNotTakeThePlayerBackByItself) {
    const auto noon = engine::DateTime::Of(2024, 1, 1, 12, 0, 0);
    game.world.PlayerOf("anna");
    TestClient first(game.Port(), "anna"), second(game.Port(), "anna");
    const auto logIn = [&](TestClient& client, engine::DateTime began) {
        client.SayHello();
        Run(50, first, second);
        client.Send({.SerialNumber = 1, .OpCode = OperationCode::Login, .Time = began});
        Run(300, first, second);
    };
    logIn(first, noon);
    Run(200'000); // its conversation is forgotten
    logIn(second, noon.AddSeconds(60));
    logIn(first, noon);
    EXPECT_EQ(first.closed, 7);
    EXPECT_EQ(second.closed, -1);
    logIn(second, noon.AddSeconds(60)); // as after the server asked to start over
    EXPECT_EQ(second.closed, -1);
    logIn(first, noon.AddSeconds(120)); // its player has come back to it
    EXPECT_EQ(second.closed, 7);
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

TEST_F(GameServerTest, MessagesWithoutAnEndTakeBoundedRoom) {
    game.limits.buffered = 300'000;
    TestClient honest(game.Port(), "anna");
    Run(50, honest);
    honest.Send({.SerialNumber = 1, .OpCode = OperationCode::SetSignature, .Int32_0 = 60'000});
    honest.kcp->Update(uint32_t(now) + 1000);
    Run(20); // its answer is under way, and longer than what any other holds
    auto sendPieces = [&](TestClient& client, uint32_t count, size_t rubbish = 0) {
        for (uint32_t number = 0; number < count; ++number) {
            using Tolvan::W5::Net::Put;
            std::string segment;
            Put(segment, client.kcp->Conv);
            Put(segment, uint8_t(TestClient::KCP::IKCP_CMD_PUSH));
            Put(segment, uint8_t(255 - number));
            Put(segment, uint16_t(32));
            for (uint32_t field : {0u, number, 0u, 1300u}) Put(segment, field);
            game.Receive(segment + std::string(1300 + rubbish, 'x'), {});
        }
        Run(10);
        EXPECT_LE(game.Buffered(), game.limits.buffered);
    };
    for (const size_t rubbish : {0, 30}) { // after the piece, in the same datagram
        TestClient greedy(game.Port(), "greedy");
        Run(20, greedy);
        sendPieces(greedy, 60, rubbish);
        EXPECT_EQ(game.Sessions(), 1u) << rubbish;
    }

    for (int i = 0; i < 40; ++i) {
        TestClient modest(game.Port(), "one of many");
        Run(20, modest);
        sendPieces(modest, 30);
    }
    EXPECT_LT(game.Sessions(), 10u);
    honest.Ask(2, OperationCode::Login);
    Run(3000, honest);
    EXPECT_EQ(honest.heard.size(), 2u);
    EXPECT_EQ(honest.closed, -1);
}

TEST_F(GameServerTest, OnlyWhoeverHoldsSomethingMakesRoom) {
    TestClient silent(game.Port(), "anna"), newcomer(game.Port(), "berta");
    Run(50, silent, newcomer);
    game.limits.buffered = 30'000;
    silent.Send({.SerialNumber = 1, .OpCode = OperationCode::SetSignature, .Int32_0 = 60'000});
    silent.kcp->Update(uint32_t(now) + 1000);
    Run(20);
    EXPECT_EQ(game.Sessions(), 1u);
    newcomer.Ask(1, OperationCode::Login);
    Run(500, newcomer);
    EXPECT_EQ(newcomer.heard.size(), 1u);
}

TEST_F(GameServerTest, WhatOneAddressHoldsThrowsOutNobodyElse) {
    if (engine::UdpSocket().Bind("::1", 0) != 0) GTEST_SKIP() << "This machine has no IPv6.";
    game.Close();
    ASSERT_EQ(game.Open({.port = 0, .listen = "::"}), "");
    game.limits.buffered = 300'000;
    TestClient honest(game.Port(), "anna");
    honest.socket.Connect("::1", game.Port());
    honest.SayHello();
    Run(50, honest);
    honest.Send({.SerialNumber = 1, .OpCode = OperationCode::SetSignature, .Int32_0 = 60'000});
    honest.kcp->Update(uint32_t(now) + 1000);
    Run(20); // its answer is under way, and longer than what any other holds
    std::vector<std::unique_ptr<TestClient>> accounts;
    for (int i = 0; i < 12; ++i) {
        auto& one =
            *accounts.emplace_back(std::make_unique<TestClient>(game.Port(), "one of many " + std::to_string(i)));
        Run(20, one);
        one.Send({.SerialNumber = 1, .OpCode = OperationCode::SetSignature, .Int32_0 = 40'000});
        one.kcp->Update(uint32_t(now) + 1000);
        Run(20);
    }
    EXPECT_LT(game.Sessions(), 10u);
    Run(3000, honest);
    EXPECT_EQ(honest.heard.size(), 1u);
    EXPECT_EQ(honest.closed, -1);
}

TEST_F(GameServerTest, BareHellosMakeRoomForANewcomer) {
    game.limits.sessions = 5;
    TestClient early(game.Port(), "anna");
    Run(50, early);
    early.Ask(1, OperationCode::Login);
    Run(300, early);
    TestClient noise(game.Port(), "noise");
    for (int i = 0; i < 30; ++i) noise.SayHello();
    TestClient late(game.Port(), "berta");
    for (int i = 0; i < 3; ++i) noise.SayHello();
    Run(50, late);
    ASSERT_TRUE(late.kcp);
    late.Ask(1, OperationCode::Login);
    early.Ask(2, OperationCode::Ping);
    Run(300, early, late);
    EXPECT_EQ(late.heard.size(), 1u);
    EXPECT_EQ(early.heard.size(), 2u);
    EXPECT_EQ(game.Sessions(), 5u);
}

TEST_F(GameServerTest, WhoeverLogsInWithoutEndKeepsNobodyOut) {
    game.limits.sessions = 5;
    TestClient restless(game.Port(), "anna");
    for (uint32_t i = 1; i <= 10; ++i) {
        restless.SayHello();
        Run(50, restless);
        restless.Ask(i, OperationCode::Login);
        Run(300, restless);
    }
    EXPECT_EQ(restless.heard.size(), 10u);
    TestClient late(game.Port(), "berta");
    Run(50, late);
    EXPECT_TRUE(late.kcp);
}

TEST_F(GameServerTest, StrangersWhoChangeWithoutEndDrownOutNobodysAnswers) {
    TestClient player(game.Port(), "bert");
    Run(50, player);
    player.Ask(1, OperationCode::Login);
    Run(500, player);
    const int64_t id = game.world.PlayerOf("bert").state.User->Id;
    std::deque<TestClient> strangers;
    for (int i = 0; i < 10; ++i) {
        TestClient& one = strangers.emplace_back(game.Port(), std::to_string(i));
        Run(50, one);
        one.Send({.SerialNumber = 1, .OpCode = OperationCode::FriendRequest, .Int64_0 = id});
        Run(300, one);
    }
    Run(1500, player);
    player.heard.clear();
    for (uint32_t serial = 2; serial < 100; ++serial) {
        for (TestClient& one : strangers) {
            one.Ask(serial, OperationCode::Login);
            one.Step(uint32_t(now));
        }
        Run(30, player);
    }
    ASSERT_FALSE(player.heard.empty());
    EXPECT_LT(player.heard.size(), 6u); // in three seconds
    EXPECT_EQ(player.heard.back().Friends.size(), strangers.size());
}

TEST_F(GameServerTest, NobodyWaitsForAllThatOthersAsk) {
    std::deque<TestClient> restless;
    for (const char* name : {"1", "2", "3", "4", "5", "6"}) restless.emplace_back(game.Port(), name);
    TestClient honest(game.Port(), "anna");
    for (auto& client : restless) Run(20, client);
    Run(20, honest);
    now += 200; // so that all that they ask leaves at once
    for (auto& client : restless) {
        for (uint32_t serial = 1; serial <= 30; ++serial) client.Ask(serial, OperationCode::SetSignature);
        client.Step(now);
    }
    honest.Ask(1, OperationCode::Login);
    honest.Step(now);
    while (honest.heard.empty()) {
        game.Step(now);
        honest.Step(now);
    }
    int answered = 0;
    for (auto& [key, player] : game.world.Players()) answered += player->state.Int32_4;
    EXPECT_LT(answered, 120); // of 180
    for (auto& client : restless) Run(500, client);
    for (auto& client : restless) EXPECT_EQ(client.heard.size(), 30u);
}

// A stranger may sit in the same school.
TEST_F(GameServerTest, BehindOneAddressWhoeverAsksForLittleIsAnsweredFirst) {
    std::deque<TestClient> restless;
    for (int i = 0; i < 200; ++i) restless.emplace_back(game.Port(), std::to_string(i));
    TestClient honest(game.Port(), "anna");
    const auto step = [&](uint64_t milliseconds) {
        game.Step(now += milliseconds);
        for (TestClient& client : restless) client.Step(uint32_t(now));
        honest.Step(uint32_t(now));
    };
    for (int i = 0; i < 10; ++i) step(10);
    for (uint32_t serial = 1; serial <= 5; ++serial)
        for (TestClient& client : restless) client.Ask(serial, OperationCode::SetSignature);
    while (std::ranges::any_of(restless, [](TestClient& client) { return client.heard.empty(); })) step(10);
    honest.Ask(1, OperationCode::Login);
    step(200); // sends it
    int steps = 0;
    for (; honest.heard.empty() && steps < 100; ++steps) step(20);
    EXPECT_LT(steps, 4);
}

TEST_F(GameServerTest, BehindOneAddressNobodyWaitsForAllNewConversations) {
    uint32_t serial = 0;
    game.world.PlayerOf("anna");
    for (const int64_t names : {40, 1'000'000}) { // that a stranger uses, one after the other
        TestClient honest(game.Port(), "anna");
        Run(50, honest);
        for (int i = 0; i < 5; ++i) honest.Ask(++serial, OperationCode::SetSignature);
        int64_t asked = 0;
        while (honest.heard.size() < 5 && asked < 4000) {
            std::deque<TestClient> restless;
            for (int i = 0; i < 40; ++i) restless.emplace_back(game.Port(), std::to_string((asked + i) % names));
            game.Step(now += 10);
            for (TestClient& client : restless) {
                client.Step(uint32_t(now));
                client.Send({.SerialNumber = 1, .OpCode = OperationCode::SetSignature, .Time = {++asked}});
                client.Step(uint32_t(now + 200)); // sends it
            }
            honest.Step(uint32_t(now));
        }
        EXPECT_LT(asked, 2000) << names;
    }
}

TEST_F(GameServerTest, NobodyWaitsForConversationsThatAreForgotten) {
    game.limits.sessions = 70;
    std::deque<TestClient> players;
    for (int i = 0; i < 40; ++i) {
        game.world.PlayerOf(std::to_string(i));
        players.emplace_back(game.Port(), std::to_string(i));
    }
    uint32_t serial = 0;
    const auto step = [&] { // in which they ask for more than it can answer
        game.Step(now += 200);
        for (TestClient& client : players) {
            client.Step(uint32_t(now));
            client.Ask(++serial, OperationCode::SetSignature);
        }
    };
    for (int i = 0; i < 5; ++i) step();
    for (int i = 0; i < 1000; i += 20) {
        std::deque<TestClient> strangers;
        for (int j = i; j < i + 20; ++j) strangers.emplace_back(game.Port(), "new " + std::to_string(j));
        step();
        for (TestClient& client : strangers) {
            client.Step(uint32_t(now));
            client.Ask(1, OperationCode::SetSignature);
            client.Step(uint32_t(now + 200)); // sends it
        }
    }
    TestClient newcomer(game.Port(), "anna");
    step();
    newcomer.Step(uint32_t(now));
    newcomer.Ask(1, OperationCode::Login);
    const auto& answers = players[0].heard;
    for (const size_t most = answers.size() + 700; newcomer.heard.empty() && answers.size() < most;) {
        step();
        newcomer.Step(uint32_t(now));
    }
    EXPECT_EQ(newcomer.heard.size(), 1u);
}

TEST_F(GameServerTest, GoesByAClockThatATestSets) {
    const auto noon = engine::DateTime::Of(2031, 5, 6, 12);
    game.world.clock.Set(noon);
    game.world.clock.Advance(90);
    TestClient client(game.Port(), "anna");
    Run(50, client);
    client.Ask(1, OperationCode::Ping);
    Run(300, client);
    EXPECT_EQ(client.heard.at(0).Time, noon.AddSeconds(90));
}

TEST_F(GameServerTest, WhoOnlyLooksInIsNotKept) {
    game.limits.newcomers = 3;
    std::deque<TestClient> clients;
    for (const char* token : {"anna", "berta", "carla", "dora"}) clients.emplace_back(game.Port(), token);
    auto [anna, berta, carla, dora] = std::tie(clients[0], clients[1], clients[2], clients[3]);
    Run(50, anna, berta, carla, dora);
    for (TestClient& client : clients) client.Ask(1, OperationCode::Login), Run(220, client);
    EXPECT_EQ(game.world.Count(), 3u);
    ASSERT_EQ(dora.heard.size(), 1u);
    EXPECT_EQ(dora.heard[0].ReturnCode, ErrorCode::WaitAMoment); // too many from her address
    berta.Ask(2, OperationCode::SetSignature);
    Run(500, anna, berta, carla, dora);

    Run(1000);
    dora.SayHello();
    Run(50, dora);
    dora.Ask(2, OperationCode::Login);
    Run(500, dora);
    ASSERT_EQ(dora.heard.size(), 2u);
    EXPECT_EQ(dora.heard[1].ReturnCode, 0);
    EXPECT_EQ(game.world.Count(), 4u);
    Run(200'000);
    EXPECT_EQ(game.world.Count(), 1u);
    Player& kept = game.world.PlayerOf("berta");
    EXPECT_EQ(kept.state.Int32_4, 1);
    EXPECT_EQ(log.Count(LogLevel::Information), 2); // the host is told about nobody else
    EXPECT_TRUE(log.Contains(engine::Format("Player {0} has left", kept.state.User->Id)));
}

TEST_F(GameServerTest, AFailingOperationIsToldOnceAnHour) {
    for (const int told : {1, 2}) {
        TestClient client(game.Port(), "anna");
        Run(50, client);
        for (const uint32_t serial : {1, 2, 3}) client.Ask(serial, OperationCode::ItemUse);
        Run(500, client);
        EXPECT_EQ(client.heard.size(), 3u);
        EXPECT_EQ(log.Count(LogLevel::Exception), told);
        now += 3'600'000;
    }
    EXPECT_TRUE(log.Contains("ItemUse of player"));
}

TEST_F(GameServerTest, AfterAQuietMonthOrTwoASchoolIsStillLetIn) {
    int player = 0;
    for (const uint64_t quietDays : {0, 30, 43, 50, 1000}) {
        now += quietDays * 86'400'000;
        Run(10);
        for (int pupil = 0; pupil < 250; ++pupil)
            ASSERT_TRUE(game.LetIn(std::to_string(++player), "192.0.2.1")) << quietDays;
    }
}

TEST_F(GameServerTest, NobodyFillsTheServerWithPlayersInAFewDays) {
    int players = 0;
    for (int second = 0; second < 2 * 86'400; ++second) {
        game.Step(now += 1000);
        players += game.LetIn(std::to_string(second), "192.0.2.1") != nullptr;
    }
    EXPECT_LT(players, 15'000);
}

TEST_F(GameServerTest, NewcomersFromOneHouseholdAreFew) {
    game.limits.newcomers = 1;
    int player = 0;
    for (auto [address, comesIn] : {std::pair("2001:db8::1", true),
                                    {"2001:db8::2:3:4:5", false},
                                    {"2001:db8:0:ff::1", false},
                                    {"2001:db8:0:100::1", true},
                                    {"fe80::1%eth0", true},
                                    {"fe80::2%eth0", false},
                                    {"192.0.2.1", true},
                                    {"::ffff:192.0.2.2", true},
                                    {"192.0.2.2", false}, // the same, as the web API names it
                                    {"::ffff:192.0.2.3", true},
                                    {"192.0.2.1", false}})
        EXPECT_EQ(game.LetIn(std::to_string(++player), address) != nullptr, comesIn) << address;
}

// IPv6 guarantees no more than 1280 bytes, of which 48 are headers.
TEST_F(GameServerTest, ALongAnswerComesInPiecesThatEveryLineTakes) {
    TestClient client(game.Port(), "anna");
    Run(50, client);
    client.Send({.SerialNumber = 1, .OpCode = OperationCode::SetSignature, .Int32_0 = 5000});
    client.kcp->Update(now + 1000);
    int longest = 0;
    for (int step = 0; step < 100; ++step) {
        Run(10);
        char bytes[1500];
        for (int error = 0; int size = client.socket.Receive(bytes, sizeof bytes, error);)
            longest = std::max(longest, size);
    }
    EXPECT_EQ(longest, 1232);
}

// Whoever knows a conversation can pretend to be at any address.
TEST_F(GameServerTest, AnAnswerThatNobodyTakesIsSentFiveTimes) {
    TestClient client(game.Port(), "anna");
    Run(50, client);
    client.Send({.SerialNumber = 1, .OpCode = OperationCode::SetSignature, .Int32_0 = 5000});
    client.kcp->Update(now + 1000);
    std::map<uint32_t, int> sent; // by the segment's number
    auto listen = [&](uint32_t milliseconds) {
        for (uint32_t end = now + milliseconds; now < end;) {
            Run(10);
            char bytes[1500];
            for (int error = 0; int size = client.socket.Receive(bytes, sizeof bytes, error);)
                if (size > 100) ++sent[Tolvan::W5::Net::Get<uint32_t>({bytes, size_t(size)}, 16)];
        }
    };
    listen(100'000);
    ASSERT_FALSE(sent.empty());
    for (auto [number, times] : sent) EXPECT_EQ(times, 5) << number;

    client.Ask(2, OperationCode::Ping); // it is there after all
    Run(1000, client);
    EXPECT_EQ(client.heard.size(), 2u);
}

TEST_F(GameServerTest, AForgedOrLateAcknowledgementDoesNotDelayWhatGotLost) {
    for (uint32_t age : {20'000, 7'000}) { // milliseconds since what it acknowledges was sent
        TestClient client(game.Port(), "anna");
        Run(20'000, client);
        std::string forged;
        TestClient::KCP::EncodeSegment(
            forged,
            {.conv = client.kcp->Conv, .cmd = TestClient::KCP::IKCP_CMD_ACK, .wnd = 256, .ts = uint32_t(now) - age});
        client.socket.Send(forged);
        client.Ask(1, OperationCode::Login);
        client.kcp->Flush();
        Run(1000);
        int copies = 0;
        char bytes[1500];
        for (int error = 0; int size = client.socket.Receive(bytes, sizeof bytes, error);) copies += size > 60;
        EXPECT_GT(copies, 1) << age;
    }
}
