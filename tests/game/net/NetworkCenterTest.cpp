#include "game/net/NetworkCenter.h"

#include "engine/io/Codec.h"
#include "engine/io/ThreadPool.h"
#include "engine/object/Class.h"
#include "engine/object/Game.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Time.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/transport/DH64.h"
#include "game/net/transport/KCP.h"
#include "game/net/wire/ErrorCode.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/WireCodec.h"

#include <dlfcn.h>
#include <future>
#include <gtest/gtest.h>
#include <netdb.h>
#include <thread>

using namespace Tolvan::W5;
using namespace Tolvan::W5::Net;
using Common::DH64, Common::OperationCode, Common::ErrorCode, Core::KCP;

namespace {

// A name server that is silent until the test lets it speak, or for five seconds.
constexpr std::string_view SilentHost = "silent.example";
std::promise<void> speak;
std::atomic<int> askedHost = 0;
constexpr std::string_view TwoAddresses = "two.example"; // the server listens only at the second one

struct SessionHost : engine::Component {};
CLASS(SessionHost, engine::Base<engine::Component>);

// A server that does only what the test tells it.
struct ScriptedServer {
    engine::UdpSocket socket;
    engine::UdpPeer client;
    std::unique_ptr<KCP> kcp;
    std::string key;
    std::vector<Hello> hellos;
    std::vector<OpInfo> requests;
    std::vector<double> times; // when they came

    ScriptedServer() { socket.Bind("127.0.0.1", 0); }

    void Step() {
        uint32_t now = uint32_t(engine::Time::RealNow() * 1000);
        char buffer[1400];
        int error = 0;
        while (int size = socket.Receive(buffer, sizeof buffer, error, &client)) {
            std::string_view datagram(buffer, size_t(size));
            if (Hello hello; hello.Read(datagram))
                hellos.push_back(hello);
            else if (kcp)
                kcp->Input(datagram);
        }
        if (!kcp) return;
        kcp->Update(now);
        for (std::string message, plain; kcp->Recv(message) >= 0; message.clear(), plain.clear()) {
            EXPECT_EQ(uint8_t(message[0]), 131);
            if (!Decrypt(key, std::string_view(message).substr(1), plain)) continue;
            OpInfo request;
            try {
                Common::Decode(plain, request);
            } catch (const std::exception&) { continue; } // now and then a wrong key decrypts to something, too
            requests.push_back(std::move(request));
            times.push_back(engine::Time::RealNow());
        }
    }
    std::string Welcome(uint64_t conversation) {
        uint64_t private1, private2;
        Net::Welcome answer{.conversation = conversation};
        DH64::KeyPair(private1, answer.public1);
        DH64::KeyPair(private2, answer.public2);
        key = SessionKey(DH64::Secret(private1, hellos.back().public1), DH64::Secret(private2, hellos.back().public2));
        kcp = std::make_unique<KCP>(conversation, [this](std::string_view d) { Raw(d); });
        kcp->NoDelay(1, 10, 2, 1);
        kcp->WndSize(32, 256);
        return answer.Write();
    }
    void Raw(std::string_view datagram) { socket.Send(datagram, &client); }
    void Control(int command) { Raw(ControlDatagram(uint8_t(command))); }
    void Message(int flags, std::string_view body) {
        std::string packed(flags & 64 ? engine::GzipCompress(body) : body), message(1, char(flags));
        if (flags & 128)
            Encrypt(key, packed, message);
        else
            message += packed;
        kcp->Send(message);
    }
    void Answer(OpInfo record, int flags = 132) { Message(flags, Encode(record)); }
};

struct NetworkCenterTest : testing::Test {
    engine::Game game;
    ScriptedServer server;
    std::shared_ptr<NetworkCenter> session;
    std::string events; // statuses, closing commands and texts in order
    std::vector<OpInfo> merged;
    std::vector<Ptr<Request>> finished;
    engine::RoutineHandle running;

