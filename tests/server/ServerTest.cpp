#include "server/Server.h"

#include "engine/base/Strings.h"
#include "engine/io/Files.h"
#include "game/config/rows/ShopRows.h"
#include "game/net/wire/OperationCode.h"
#include "server/Inbox.h"
#include "tests/server/TestClient.h"

#include <chrono>
#include <cstring>
#include <filesystem>
#include <gtest/gtest.h>
#include <httplib.h>
#include <netinet/in.h>
#include <optional>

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
        for (const uint32_t idle = now() + 300; now() < idle; client.socket.Readable(5)) client.Step(now());
        size_t players = 0;
        server.With([&](server::GameServer& game) { // as a web call does
            players = game.world.Count();
            game.Push(*game.world.Players().begin()->second, {.Int32_0 = 5});
        });
        EXPECT_EQ(players, 1u);
        while (client.heard.size() < 2 && now() < 5000) client.socket.Readable(5), client.Step(now());
        EXPECT_EQ(client.heard.size(), 2u);

        server::Server second;
        EXPECT_NE(second.Start({.port = server.Port()}), ""); // taken
        server.Stop();
    }
}

TEST(Server, WhoComesInBeforeItsFirstStepStays) {
    server::Server server;
    ASSERT_EQ(server.Start({.port = 0}), "");
    server.With([](server::GameServer& game) { game.LetIn("anna", "127.0.0.1"); });
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    server.With([](server::GameServer& game) { EXPECT_EQ(game.world.Count(), 1u); });
}

static engine::UdpPeer LocalPeer(int port) {
    const sockaddr_in address{AF_INET, htons(uint16_t(port)), {htonl(INADDR_LOOPBACK)}, {}};
    engine::UdpPeer peer{.size = sizeof address};
    std::memcpy(peer.bytes.data(), &address, sizeof address);
    return peer;
}

TEST(Server, HearsAPlayerWhoComesWhileItIsBusyAndAStrangerSends) {
    server::Server server;
    ASSERT_EQ(server.Start({.port = 0}), "");
    engine::UdpSocket stranger;
    ASSERT_EQ(stranger.Bind("127.0.0.2", 0), 0);
    const engine::UdpPeer to = LocalPeer(server.Port());

    std::optional<TestClient> player;
    server.With([&](server::GameServer&) {
        for (int i = 0; i < 20'000; ++i) stranger.Send(std::string(24, 'x'), &to); // more than any socket keeps
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        player.emplace(server.Port(), "anna"); // says hello once
    });
    EXPECT_TRUE(player->socket.Readable(5000));
}

TEST(Inbox, SeveralStrangersLeaveAPlayerRoomAndTurns) {
    engine::UdpSocket here, player;
    ASSERT_EQ(here.Bind("127.0.0.1", 0), 0);
    ASSERT_EQ(player.Bind("127.0.0.2", 0), 0);
    std::array<engine::UdpSocket, 8> strangers;
    for (size_t i = 0; i < strangers.size(); ++i)
        ASSERT_EQ(strangers[i].Bind("127.0.0." + std::to_string(i + 3), 0), 0);
    const engine::UdpPeer to = LocalPeer(here.Port());
    server::Inbox inbox(here);
    inbox.StartThread();
    for (size_t i = 0; i < 16'000; ++i) { // more than it keeps
        strangers[i % strangers.size()].Send("x", &to);
        while (i % 100 == 0 && here.Readable()) std::this_thread::yield(); // or the socket would lose some
    }
    for (const char* bytes : {"first ", "second "}) player.Send(bytes, &to);
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    std::string heard;
    for (size_t i = 0; i < 2 * (strangers.size() + 1); ++i)
        if (const auto next = inbox.Next(); next && next->bytes != "x") heard += next->bytes;
    EXPECT_EQ(heard, "first second ");
}

TEST(Server, SaysWhatKeepsItFromStarting) {
    server::Server first, second;
    EXPECT_NE(
        first.Start({.port = 0, .content = "contnet"}).find("the tables in the content folder contnet are missing"),
        std::string::npos);
    ASSERT_EQ(first.Start({.port = 0}), "");
    const std::string& address = first.WebAddress();
    const int taken = engine::ToInt(address.substr(address.rfind(':') + 1));
    EXPECT_NE(second.Start({.port = 0, .webPort = taken}).find("already in use"), std::string::npos);
}

TEST(Server, LivesByTheTablesOfTheUpdateThatItOffers) {
    const std::string folder = SCRATCH_DIR "/updated", table = folder + "/tables/RechargeRecord.json";
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder + "/AssetBundles/Linux");
    std::filesystem::copy(SOURCE_DIR "/content/tables", folder + "/tables");
    const auto offer = [&](const std::string& version) {
        engine::WriteFile(folder + "/AssetBundles/Linux/AssetBundleInfoFile.json", R"({"Verion": ")" + version + "\"}");
    };
    offer("1.0.0");
    server::Server server;
    ASSERT_EQ(server.Start({.port = 0, .content = folder, .bundles = folder}), "");
    const auto crystals = [&] {
        httplib::Client(server.WebAddress()).Get("/ain1");
        int quantity = 0;
        server.With(
            [&](auto& game) { quantity = game.world.tables.template TryGet<RechargeData>(52000001)->quantity; });
        return quantity;
    };
    EXPECT_EQ(crystals(), 60);
    std::string text;
    ASSERT_TRUE(engine::ReadFile(table, text));
    engine::WriteFile(table, engine::Replace(text, R"("quantity": 60,)", R"("quantity": 61,)"));
    EXPECT_EQ(crystals(), 60);
    offer("1.0.1");
    EXPECT_EQ(crystals(), 61);
    engine::WriteFile(table, "[{");
    offer("1.0.2");
    EXPECT_EQ(crystals(), 61);
    server.Stop(); // whoever came in without that table would lose what it lists
    EXPECT_NE(server.Start({.port = 0, .content = folder}), "");
}

TEST(Options, AreReadOrRefused) {
    server::ServerOptions options;
    EXPECT_EQ(options.Read({"--port", "9000", "--state", "players.db", "--listen", "::1", "--content", "set"}), "");
    EXPECT_EQ(options.port, 9000);
    EXPECT_EQ(options.state, "players.db");
    EXPECT_EQ(options.listen, "::1");
    EXPECT_EQ(options.content, "set");
    std::vector<std::string> wrong[] = {{"--port"},
                                        {"--port", "x"},
                                        {"--port", "65536"},
                                        {"--port", "-1"},
                                        {"--listen", "everywhere"},
                                        {"--web-listen", "everywhere"},
                                        {"--state"},
                                        {"-p", "1"}};
    for (auto& arguments : wrong) EXPECT_NE(server::ServerOptions().Read(arguments), "") << arguments[0];
}
