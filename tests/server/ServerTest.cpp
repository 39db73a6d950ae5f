#include "server/Server.h"

#include "game/net/wire/OperationCode.h"
#include "tests/server/TestClient.h"

#include <chrono>
#include <gtest/gtest.h>

TEST(Server, RunsByItselfUntilItIsStopped) {
    server::Server server;
    for (int run = 0; run < 2; ++run) {
        ASSERT_EQ(server.Start({.port = 0}), "");
        TestClient client(server.Port(), "anna");
        auto start = std::chrono::steady_clock::now();
        auto now = [&] { return uint32_t((std::chrono::steady_clock::now() - start) / std::chrono::milliseconds(1)); };
        for (bool asked = false; client.heard.empty() && now() < 5000; client.socket.Readable(5)) {
            client.Step(now());
            if (client.kcp && !std::exchange(asked, true)) client.Ask(1, TestClient::OperationCode::Login);
        }
        EXPECT_EQ(client.heard.size(), 1u);
        size_t players = 0;
        server.With([&](server::GameServer& game) { players = game.world.Count(); });
        EXPECT_EQ(players, 1u);

        server::Server second;
        EXPECT_NE(second.Start({.port = server.Port()}), ""); // taken
        server.Stop();
    }
}

TEST(Options, AreReadOrRefused) {
    server::ServerOptions options;
    EXPECT_EQ(options.Read({"--port", "9000", "--state", "players.db", "--listen", "::1", "--content", "set"}), "");
    EXPECT_EQ(options.port, 9000);
    EXPECT_EQ(options.state, "players.db");
    EXPECT_EQ(options.listen, "::1");
    EXPECT_EQ(options.content, "set");
    std::vector<std::string> wrong[] = {
        {"--port"},  {"--port", "x"}, {"--port", "65536"}, {"--port", "-1"}, {"--listen", "everywhere"},
        {"--state"}, {"-p", "1"}};
    for (auto& arguments : wrong) EXPECT_NE(server::ServerOptions().Read(arguments), "") << arguments[0];
}
