#include "engine/io/UdpSocket.h"

#include <chrono>
#include <gtest/gtest.h>
#include <thread>

using namespace engine;

static bool Arrives(const UdpSocket& socket) {
    for (int i = 0; i < 500 && !socket.Readable(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(2));
    return socket.Readable();
}

TEST(UdpSocket, ClientAndServerTalk) {
    struct {
        std::string listens, address, peer;
    } cases[] = {
        {"127.0.0.1", "127.0.0.1", "127.0.0.1:"},
        {"::1", "::1", "[::1]:"},
        {"0.0.0.0", "127.0.0.2", "127.0.0.1:"}, // one of several addresses, and not the one that the system would take
        {"::", "127.0.0.2", "[::ffff:127.0.0.1]:"},
    };
    for (auto& [listens, address, from] : cases) {
        SCOPED_TRACE(listens);
        UdpSocket server, client;
        if (int error = server.Bind(listens, 0); listens[0] == ':' && error) continue; // a machine without IPv6
        ASSERT_TRUE(server.IsOpen());
        ASSERT_EQ(client.Connect(address, server.Port()), 0);

        char buffer[1400];
        int error = -1;
        EXPECT_FALSE(server.Readable());
        EXPECT_EQ(server.Receive(buffer, sizeof buffer, error), 0); // doesn't wait
        EXPECT_EQ(error, 0);

        EXPECT_EQ(client.Send(std::string(2000, 'x')), 0);
        ASSERT_TRUE(Arrives(server));
        UdpPeer peer;
        EXPECT_EQ(server.Receive(buffer, sizeof buffer, error, &peer), 1400);
        EXPECT_EQ(peer.Text(), from + std::to_string(client.Port()));

        EXPECT_EQ(server.Send("pong", &peer), 0);
        ASSERT_TRUE(Arrives(client));
        EXPECT_EQ(std::string(buffer, size_t(client.Receive(buffer, sizeof buffer, error))), "pong");
    }
}

TEST(UdpSocket, AClosedPortIsAnErrorToReceive) {
    UdpSocket gone, client;
    ASSERT_EQ(gone.Bind("127.0.0.1", 0), 0);
    ASSERT_EQ(client.Connect("127.0.0.1", gone.Port()), 0);
    gone.Close();
    client.Send("hello");
    ASSERT_TRUE(Arrives(client));
    char buffer[16];
    int error = 0;
    EXPECT_EQ(client.Receive(buffer, sizeof buffer, error), 0);
    EXPECT_EQ(UdpSocket::ErrorName(error), "ECONNREFUSED");
}

TEST(UdpSocket, NamesAndAddresses) {
    EXPECT_TRUE(UdpSocket::IsAddress("10.0.0.1"));
    EXPECT_TRUE(UdpSocket::IsAddress("::1"));
    EXPECT_FALSE(UdpSocket::IsAddress("localhost"));
    EXPECT_FALSE(UdpSocket::IsAddress(""));
    EXPECT_FALSE(UdpSocket::Resolve("localhost").empty());
    UdpSocket socket;
    EXPECT_NE(socket.Connect("127.0.0.1", 70000), 0);
    EXPECT_NE(socket.Connect("localhost", 7000), 0); // names must be resolved first
    EXPECT_FALSE(socket.IsOpen());
}