    void Open(std::string host = "127.0.0.1") {
        session = std::make_shared<NetworkCenter>(host, server.socket.Port(), "anna");
        session->OnStatusChanged.Add({[this](NCStatus status, Commands command, engine::Value object) {
            if (status == NCStatus::Response)
                finished.push_back(object.To<Ptr<Request>>());
            else if (status != NCStatus::Log)
                events += engine::NameOfValue(status), events += ":" + std::to_string(int(command)) + " ";
            else if (object.GetKind() == engine::Value::Text)
                events += "[" + object.To<std::string>() + "] ";
        }});
        session->Merge = {[this](Ptr<OpInfo> record) {
            merged.push_back(*record);
            if (record->Int32_4 == 666) throw std::runtime_error("merge failed");
        }};
        running = engine::SceneObject::Make("session").Add<SessionHost>().StartRoutine(session->Run());
    }
    void Run(float seconds) {
        for (int frame = int(seconds * 60 + 0.5f); frame > 0; --frame) {
            game.Step(1 / 60.0f);
            while (engine::RunningJobs() > 0) std::this_thread::yield(); // a host is looked for on another thread
            server.Step();
        }
    }
    void Connect() {
        Open();
        Run(0.1f);
        ASSERT_EQ(server.hellos.size(), 1u);
        server.Raw(server.Welcome(55));
        Run(0.5f);
        ASSERT_EQ(session->State, NetworkCenter::NCStateOK);
        ASSERT_EQ(server.requests.size(), 1u);
    }
    void LogIn() {
        Connect();
        server.Answer({.SerialNumber = server.requests[0].SerialNumber, .OpCode = OperationCode::Login});
        Run(0.2f);
        ASSERT_TRUE(session->Queue.empty());
        events.clear();
        merged.clear();
        finished.clear();
        server.requests.clear();
        server.times.clear();
    }
    Ptr<Request> Ask(OperationCode code) {
        auto record = engine::New<OpInfo>();
        record->OpCode = code;
        return session->Send(record);
    }
};

} // namespace

extern "C" int getaddrinfo(const char* host, const char* service, const addrinfo* wanted, addrinfo** found) {
    static const auto usual = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    if (host == TwoAddresses && !(wanted->ai_flags & AI_NUMERICHOST)) {
        const int fault = usual("127.0.0.2", service, wanted, found);
        return fault ? fault : usual("127.0.0.1", service, wanted, &(*found)->ai_next);
    }
    if (host != SilentHost || wanted->ai_flags & AI_NUMERICHOST) return usual(host, service, wanted, found);
    ++askedHost;
    speak.get_future().wait_for(std::chrono::seconds(5));
    return usual("127.0.0.1", service, wanted, found);
}

TEST_F(NetworkCenterTest, TheGameGoesOnWhileTheNameServerIsSilent) {
    Open(std::string(SilentHost));
    const engine::Stopwatch clock;
    while (askedHost == 0 && clock.Seconds() < 5) game.Step(1 / 60.0f);
    for (int frame = 0; frame < 300; ++frame) game.Step(1 / 60.0f); // five seconds of the game, and no second question
    EXPECT_EQ(engine::RunningJobs(), 1) << "the frames have waited for the name server";
    EXPECT_EQ(askedHost, 1);

    session->ManualClose(); // the player connects again, which uses the same answer
    game.Step(1 / 60.0f);
    running.Stop();
    session->Reopen();
    running = engine::SceneObject::Make("again").Add<SessionHost>().StartRoutine(session->Run());
    game.Step(3);
    speak.set_value();
    Run(0.5f);
    EXPECT_EQ(askedHost, 1);
    EXPECT_EQ(server.hellos.size(), 1u);
}

