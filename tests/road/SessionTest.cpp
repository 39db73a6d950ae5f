// The client's session and the stand-in server, over real sockets and a line that loses, doubles and reorders.
#include "app/LastingPort.h"
#include "engine/io/Files.h"
#include "engine/object/Class.h"
#include "engine/object/Game.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Time.h"
#include "game/net/NetworkCenter.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/GameServer.h"
#include "server/Operation.h"

#include <gtest/gtest.h>
#include <map>
#include <random>

using namespace Tolvan::W5;
using namespace Tolvan::W5::Net;
using Common::OperationCode;

// Counts how often it was done, returns the count and also pushes it to the player.
OPERATION(MailPoint) {
    answer.Int32_0 = ++player.state.Int32_3;
    server.Push(player, {.Int32_1 = answer.Int32_0});
    return server::ErrorCode::OK;
}

namespace {

struct RoadHost : engine::Component {};
CLASS(RoadHost, engine::Base<engine::Component>);

// Stands between a client and a server. A new port of the client gets a new port towards the server.
class BadLine {
public:
    explicit BadLine(int server) : server_(server) { front_.Bind("127.0.0.1", 0); }
    int Port() const { return front_.Port(); }

    void Step() {
        char buffer[1500];
        int error = 0;
        engine::UdpPeer from;
        while (int size = front_.Receive(buffer, sizeof buffer, error, &from))
            Carry(from, true, {buffer, size_t(size)});
        for (auto& [client, back] : backs_)
            while (int size = back.Receive(buffer, sizeof buffer, error)) Carry(client, false, {buffer, size_t(size)});
        double now = engine::Time::RealNow();
        for (; !flying_.empty() && flying_.begin()->first <= now; flying_.erase(flying_.begin())) {
            auto& [client, toServer, bytes] = flying_.begin()->second;
            toServer ? Back(client).Send(bytes) : front_.Send(bytes, &client);
        }
    }

    double way = 0.02; // seconds
    bool isFaulty = true;
    int lost = 0, doubled = 0;

private:
    struct Flight {
        engine::UdpPeer client;
        bool toServer;
        std::string bytes;
    };
    engine::UdpSocket& Back(const engine::UdpPeer& client) {
        engine::UdpSocket& back = backs_[client];
        if (!back.IsOpen()) back.Connect("127.0.0.1", server_);
        return back;
    }
    void Carry(const engine::UdpPeer& client, bool toServer, std::string_view bytes) {
        if (isFaulty && random_() % 100 < 15) return void(++lost);
        for (int copies = isFaulty && random_() % 100 < 15 ? 2 : 1; copies > 0; --copies, ++doubled)
            flying_.emplace(engine::Time::RealNow() + way + random_() % 100 / 1000.0,
                            Flight{client, toServer, std::string(bytes)});
        --doubled;
    }

    int server_;
    engine::UdpSocket front_;
    std::map<engine::UdpPeer, engine::UdpSocket> backs_;
    std::multimap<double, Flight> flying_;
    std::mt19937 random_{7};
};

// A player whose only button sends the code MailPoint.
struct SessionRoad : testing::Test {
    engine::Game game;
    server::GameServer server;
    std::unique_ptr<BadLine> line;
    std::shared_ptr<NetworkCenter> session;
    std::vector<int> answers, pushes;
    std::string faults;
    size_t items = 0;

    void Connect(int port) {
        session = std::make_shared<NetworkCenter>("127.0.0.1", port, "anna");
        session->Merge = {[this](Ptr<OpInfo> record) {
            if (record->SerialNumber == 0) pushes.push_back(record->Int32_1);
            if (record->OpCode == OperationCode::Login) items = record->Items.size();
        }};
        session->OnStatusChanged.Add({[this](NCStatus status, Commands command, engine::Value object) {
            if (status == NCStatus::Response && object.To<Ptr<Request>>()->Req->OpCode == OperationCode::MailPoint)
                answers.push_back(object.To<Ptr<Request>>()->Res->Int32_0);
            if (status == NCStatus::Closed || status == NCStatus::Timeout) faults += std::to_string(int(command)) + " ";
        }});
        engine::SceneObject::Make("session").Add<RoadHost>().StartRoutine(session->Run());
    }
    void Step() {
        game.Step(1 / 60.0f);
        if (line) line->Step();
        server.Step(uint32_t(engine::Time::RealNow() * 1000));
    }
    // Presses the button whenever the last answer is there.
    void Play(size_t times) {
        double end = engine::Time::RealNow() + 2000;
        while (answers.size() < times && engine::Time::RealNow() < end) {
            if (items && session->Queue.empty()) {
                auto record = engine::New<OpInfo>();
                record->OpCode = OperationCode::MailPoint;
                ASSERT_TRUE(session->Send(record));
            }
            Step();
        }
    }
    static std::vector<int> CountTo(int last) {
        std::vector<int> all;
        while (int(all.size()) < last) all.push_back(int(all.size()) + 1);
        return all;
    }
};

} // namespace

TEST_F(SessionRoad, PlaysThroughLossDoublesAndDisorder) {
    ASSERT_EQ(server.Open({.port = 0}), "");
    line = std::make_unique<BadLine>(server.Port());
    auto& state = server.world.PlayerOf("anna").state; // enough to fill many datagrams
    for (int id = 1; id <= 3000; ++id)
        state.Items[id] = engine::New<Common::ProtoItem>({.Id = id, .Count = id * id % 977});

    Connect(line->Port());
    Play(100);
    session->WakeUp(); // a new socket in the middle of it
    Play(300);
    for (int frame = 0; frame < 600; ++frame) Step();
    EXPECT_EQ(items, 3000u);
    EXPECT_EQ(answers, CountTo(300)); // done once each, and in order
    EXPECT_EQ(pushes, CountTo(300));
    EXPECT_EQ(faults, "");
    EXPECT_GT(line->lost, 100);
    EXPECT_GT(line->doubled, 100);
}

// The first hello is answered when the fifth has been sent. After that nothing takes longer than one more round trip.
TEST_F(SessionRoad, GetsInOverALongWay) {
    ASSERT_EQ(server.Open({.port = 0}), "");
    server.world.PlayerOf("anna").state.Items[1] = engine::New<Common::ProtoItem>({.Id = 1, .Count = 1});
    line = std::make_unique<BadLine>(server.Port());
    line->way = 4, line->isFaulty = false;
    Connect(line->Port());
    while (items == 0 && engine::Time::RealNow() < 60) Step();
    EXPECT_LT(engine::Time::RealNow(), 17.5);
}

TEST_F(SessionRoad, GoesOnWhenTheServerIsStartedAgain) {
    const LastingPort port;
    server::ServerOptions options{.port = port.Number(), .state = std::string(SCRATCH_DIR) + "/session.db"};
    engine::CreateFolder(SCRATCH_DIR);
    engine::DeleteFile(options.state);
    ASSERT_EQ(server.Open(options), "");
    server.world.PlayerOf("anna").state.Items[1] = engine::New<Common::ProtoItem>({.Id = 1, .Count = 1});

    Connect(options.port);
    Play(10);
    server.Close();
    for (int frame = 0; frame < 300; ++frame) game.Step(1 / 60.0f);
    ASSERT_EQ(server.Open(options), "");
    Play(20);
    EXPECT_EQ(answers, CountTo(20));
    EXPECT_EQ(faults, "");
}
