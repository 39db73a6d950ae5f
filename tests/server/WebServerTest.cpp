// Callers of the web API who are slow or many, send too much, or hang up.
#include "game/net/wire/ErrorCode.h"
#include "tests/NotRoot.h"
#include "tests/server/GameServerTest.h"

#include "engine/io/Codec.h"
#include "engine/io/Files.h"
#include "server/web/Room.h"
#include "server/web/WebServer.h"

#include <fcntl.h>
#include <httplib.h>
#include <netinet/tcp.h>
#include <sys/stat.h>

namespace {

struct WebServerTest : GameServerTest {
    server::FairLock lock;
    server::WebServer web{game, lock};
    std::vector<int> sockets;

    void SetUp() override {
        GameServerTest::SetUp();
        ASSERT_EQ(web.Open({}), "");
    }
    ~WebServerTest() override {
        for (int one : sockets) ::close(one);
    }
    int Connected(bool reads = true) {
        sockaddr_in to{.sin_family = AF_INET,
                       .sin_port = htons(uint16_t(std::stoi(web.Address().substr(web.Address().rfind(':') + 1)))),
                       .sin_addr = {htonl(INADDR_LOOPBACK)}};
        const int made = sockets.emplace_back(::socket(AF_INET, SOCK_STREAM, 0));
        const timeval patience{.tv_sec = 30};
        ::setsockopt(made, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        const int little = 536; // so that the system buffers hardly anything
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

TEST_F(WebServerTest, ARequestWithoutAnEndIsCutOff) {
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

TEST_F(WebServerTest, SlowSendersHoldUpNobodyAndMakeRoomForOthers) {
    const int other = Connected();
    Send(other, "POST /ping HTTP/1.1\r\nX-Forwarded-For: 192.0.2.1\r\nContent-Length: 2\r\n\r\n");
    EXPECT_TRUE(Answers());
    const int first = Connected();
    char byte;
    for (int i = 0; i < 5000 && ::recv(first, &byte, 1, MSG_DONTWAIT) != 0; ++i) Send(Connected(), "GET /pi");
    EXPECT_TRUE(Answers());
    EXPECT_EQ(::recv(first, &byte, 1, MSG_DONTWAIT), 0);
    EXPECT_TRUE(Send(sockets.back(), "ng HTTP/1.1\r\n\r\n"));
    EXPECT_EQ(::recv(sockets.back(), &byte, 1, 0), 1);
    EXPECT_TRUE(Send(other, "a="));
    EXPECT_EQ(::recv(other, &byte, 1, 0), 1);

    const auto gone = [&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        return std::ranges::count_if(sockets,
                                     [&](int one) { return ::recv(one, &byte, 1, MSG_DONTWAIT | MSG_PEEK) == 0; });
    };
    const auto before = gone();
    Send(Connected(), "POST /api/API_Mail HTTP/1.1\r\nContent-Length: 1000000\r\n\r\n");
    EXPECT_LT(gone() - before, 40); // a megabyte counts as much as 32 of them
}

// Otherwise each pushes out the next, until dozens are gone because of one too many.
TEST(RoomTest, WhoeverHasMadeRoomGetsNoneWhileClearingUp) {
    server::Room room(3);
    int gone = 0;
    std::list<server::Room::Place> places;
    for (const char* household : {"a", "b", "c", "d"}) places.emplace_back(room, [&] { ++gone; }).Take(1, household);
    EXPECT_EQ(gone, 1);
    places.front().Take(1, "a");
    EXPECT_EQ(gone, 1);
}

TEST_F(WebServerTest, NeitherTheGameNorOtherCallersWaitForAWholeSchool) {
    constexpr int school = 50;
    std::string order;
    web.mischief = [&](const server::WebCall& call, auto&) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        order += call.from;
    };
    const auto ask = [&](const std::string& from) {
        Send(Connected(), "GET /page/HTML_Term HTTP/1.1\r\nX-Forwarded-For: " + from + "\r\n\r\n");
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    };
    std::unique_lock game(lock);
    for (int pupil = 0; pupil < school; ++pupil) ask("s");
    ask("h");
    std::this_thread::sleep_for(std::chrono::milliseconds(100)); // until all wait for the game
    for (size_t before = 0; order.size() <= school; before = order.size()) {
        std::this_thread::sleep_for(std::chrono::milliseconds(20)); // one step of the game
        game.unlock();
        game.lock();
        EXPECT_LT(order.size() - before, school / 2); // 20 ms are theirs; more if this thread loses its core
    }
    EXPECT_LE(order.find('h'), 1u) << order;
}

TEST_F(WebServerTest, ListensAtEveryAddressThatTheOptionsTake) {
    for (const char* address : {"127.1", "0"}) {
        ASSERT_TRUE(server::ServerOptions().Read({"--web-listen", address}).empty());
        EXPECT_EQ(web.Open({.webListen = address}), "");
        EXPECT_TRUE(Answers());
    }
}

// Newcomers are counted by that address.
TEST_F(WebServerTest, BehindAProxyTheCallerIsWhomTheProxyHasHeard) {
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

TEST_F(WebServerTest, SlowReadersHoldUpNobody) {
    web.mischief = [](const server::WebCall& call, server::WebReply& reply) {
        if (call.path == "/long") reply = {.body = std::string(200'000, 'x')};
    };
    for (int i = 0; i < 256; ++i) {
        const int one = Connected(false);
        char byte;
        Send(one, "GET /long HTTP/1.1\r\n\r\n");
        EXPECT_EQ(::recv(one, &byte, 1, 0), 1); // and nothing more
    }
    for (int i = 0; i < 150; ++i) Send(Connected(false), "GET /long HTTP/1.1\r\n\r\n");
    EXPECT_TRUE(Answers());
}

TEST_F(WebServerTest, ACallIsNotMadeForWhoeverHasHungUp) {
    int made = 0;
    web.mischief = [&](const server::WebCall& call, server::WebReply&) { made += call.path != "/ping"; };
    {
        std::lock_guard game(lock);
        Send(Connected(), "GET /page/HTML_Term HTTP/1.1\r\n\r\n");
        std::this_thread::sleep_for(std::chrono::milliseconds(100)); // until it waits for the game
        ::close(sockets.back());
        sockets.pop_back();
        std::this_thread::sleep_for(std::chrono::milliseconds(100)); // until the server has heard it
    }
    EXPECT_TRUE(Answers());
    EXPECT_EQ(made, 0);
}

TEST_F(WebServerTest, WhoeverSendsMoreThanItsFormHasNotHungUp) {
    std::unique_lock game(lock);
    Send(Connected(), "POST /page/HTML_Term HTTP/1.1\r\nContent-Length: 3\r\n\r\na=b");
    std::this_thread::sleep_for(std::chrono::milliseconds(100)); // until it waits for the game
    Send(sockets.back(), "\r\n");
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    game.unlock();
    std::string reply(12, 0);
    EXPECT_EQ(::recv(sockets.back(), reply.data(), reply.size(), MSG_WAITALL), 12);
    EXPECT_EQ(reply, "HTTP/1.1 200");
}

// Even while others, who are still there, wait for the game.
TEST_F(WebServerTest, ManyWhoHaveHungUpHoldUpNobody) {
    std::lock_guard game(lock);
    for (int i = 0; i < 1000; ++i) {
        Send(Connected(), "GET /page/HTML_Term HTTP/1.1\r\n\r\n");
        if (i < 8) continue;
        ::close(sockets.back());
        sockets.pop_back();
    }
    EXPECT_TRUE(Answers());
}

TEST_F(WebServerTest, AReaderMayPauseButHoldsUpNoEnd) {
    constexpr size_t size = 10'000'000; // more than the system buffers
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

TEST_F(WebServerTest, WhoeverHasAskedIsAnsweredAlsoWhenTheServerEnds) {
    const auto moment = std::chrono::milliseconds(100);
    std::unique_lock game(lock);
    Send(Connected(), "GET /page/HTML_Term HTTP/1.1\r\n\r\n");
    std::this_thread::sleep_for(moment);
    const std::jthread end([&] { web.Close(); });
    std::this_thread::sleep_for(moment);
    game.unlock();
    char byte;
    EXPECT_EQ(::recv(sockets.back(), &byte, 1, 0), 1);
}

TEST_F(WebServerTest, ASlowDiskHoldsUpNobodyWhoNeedsNoFile) {
    web.bundles = SCRATCH_DIR "/slow";
    const std::string file = web.bundles + "/AssetBundles/file";
    engine::CreateFolder(web.bundles + "/AssetBundles");
    engine::DeleteFile(file);
    ASSERT_EQ(::mkfifo(file.c_str(), 0600), 0); // whoever opens it waits until somebody writes
    Send(Connected(), "GET /AssetBundles/file HTTP/1.1\r\n\r\n");
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    EXPECT_TRUE(Answers());
    ::close(::open(file.c_str(), O_RDWR));
}

TEST_F(WebServerTest, AFileThatTheServerMayNotReadIsMissing) {
    web.bundles = SCRATCH_DIR "/locked";
    const std::string file = web.bundles + "/AssetBundles/file";
    engine::CreateFolder(web.bundles + "/AssetBundles");
    ASSERT_TRUE(engine::WriteFile(file, "a bundle"));
    ASSERT_EQ(::chmod(file.c_str(), 0), 0);
    const NotRoot user(web.bundles);
    if (!user.isPossible) GTEST_SKIP() << "Only root can open files in this folder.";
    const auto reply = httplib::Client(web.Address()).Get("/AssetBundles/file");
    EXPECT_TRUE(reply && reply->status == 404);
}

TEST_F(WebServerTest, NoRequestIsSentAFileManyTimesOver) {
    const auto reply = httplib::Client(web.Address()).Get("/ping", {{"Range", "bytes=0-3,0-3,0-3"}});
    EXPECT_TRUE(reply && reply->body == "pong");
}

TEST_F(WebServerTest, NoCoresAreKeptBusyWithPacking) {
    const auto reply = httplib::Client(web.Address()).Get("/ping", {{"Accept-Encoding", "br, gzip"}});
    EXPECT_TRUE(reply && !reply->has_header("Content-Encoding"));
}

TEST_F(WebServerTest, ThousandsOfFieldsAreRefusedBeforeTheyAreTakenApart) {
    std::string fields;
    for (int i = 0; i < 5000; ++i) fields += "&a";
    httplib::Client client(web.Address());
    client.set_url_encode(false);
    for (const auto& reply : {client.Get("/ping?" + fields), client.Post("/ping", fields, "text/plain")})
        EXPECT_TRUE(reply && reply->status == 400);

    const int socket = Connected(); // a form in chunks may end in as many headers
    Send(socket, "POST /ping HTTP/1.1\r\nTransfer-Encoding: chunked\r\n\r\n0\r\na:\r\n\r\n");
    char reply[12];
    ASSERT_EQ(::recv(socket, reply, sizeof reply, MSG_WAITALL), ssize_t(sizeof reply));
    EXPECT_EQ(std::string_view(reply, sizeof reply), "HTTP/1.1 400");
}

TEST_F(WebServerTest, ALongQuestionIsTaken) {
    const httplib::Params question{{"bug", std::string(900'000, 'x')}};
    const auto reply = httplib::Client(web.Address()).Post("/api/API_Mail", question);
    EXPECT_TRUE(reply && reply->status == 200 && reply->body == "0");
}

TEST_F(WebServerTest, CallsThatFollowEachOtherShareAThread) {
    std::set<pid_t> threads;
    web.mischief = [&](const server::WebCall&, server::WebReply&) { threads.insert(::gettid()); };
    for (int i = 0; i < 50; ++i) EXPECT_TRUE(Answers());
    EXPECT_EQ(threads.size(), 1u);
}

TEST_F(WebServerTest, TheStatisticsLogKeepsOnlyItsOwnFields) {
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

TEST_F(WebServerTest, ThePlayersWaitNeitherForFilesNorForSignatures) {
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
    EXPECT_TRUE(web.Answer({.path = "/AssetBundles/large"}).body.empty()); // and no caller's memory holds a whole one
}