TEST_F(NetworkCenterTest, AnAddressWithoutTheServerLeadsToTheNext) {
    engine::UdpSocket silent;
    for (bool refuses : {true, false}) {
        if (!refuses) ASSERT_EQ(silent.Bind("127.0.0.2", server.socket.Port()), 0);
        server.hellos.clear();
        Open(std::string(TwoAddresses));
        Run(5); // by then the first one is being asked again
        ASSERT_EQ(server.hellos.size(), 1u);
        server.Raw(server.Welcome(55));
        Run(0.5f);
        EXPECT_EQ(session->State, NetworkCenter::NCStateOK);
        server.Message(8, ""); // a new socket, which stays with the address that has answered
        Run(3);
        Ask(OperationCode::GetShops);
        server.requests.clear();
        Run(9);
        EXPECT_FALSE(server.requests.empty());
        running.Stop();
    }
}

TEST_F(NetworkCenterTest, AnAddressThatHasFallenSilentLeadsToTheNextOnceThePlayerTriesAgain) {
    for (bool isLoggedIn : {false, true}) {
        server.hellos.clear();
        server.requests.clear();
        engine::UdpSocket other;
        ASSERT_EQ(other.Bind("127.0.0.2", server.socket.Port()), 0);
        std::swap(other, server.socket);
        Open(std::string(TwoAddresses));
        Run(0.2f);
        ASSERT_EQ(server.hellos.size(), 1u);
        server.Raw(server.Welcome(55));
        Run(0.5f);
        ASSERT_EQ(server.requests.size(), 1u);
        if (isLoggedIn)
            server.Answer({.SerialNumber = server.requests[0].SerialNumber, .OpCode = OperationCode::Login});
        Run(0.5f);
        std::swap(other, server.socket);
        Run(100);
        ASSERT_EQ(session->State, NetworkCenter::NCStateWait);
        session->WakeUp();
        Run(3);
        EXPECT_EQ(server.hellos.size(), 2u);
        running.Stop();
    }
}

TEST_F(NetworkCenterTest, SaysHelloUntilItGivesUpAndWakesUpAgain) {
    Open();
    Run(31);
    EXPECT_EQ(events, "");
    Run(4);
    EXPECT_EQ(server.hellos.size(), 16u);
    EXPECT_NE(server.hellos[0].public1, server.hellos[1].public1);
    EXPECT_EQ(server.hellos[1].token, "anna");
    EXPECT_EQ(events, "Timeout:0 ");
    EXPECT_TRUE(session->IsCached());
    Run(60);
    EXPECT_EQ(server.hellos.size(), 16u);
    session->WakeUp();
    Run(1);
    EXPECT_EQ(server.hellos.size(), 17u);
    EXPECT_TRUE(session->IsCached());
    session->ManualClose();
    EXPECT_FALSE(session->IsCached()); // nothing will come any more
}

TEST_F(NetworkCenterTest, LogsInAndTakesAnswersOfEveryPacking) {
    Connect();
    EXPECT_EQ(server.requests[0].OpCode, OperationCode::Login);
    EXPECT_EQ(events, "Connected:1 ");
    uint32_t serial = server.requests[0].SerialNumber;
    DateTime made = server.requests[0].Time; // the number counts the month's milliseconds
    EXPECT_NEAR(serial, made.SecondsSince(DateTime::Of(made.Year(), made.Month(), 1)) * 1000, 100);
    server.Answer({.SerialNumber = serial, .OpCode = OperationCode::Login, .S_0 = "hello"});
    Run(0.3f);
    for (int flags : {4, 68, 132, 196}) {
        auto request = Ask(OperationCode::GetShops);
        Run(0.3f);
        server.Answer({.SerialNumber = ++serial, .OpCode = OperationCode::GetShops, .Int32_0 = flags}, flags);
        Run(0.3f);
        ASSERT_TRUE(request->IsFinished());
        EXPECT_EQ(request->Res->Int32_0, flags);
        EXPECT_EQ(merged.back().Int32_0, flags);
    }
    EXPECT_EQ(finished.size(), 5u);
    EXPECT_EQ(finished[0]->Res->S_0, "hello");
    EXPECT_FALSE(session->IsCached());
}

