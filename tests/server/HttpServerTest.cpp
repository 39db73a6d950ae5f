// Visitors of the web API who send slowly, for ever, or too much.
#include "game/net/wire/ErrorCode.h"
#include "tests/server/GameServerTest.h"

#include "engine/io/Codec.h"
#include "engine/io/Files.h"
#include "server/web/WebServer.h"

#include <httplib.h>
#include <netinet/tcp.h>

namespace {

struct HttpServerTest : GameServerTest {
    server::FairLock lock;
    server::WebServer web{game, lock};
    std::vector<int> sockets;

    void SetUp() override {
        GameServerTest::SetUp();
        ASSERT_EQ(web.Open({}), "");
    }
    ~HttpServerTest() override {
        for (int one : sockets) ::close(one);
    }
    int Connected(bool reads = true) {
        sockaddr_in to{.sin_family = AF_INET,
                       .sin_port = htons(uint16_t(std::stoi(web.Address().substr(web.Address().rfind(':') + 1)))),
                       .sin_addr = {htonl(INADDR_LOOPBACK)}};
        const int made = sockets.emplace_back(::socket(AF_INET, SOCK_STREAM, 0));
        const timeval patience{.tv_sec = 30};
        ::setsockopt(made, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        const int little = 536; // then the system takes hardly anything in advance
        if (!reads) ::setsockopt(made, SOL_SOCKET, SO_RCVBUF, &little, sizeof little);
        if (!reads) ::setsockopt(made, IPPROTO_TCP, TCP_MAXSEG, &little, sizeof little);
        EXPECT_EQ(::connect(made, reinterpret_cast<sockaddr*>(&to), sizeof to), 0);
        return made;
    }
    static bool Send(int socket, const std::string& bytes) {
        return ::send(socket, bytes.data(), bytes.size(), MSG_NOSIGNAL) == ssize_t(bytes.size());
    }
    bool Answers() {
        httplib::Client client(web.Address());
        client.set_read_timeout(4); // a slow sender is waited for longer
        const auto reply = client.Get("/ping");
        return reply && reply->body == "pong";
    }
};

} // namespace

TEST_F(HttpServerTest, ARequestWithoutAnEndIsCutOff) {
    const std::string endless[] = {
        "GET /ping HTTP/1.1\r\n",                                                  // headers
        "GET /",                                                                   // its first line
        "POST /api/API_GIFT HTTP/1.1\r\nTransfer-Encoding: chunked\r\n\r\n",       // the length of a piece
        "POST /api/API_GIFT HTTP/1.1\r\nContent-Length: 9000000000000000\r\n\r\n", // the form
    };
    for (const std::string& start : endless) {
        const int socket = Connected();
        const std::string more = start.ends_with("1.1\r\n") ? "Name: text\r\n" : "0000000000";
        std::string bytes;
        while (bytes.size() < 100'000) bytes += more;
        size_t taken = 0;
        for (bool open = Send(socket, start); open && taken < 100'000'000; taken += bytes.size())
            open = Send(socket, bytes);
        EXPECT_LT(taken, 50'000'000u) << start; // much of it only fills the system's buffers
    }
    EXPECT_TRUE(Answers());
}

TEST_F(HttpServerTest, SlowSendersHoldUpNobody) {
    for (int i = 0; i < 8; ++i) Send(Connected(), "GET /pi");
    EXPECT_TRUE(Answers());
    for (int i = 0; i < 120; ++i) Send(Connected(), "GET /pi");
    EXPECT_TRUE(Answers());
    char byte;
    EXPECT_EQ(::recv(sockets.front(), &byte, 1, 0), 0); // the first has made room
    EXPECT_TRUE(Send(sockets.back(), "ng HTTP/1.1\r\n\r\n"));
    EXPECT_EQ(::recv(sockets.back(), &byte, 1, 0), 1); // the last is still heard
}

// Newcomers are counted by it.
TEST_F(HttpServerTest, BehindAProxyTheCallerIsWhomTheProxyHasHeard) {
    std::string from;
    if (!web.Open({.webListen = "::"}).empty())
        ASSERT_EQ(web.Open({}), ""); // not every machine has both kinds of address
    web.mischief = [&](const server::WebCall& call, auto&) { from = call.from; };
    const std::pair<const char*, const char*> cases[] = {
        {"", "127.0.0.1"},
        {"X-Forwarded-For: 192.0.2.1\r\n", "192.0.2.1"},
        {"X-Forwarded-For: 198.51.100.7, 192.0.2.1\r\n", "192.0.2.1"},
        {"X-Forwarded-For: 198.51.100.7\r\nX-Forwarded-For: 192.0.2.1\r\n", "192.0.2.1"},
    };
    for (auto& [headers, caller] : cases) {
        char byte;
        Send(Connected(), std::string("GET /ping HTTP/1.1\r\n") + headers + "\r\n");
        EXPECT_EQ(::recv(sockets.back(), &byte, 1, 0), 1);
        std::lock_guard guard(lock);
        EXPECT_EQ(from, caller) << headers;
    }
}

TEST_F(HttpServerTest, SlowReadersHoldUpNobody) {
    web.mischief = [](const server::WebCall& call, server::WebReply& reply) {
        if (call.path == "/long") reply = {.body = std::string(200'000, 'x')};
    };
    for (int i = 0; i < 256; ++i) {
        const int one = Connected(false);
        char byte;
        Send(one, "GET /long HTTP/1.1\r\n\r\n");
        EXPECT_EQ(::recv(one, &byte, 1, 0), 1); // and no more
    }
    for (int i = 0; i < 150; ++i) Send(Connected(false), "GET /long HTTP/1.1\r\n\r\n");
    EXPECT_TRUE(Answers()); // at once, though all threads are taken and others wait
}

TEST_F(HttpServerTest, ACallIsNotMadeForWhoeverHasHungUp) {
    int made = 0;
    web.mischief = [&](const server::WebCall& call, server::WebReply&) { made += call.path != "/ping"; };
    {
        std::lock_guard game(lock);
        Send(Connected(), "GET /page/HTML_Term HTTP/1.1\r\n\r\n");
        std::this_thread::sleep_for(std::chrono::milliseconds(100)); // until it waits for the game
        ::close(sockets.back());
        sockets.pop_back();
    }
    EXPECT_TRUE(Answers());
    EXPECT_EQ(made, 0);
}

TEST_F(HttpServerTest, AReaderMayPauseButHoldsUpNoEnd) {
    constexpr size_t size = 10'000'000; // more than the system takes in advance
    web.mischief = [](const server::WebCall&, server::WebReply& reply) { reply = {.body = std::string(size, 'x')}; };
    for (int i = 0; i < 2; ++i) Send(Connected(), "GET /long HTTP/1.1\r\n\r\n");
    std::this_thread::sleep_for(std::chrono::seconds(11));
    size_t got = 0;
    char bytes[4096];
    for (ssize_t count; (count = ::recv(sockets.front(), bytes, sizeof bytes, 0)) > 0;) got += size_t(count);
    EXPECT_GT(got, size);

    const auto start = std::chrono::steady_clock::now();
    web.Close();
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10));
}

TEST_F(HttpServerTest, NoRequestIsSentAFileManyTimesOver) {
    const auto reply = httplib::Client(web.Address()).Get("/ping", {{"Range", "bytes=0-3,0-3,0-3"}});
    EXPECT_TRUE(reply && reply->body == "pong");
}

TEST_F(HttpServerTest, CallsThatFollowEachOtherShareAThread) {
    std::set<pid_t> threads;
    web.mischief = [&](const server::WebCall&, server::WebReply&) { threads.insert(::gettid()); };
    for (int i = 0; i < 50; ++i) EXPECT_TRUE(Answers());
    EXPECT_LT(threads.size(), 25u);
}

TEST_F(HttpServerTest, TheStatisticsLogKeepsOnlyItsOwnFields) {
    const std::string much(100'000, 'x');
    web.Answer({.path = "/w5/stat/log",
                .fields = {{"info", much}, {"more", much}, {"sign", engine::Md5Hex("....." + much + ".")}},
                .base = much});
    ASSERT_EQ(web.statistics.size(), 1u);
    const server::WebCall& kept = web.statistics.back();
    size_t size = kept.base.size();
    for (auto& [field, value] : kept.fields) size += value.size();
    EXPECT_EQ(size, 200u);
}

TEST_F(HttpServerTest, ThePlayersWaitNeitherForFilesNorForSignatures) {
    const std::string folder = SCRATCH_DIR "/offered", bundle = engine::SecureRandom(5'000'000);
    engine::CreateFolder(folder + "/AssetBundles");
    engine::WriteFile(folder + "/AssetBundles/large", bundle);
    std::map<std::string, std::string> fields;
    for (int i = 0; i < 100'000; ++i) fields[std::to_string(i)] = "x";
    web.bundles = folder;
    web.secrets.signKey = "a secret";

    ExpectFree(lock, [&] {
        for (int i = 0; i < 10; ++i) {
            const auto got = httplib::Client(web.Address()).Get("/AssetBundles/large");
            EXPECT_TRUE(got && got->body == bundle);
            EXPECT_EQ(web.Answer({.path = "/api/API_Login", .fields = fields}).body,
                      server::Refusal(Tolvan::W5::Common::ErrorCode::DHMiss));
        }
    });
    EXPECT_TRUE(web.Answer({.path = "/AssetBundles/large"}).body.empty()); // and no visitor holds a whole one
}
