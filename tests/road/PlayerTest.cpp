// A player logs in with a token, raises a hero, loses the server and goes on, over real sockets.
#include "app/LastingPort.h"
#include "engine/io/Files.h"
#include "engine/object/Game.h"
#include "engine/object/Time.h"
#include "game/config/LanguageType.h"
#include "game/config/TextList.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/facade/NotifyConst.h"
#include "game/facade/Tol.h"
#include "game/framework/base/BaseMono.h"
#include "game/net/CSBehaviour.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/wire/BattleRecords.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/GameServer.h"
#include "server/Goods.h"

#include <chrono>
#include <gtest/gtest.h>
#include <thread>

using Tolvan::W5::Common::Commands, Tolvan::W5::Common::ErrorCode, Tolvan::W5::Common::OperationCode;
using Tolvan::W5::Common::ProtoBattleResult;
using Tolvan::W5::Net::ProtocolGame_SendRequest, Tolvan::W5::Net::Request;

namespace {

constexpr int Book = 43200000;

// A screen that shows a hero's health.
struct HeroScreen : BaseMono {
    std::string seen;
    void Start() override {
        AddNotifyListener(NotifyConst::UI_HEROINFO_REFRESH, [this](const Value::List&) { seen += "refreshed "; });
        RegisterDataProccessCallBack(OperationCode::HeroLevelUp, [this](Ptr<Request> request) {
            seen += request->IsClientProccessed ? "answered " : "";
        });
    }
};
CLASS(HeroScreen, Base<BaseMono>);

struct PlayerRoad : testing::Test {
    engine::Game game;
    server::GameServer server;
    LastingPort port;
    server::ServerOptions options{
        .port = port.Number(), .content = SOURCE_DIR "/content", .state = SCRATCH_DIR "/player.db"};
    Tol& tol = Tol::inst();
    std::string faults;
    Action<> press; // the button of the last message