// Datagrams are doubled and late. None of them may end a conversation that works.
TEST_F(NetworkCenterTest, TakesTheServersKeysOnce) {
    Open();
    Run(0.1f);
    std::string first = server.Welcome(55);
    server.Raw(first.substr(0, 32)); // cut off
    Run(0.1f);
    EXPECT_EQ(events, "");
    server.Raw(first);
    server.Raw(first);
    Run(0.5f);
    EXPECT_EQ(events, "Connected:1 ");
    std::string second = server.Welcome(56); // to a hello that had come twice
    server.Raw(second);
    Run(0.1f);
    EXPECT_EQ(events, "Connected:1 Connected:1 [Dup Request: [Login] 0 0 0:0:0] ");
    server.Raw(second);
    Run(8.5f);
    ASSERT_FALSE(server.requests.empty());
    server.Answer({.SerialNumber = server.requests.back().SerialNumber});
    Run(0.5f);
    ASSERT_EQ(finished.size(), 1u);

    events.clear();
    KCP* kcp = server.kcp.release();
    std::string key = server.key;
    server.Raw(server.Welcome(57)); // too late
    Run(0.5f);
    server.kcp.reset(kcp);
    server.key = key;
    Ask(OperationCode::GetShops);
    Run(0.5f);
    EXPECT_EQ(server.requests.back().OpCode, OperationCode::GetShops);
    EXPECT_EQ(events, "");
}

// Some servers keep their keys and a player's conversation as long as they run, so that all their answers are the same.
TEST_F(NetworkCenterTest, StartsOverWithTheSameKeysOfTheServer) {
    Open();
    Run(0.1f);
    const std::string answer = server.Welcome(55);
    server.Raw(answer);
    Run(0.5f);
    server.Control(8);
    Run(2);
    ASSERT_EQ(server.hellos.size(), 2u);
    server.Raw(answer);
    Run(0.1f);
    EXPECT_EQ(session->State, NetworkCenter::NCStateOK);
}

// The answer to an earlier hello came late, and the one to the last hello was lost: the two ends have different keys.
TEST_F(NetworkCenterTest, WakingUpMendsKeysThatDoNotFit) {
    Open();
    Run(0.1f);
    std::string late = server.Welcome(55);
    Run(2.5f);
    ASSERT_EQ(server.hellos.size(), 2u);
    server.Raw(late);
    Run(40);
    EXPECT_TRUE(server.requests.empty());
    ASSERT_EQ(session->State, NetworkCenter::NCStateWait);
    session->WakeUp();
    Run(0.5f);
    ASSERT_EQ(server.hellos.size(), 3u);
    server.Raw(server.Welcome(56));
    Run(9);
    ASSERT_FALSE(server.requests.empty());
    EXPECT_EQ(server.requests[0].OpCode, OperationCode::Login);
}

TEST_F(NetworkCenterTest, RefusesKeysOfZero) {
    Open();
    Run(0.1f);
    for (uint64_t zero : {uint64_t(0), DH64::p}) server.Raw(Net::Welcome{5, zero, 7}.Write());
    Run(0.2f);
    EXPECT_EQ(session->State, NetworkCenter::NCStateHandshake2);
    EXPECT_EQ(session->errTimes, 2);
    EXPECT_EQ(events, "");
}

TEST_F(NetworkCenterTest, QueuesOneRequestACodeAndSendsThemOneByOne) {
    LogIn();
    auto first = Ask(OperationCode::HeroLevelUp), second = Ask(OperationCode::WeaponUpgrade);
    EXPECT_FALSE(Ask(OperationCode::HeroLevelUp));
    EXPECT_EQ(events, "[Dup Request: [HeroLevelUp] 0 0 0:0:0] ");
    EXPECT_EQ(second->Id, first->Id + 1);
    Run(1);
    ASSERT_EQ(server.requests.size(), 1u);
    server.Answer({.SerialNumber = second->Id});      // not the one that was asked
    server.Answer({.SerialNumber = 0, .Int32_0 = 3}); // a push, not an answer
    Run(0.3f);
    EXPECT_FALSE(first->IsFinished() || second->IsFinished());
    ASSERT_EQ(merged.size(), 1u);
    EXPECT_EQ(merged[0].Int32_0, 3);
    server.Answer({.SerialNumber = first->Id, .ReturnCode = ErrorCode::LackCoins});
    Run(0.5f);
    EXPECT_EQ(first->Res->ReturnCode, ErrorCode::LackCoins);
    ASSERT_EQ(server.requests.size(), 2u);
    EXPECT_EQ(server.requests[1].SerialNumber, second->Id);
    EXPECT_EQ(server.requests[1].Time, server.requests[0].Time);
}

TEST_F(NetworkCenterTest, SendsAgainEveryEightSecondsAndGivesUpAfterFour) {
    LogIn();
    auto request = Ask(OperationCode::GetShops);
    float start = float(engine::Time::RealNow());
    Run(31.5f);
    EXPECT_EQ(events, "");
    Run(60);
    ASSERT_EQ(server.times.size(), 4u);
    for (int i = 0; i < 4; ++i) EXPECT_NEAR(server.times[size_t(i)], start + 8 * float(i), 0.4);
    EXPECT_EQ(events, "[LAZY: " + request->ToString() + "] Timeout:0 ");
    session->WakeUp();
    start = float(engine::Time::RealNow());
    Run(12);
    ASSERT_EQ(server.hellos.size(), 1u); // the conversation goes on
    ASSERT_EQ(server.times.size(), 5u);
    EXPECT_NEAR(server.times[4], start + 8, 0.4);
    server.Answer({.SerialNumber = request->Id});
    Run(0.3f);
    EXPECT_TRUE(request->IsFinished());
}

// Not every server reports that it has forgotten a conversation, for example after a restart.
TEST_F(NetworkCenterTest, TheSecondWakeUpInSilenceBeginsANewConversation) {
    LogIn();
    Ask(OperationCode::GetShops);
    for (size_t hellos : {1u, 2u}) {
        Run(45);
        ASSERT_EQ(session->State, NetworkCenter::NCStateWait);
        session->WakeUp();
        Run(0.5f);
        EXPECT_EQ(server.hellos.size(), hellos);
    }
}

TEST_F(NetworkCenterTest, AnAnswerThatCannotBeMergedIsAskedForAgain) {
    LogIn();
    auto request = Ask(OperationCode::GetShops);
    Run(0.5f);
    server.Answer({.SerialNumber = request->Id, .Int32_4 = 666});
    Run(0.5f);
    EXPECT_FALSE(request->IsFinished());
    Run(8);
    ASSERT_EQ(server.requests.size(), 2u);
    server.Answer({.SerialNumber = request->Id});
    Run(0.5f);
    EXPECT_TRUE(request->IsFinished());
}

TEST_F(NetworkCenterTest, ARequestThatCannotBeWrittenDoesNotEndTheSession) {
    LogIn();
    Ask(OperationCode(14)); // no such operation
    Run(1);
    EXPECT_FALSE(running.Done());
    session->Queue.clear();
    Ask(OperationCode::GetShops);
    Run(0.5f);
    EXPECT_EQ(server.requests.size(), 1u);
}

TEST_F(NetworkCenterTest, KeepsTheConnectionAlive) {
    LogIn();
    Run(59);
    EXPECT_TRUE(server.requests.empty());
    Run(2);
    ASSERT_EQ(server.requests.size(), 1u);
    EXPECT_EQ(server.requests[0].OpCode, OperationCode::Ping);
    auto request = Ask(OperationCode::GetShops); // replaces the unanswered heartbeat
    Run(0.5f);
    ASSERT_EQ(server.requests.size(), 2u);
    EXPECT_EQ(server.requests[1].SerialNumber, request->Id);
    EXPECT_EQ(session->Queue.size(), 1u);
}