    PlayerRoad() {
        engine::SetFolders({.builtIn = options.content});
        engine::CreateFolder(SCRATCH_DIR);
        engine::DeleteFile(options.state);
        EXPECT_TRUE(FileDataManager::LoadFolder(options.content + "/tables", LanguageType::cn, tol.dataManager));
        EXPECT_EQ(server.Open(options), "");
        tol.AddNotifyListener(NotifyConst::TIPS_TEXT_BIG_SHOW, [this](const Value::List& tip) {
            faults += tip[0].Describe() + " ";
            press = tip[4].To<Action<>>();
        });
    }
    ~PlayerRoad() override { engine::SetFolders({}); }
    template <class F> bool Until(F test, double seconds = 60) {
        for (const double end = engine::Time::RealNow() + seconds; engine::Time::RealNow() < end; Step())
            if (test()) return true;
        return false;
    }
    void Step() {
        game.Step(1 / 60.0f);
        server.Step(uint32_t(engine::Time::RealNow() * 1000));
    }
    // The serial numbers of a session start at the real clock's millisecond. A session here may be over within one
    // millisecond, and then the next session would use the same numbers.
    void Connect() {
        std::this_thread::sleep_for(std::chrono::milliseconds(30));
        CSBehaviour::Instance()->Connect("127.0.0.1", options.port, "anna's token", true);
    }
    Ptr<Request> Learn(int hero, int books) {
        auto request = ProtocolGame_SendRequest::LevelUpHero(hero, {{Book, books}});
        EXPECT_TRUE(request);
        return request;
    }
};

TEST_F(PlayerRoad, IsToldOfTheEndAndOfSilence) {
    auto& session = *CSBehaviour::Instance();
    std::vector<Commands> closed;
    session.OnClose.Add([&](Commands reason) { closed.push_back(reason); });
    auto comeIn = [&] {
        Connect();
        return Until([&] { return !session.isRequesting(); });
    };
    ASSERT_TRUE(comeIn());
    ASSERT_TRUE(comeIn()); // again, which ends the first session silently
    EXPECT_TRUE(closed.empty());

    server.Close();
    auto request = Learn(DataCenter::Instance()->Teams.begin()->second->Hero1, 1);
    for (int second = 0; second < 60 && faults.empty(); ++second) game.Run(1);
    EXPECT_EQ(faults, std::to_string(ErrorCode::NetworkTimeout) + " ");
    ASSERT_EQ(server.Open(options), "");
    press();
    EXPECT_TRUE(Until([&] { return request->IsClientProccessed; }));

    faults.clear();
    server.Dismiss(server.world.PlayerOf("anna's token"), Commands::CmdMaintain);
    EXPECT_TRUE(Until([&] { return !closed.empty(); }));
    Until([] { return false; }, 5);
    EXPECT_EQ(closed, std::vector{Commands::CmdMaintain});
    EXPECT_EQ(faults, std::to_string(ErrorCode::Maintain) + " ");
    EXPECT_FALSE(session.isRequesting());
}

TEST_F(PlayerRoad, LogsInRaisesAHeroAndSurvivesALostServer) {
    auto& store = *DataCenter::Instance();
    store.InitDataCenter();
    auto& screen = SceneObject::Make("screen").Add<HeroScreen>();
    Connect();

    ASSERT_TRUE(Until([&] { return store.User != nullptr; }));
    EXPECT_GT(store.User->Id, 0);
    EXPECT_FALSE(store.User->Name.empty());
    EXPECT_GT(store.User->Coins(), 0);
    EXPECT_GT(store.User->Energy(), 0);
    EXPECT_FALSE(store.Chapters.empty());
    EXPECT_TRUE(store.sectionSnapshot.contains(21000010));
    const int id = store.Teams.begin()->second->Hero1;
    HeroInfo& hero = *store.Heros.at(id);
    EXPECT_EQ(hero.State, HeroInfo::HeroState::Opened);
    EXPECT_TRUE(store.WeaponUnlock(hero.Weapon));

    // A screen that breaks must not make the client ask again.
    tol.AddNotifyListener(NotifyConst::UI_HEROINFO_REFRESH,
                          [](const Value::List&) { throw std::runtime_error("broken on purpose"); });
    screen.seen.clear();
    const int books = store.GetXCount(Book, false), level = hero.Level;
    const float health = hero[PROPERTY::HP];
    auto request = Learn(id, 5);
    ASSERT_TRUE(Until([&] { return request->IsClientProccessed; }));
    EXPECT_EQ(request->Res->ReturnCode, ErrorCode::OK);
    EXPECT_GT(hero.Level, level);
    EXPECT_EQ(hero.LastLevel, level);
    const float growth = Lenient::Part<float>(hero.Prototype->hp, 1);
    EXPECT_FLOAT_EQ(hero[PROPERTY::HP], health + growth * float(hero.Level - level));
    EXPECT_EQ(store.GetXCount(Book, false), books - 5);
    EXPECT_EQ(screen.seen, "refreshed answered ");

    // The server is gone for a while. The request waits, and is then done once.
    server.Close();
    request = Learn(id, 1);
    for (int frame = 0; frame < 300; ++frame) game.Step(1 / 60.0f);
    EXPECT_FALSE(request->IsFinished());
    ASSERT_EQ(server.Open(options), "");
    ASSERT_TRUE(Until([&] { return request->IsClientProccessed; }));
    EXPECT_EQ(store.GetXCount(Book, false), books - 6);
    EXPECT_EQ(faults, "");

    // When the server refuses something, the player is told, and nothing changes.
    request = Learn(id, 1'000'000);
    ASSERT_TRUE(Until([&] { return request->IsClientProccessed; }));
    EXPECT_EQ(faults, std::to_string(ErrorCode::ItemNotEnough) + " ");
    EXPECT_EQ(store.GetXCount(Book, false), books - 6);

    // The player's own values come back with the next login.
    const int reached = hero.Level;
    store.ClearAll();
    Step();
    DataCenter::Instance()->InitDataCenter();
    Connect();
    ASSERT_TRUE(Until([] { return DataCenter::UserId() != 0; }));
    EXPECT_EQ(DataCenter::Instance()->Heros.at(id)->Level, reached);
}

// The client drops a ping, and with it the answer, once a request waits behind it.
TEST_F(PlayerRoad, EnergyThatComesWithADroppedPingIsTold) {
    server::Player& its = server.world.PlayerOf("anna's token");
    server::Change(its, server::EnergyId, -10);
    auto& store = *DataCenter::Instance();
    store.InitDataCenter();
    Connect();
    ASSERT_TRUE(Until([&] { return store.User != nullptr; }));
    const int energy = store.User->Energy();

    its.energyAt = its.energyAt.AddSeconds(-300);
    ProtocolGame_SendRequest::Ping(*CSBehaviour::Instance()->m_NetworkCenter);
    for (int frame = 0; frame < 30; ++frame) game.Step(1 / 60.0f);
    const auto request = Learn(store.Teams.begin()->second->Hero1, 1);
    game.Step(1 / 60.0f);
    ASSERT_TRUE(Until([&] { return request->IsClientProccessed; }));
    EXPECT_EQ(store.User->Energy(), energy + 1);
}

// A server that is started again in the middle of a battle still knows which one it was.
TEST_F(PlayerRoad, ABattleOutlivesTheServer) {
    auto& store = *DataCenter::Instance();
    store.InitDataCenter();
    CSBehaviour::Instance()->Connect("127.0.0.1", options.port, "anna's token", true);
    ASSERT_TRUE(Until([&] { return store.User != nullptr; }));
    const auto mission = std::ranges::find_if(store.sectionSnapshot, [](auto& entry) { return entry.second == 0; });
    ASSERT_NE(mission, store.sectionSnapshot.end());
    const int id = mission->first;
    auto request = ProtocolGame_SendRequest::CreateBattle(tol.GetExcelData<MissionData>(id)->chapter, id);
    ASSERT_TRUE(Until([&] { return request->IsClientProccessed; }));
    server.Close();
    ASSERT_EQ(server.Open(options), "");
    request = ProtocolGame_SendRequest::CloseBattle(engine::New<ProtoBattleResult>({.State = true}));
    ASSERT_TRUE(Until([&] { return request->IsClientProccessed; }));
    EXPECT_TRUE(request->Res->BattleReslut->State);
    EXPECT_TRUE(store.IsSectionClear(id));
    EXPECT_EQ(faults, "");
}

TEST_F(PlayerRoad, SessionsEndOnceAndAreTakenUpAgain) {
    DataCenter::Instance()->InitDataCenter();
    auto& owner = *CSBehaviour::Instance();
    EXPECT_EQ(ProtocolGame_SendRequest::GetTeam(), nullptr);
    int connected = 0;
    std::vector<Commands> closed;
    owner.OnConnect.Add([&](Commands) { ++connected; });
    owner.OnClose.Add([&](Commands why) {
        closed.push_back(why);
        owner.Connect("127.0.0.1", options.port, "ben's token", true); // from inside the old session's last pass
    });
    auto idle = [&] { return owner.IsConnected() && !owner.isRequesting(); };
    auto answered = [&] {
        auto request = ProtocolGame_SendRequest::GetTeam();
        return request && Until([&] { return request->IsClientProccessed; });
    };
    owner.Connect("127.0.0.1", options.port, "anna's token", true);
    ASSERT_TRUE(Until(idle));
    EXPECT_TRUE(answered());

    owner.ReConnect(); // a new socket, but no new conversation
    EXPECT_TRUE(answered());
    EXPECT_EQ(connected, 1);
    EXPECT_EQ(server.Sessions(), 1u);
    EXPECT_TRUE(closed.empty());

    const int64_t anna = DataCenter::UserId();
    server.Dismiss(server.world.PlayerOf("anna's token"), Commands::CmdMaintain);
    ASSERT_TRUE(Until([&] { return DataCenter::UserId() != anna; }));
    ASSERT_TRUE(Until(idle));
    EXPECT_TRUE(answered());
    EXPECT_EQ(closed, std::vector{Commands::CmdMaintain});
    EXPECT_EQ(connected, 2);
}

} // namespace