TEST_F(NetworkCenterTest, ObeysTheServersCommands) {
    struct {
        bool message;
        int command;
        std::string events;
        int state;
    } cases[] = {
        {false, 0, "Closed:0 ", NetworkCenter::NCStateShutdown},
        {false, 7, "Closed:7 ", NetworkCenter::NCStateShutdown},
        {false, 18, "Closed:18 ", NetworkCenter::NCStateShutdown},
        {false, 20, "[ERROR Commands: 20] ", NetworkCenter::NCStateOK},
        {true, 15, "Closed:15 ", NetworkCenter::NCStateShutdown},
        {true, 33, "Closed:33 ", NetworkCenter::NCStateShutdown},
        {true, 5, "[CmdError] ", NetworkCenter::NCStateOK},
        {true, 14, "[CmdUnSupportedOP] ", NetworkCenter::NCStateOK},
    };
    for (auto& one : cases) {
        server.hellos.clear(), server.requests.clear();
        LogIn();
        one.message ? server.Message(one.command, "") : server.Control(one.command);
        Run(0.5f);
        EXPECT_EQ(events, one.events) << one.command;
        EXPECT_EQ(session->State, one.state) << one.command;
        EXPECT_EQ(running.Done(), one.state == NetworkCenter::NCStateShutdown);
        session->ManualClose();
        Run(0.5f);
        EXPECT_TRUE(running.Done());
        events.clear();
        server.kcp = nullptr;
    }
}

TEST_F(NetworkCenterTest, StartsOverOrGoesOnFromANewPort) {
    LogIn();
    engine::UdpPeer before = server.client;
    server.Message(8, ""); // a new socket, the same conversation
    Run(3);
    auto request = Ask(OperationCode::GetShops);
    Run(0.5f);
    ASSERT_EQ(server.requests.size(), 1u);
    EXPECT_NE(server.client, before);
    EXPECT_EQ(server.hellos.size(), 1u);

    server.Control(8); // a new conversation
    Run(1);
    ASSERT_EQ(server.hellos.size(), 2u);
    server.Raw(server.Welcome(58));
    Run(8);
    ASSERT_EQ(server.requests.size(), 2u); // the old request before the new login
    EXPECT_EQ(server.requests[1].SerialNumber, request->Id);
    server.Answer({.SerialNumber = request->Id});
    Run(1);
    ASSERT_EQ(server.requests.size(), 3u);
    EXPECT_EQ(server.requests[2].OpCode, OperationCode::Login);
}

TEST_F(NetworkCenterTest, DropsWhatItCannotRead) {
    LogIn();
    server.Message(68, std::string(20 << 20, 'x')); // 20 MB in 20 KB
    server.Message(132 - 128, "no record");
    server.Message(64 + 4, "");
    server.kcp->Send(std::string(1, char(132)) + std::string(40, 'x'));
    server.kcp->Send(std::string(1, char(68)) + "no gzip");
    Run(2);
    EXPECT_EQ(events, "[数据解压失败!] [数据解密失败!] [数据解压失败!] ");
    EXPECT_EQ(session->State, NetworkCenter::NCStateOK);
    auto request = Ask(OperationCode::GetShops);
    Run(0.5f);
    server.Answer({.SerialNumber = request->Id});
    Run(0.5f);
    EXPECT_TRUE(request->IsFinished());
}

TEST_F(NetworkCenterTest, AHostThatIsUnknownIsTriedAgain) {
    Open("no host.invalid");
    Run(4.5f);
    std::string line = "[Permission Denied or Host Error ( no host.invalid )] ";
    EXPECT_EQ(events, line + line + line);
    EXPECT_EQ(session->errTimes, 3);
}

TEST(ProtocolGame_SendRequest, MakesOneNumberOfAVersion) {
    std::pair<const char*, int> cases[] = {
        {"1.2.3", 16908291}, {"0.0.0.0", 0},   {"1.2", 16908287}, {"1.2.3.4", 16908291}, {"1", 0}, {"", 0},
        {"1.x", 0},          {"1.2.3.4.5", 0}, {"1.-2", 0}};
    for (auto& [text, number] : cases) EXPECT_EQ(ProtocolGame_SendRequest::VersionToInt32(text), number) << text;
}
