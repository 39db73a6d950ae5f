// The server loses nothing that it has answered, and does nothing that it has refused.
#include "engine/io/Files.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/Operation.h"
#include "server/Server.h"
#include "server/web/WebServer.h"
#include "tests/NotRoot.h"
#include "tests/server/GameServerTest.h"

#include <boost/json/value.hpp>
#include <csignal>
#include <future>
#include <httplib.h>
#include <malloc.h>
#include <sqlite3.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace server;
using Tolvan::W5::Common::OperationCode;

namespace {

struct TestPurse {
    int given = 0, got = 0;
    using Wire = MEMBERS(TestPurse, given, got);
};
struct TestLedger {
    int gifts = 0;
    std::string notes;
    using Wire = MEMBERS(TestLedger, gifts, notes);
};

constexpr OperationCode Gift = OperationCode::TalentLevelUp; // a code that no screen sends
constexpr int Berta = 10001, BreaksOff = 1;

const bool giftKnown =
    AddOperation(Gift, [](GameServer& server, Player& player, const OpInfo& request, OpInfo& answer) {
        answer.Int32_0 = ++player.Kept<TestPurse>().given;
        Player& other = *server.world.Change(Berta);
        ++other.Kept<TestPurse>().got;
        server.Push(other, {.Int32_0 = 5});
        ++server.world.store.Change<TestLedger>().gifts;
        if (request.Int32_0 == BreaksOff) throw std::runtime_error("broken on purpose");
        return int(ErrorCode::OK);
    });

WEB_CALL(API_TestGift) {
    ++server.world.store.Change<TestLedger>().gifts;
    return Refusal(ErrorCode::OK);
}
WEB_CALL(API_TestAccount) { // the second caller needs no password
    if (!server.world.store.Look<TestLedger>("account"))
        server.world.store.Change<TestLedger>("account").gifts = int(call.passwords.New("secret").salt.size());
    return Refusal(ErrorCode::OK);
}
WEB_CALL(API_TestGifts) {
    const auto* ledger = server.world.store.Look<TestLedger>();
    return std::to_string(ledger ? ledger->gifts : 0);
}

struct KeepingTest : GameServerTest {
    const std::string file =
        std::string(SCRATCH_DIR) + "/" + testing::UnitTest::GetInstance()->current_test_info()->name() + ".db";

    void SetUp() override {
        ASSERT_TRUE(giftKnown);
        engine::CreateFolder(SCRATCH_DIR);
        engine::DeleteFile(file);
        engine::DeleteFile(file + "-wal");
        Restart();
        game.world.PlayerOf("berta");
    }
    void Restart() {
        game.Close();
        ASSERT_EQ(game.Open({.port = 0, .state = file}), "");
    }
    std::vector<int> Counts() {
        auto* ledger = game.world.store.Look<TestLedger>();
        return {game.world.PlayerOf("a secret token").Kept<TestPurse>().given,
                game.world.Find(Berta)->Kept<TestPurse>().got, ledger ? ledger->gifts : 0};
    }
    std::string Bytes() {
        std::string bytes;
        engine::ReadFile(file, bytes);
        return bytes;
    }
    static void DoOnAFullDisk(size_t longestFile, const std::function<void()>& deed) {
        rlimit usual{};
        ::getrlimit(RLIMIT_FSIZE, &usual);
        const rlimit diskFull{longestFile, usual.rlim_max};
        auto handler = std::signal(SIGXFSZ, SIG_IGN);
        ::setrlimit(RLIMIT_FSIZE, &diskFull);
        deed();
        ::setrlimit(RLIMIT_FSIZE, &usual);
        std::signal(SIGXFSZ, handler);
    }
};

} // namespace

TEST_F(KeepingTest, AGameGoesOnTomorrowAndNothingIsDoneTwice) {
    game.world.PlayerOf("a secret token").state.Heros[80] =
        engine::New<Tolvan::W5::Common::ProtoHero>({.Id = 80, .Armor = "x\"1"});
    for (uint32_t day = 1; day <= 2; ++day) {
        TestClient client(game.Port(), "a secret token");
        Run(50, client);
        client.Ask(7, Gift); // it comes again on the second day
        client.Ask(7 + day, OperationCode::Login);
        Run(500, client);
        ASSERT_EQ(client.heard.size(), 2u);
        EXPECT_EQ(client.heard[0].Int32_0, 1);
        EXPECT_EQ(client.heard[1].Heros.at(80)->Armor, "x\"1");
        Restart();
    }
    EXPECT_EQ(Counts(), (std::vector{1, 1, 1}));
    game.Close();
    EXPECT_EQ(Bytes().find("a secret token"), std::string::npos);
}

TEST_F(KeepingTest, AKillLosesNothingThatWasAnswered) {
    int answered = 0;
    uint32_t serial = 0;
    for (int round = 0; round < 6; ++round) {
        game.Close();
        int port = 0, channel[2];
        ASSERT_EQ(::pipe(channel), 0);
        const pid_t child = ::fork();
        if (child == 0) {
            ::alarm(60);
            game.Open({.port = 0, .state = file});
            port = game.Port();
            if (::write(channel[1], &port, sizeof port) < 0) ::_exit(1);
            for (;;) game.Wait(), game.Step(now += 20);
        }
        ASSERT_EQ(::read(channel[0], &port, sizeof port), ssize_t(sizeof port));
        ::close(channel[0]), ::close(channel[1]);

        TestClient client(port, "a secret token");
        for (int i = 0; i < 4000 && client.heard.size() < size_t(2 + round); ++i) {
            if (client.kcp && client.kcp->WaitSnd() < 2) client.Ask(++serial, Gift), client.kcp->Flush();
            client.socket.Readable(5);
            client.Step(now += 10);
        }
        ::kill(child, SIGKILL);
        ::waitpid(child, nullptr, 0);
        client.Step(now);
        ASSERT_FALSE(client.heard.empty());
        answered = client.heard.back().Int32_0;

        Restart();
        const std::vector counts = Counts();
        EXPECT_GE(counts[0], answered);
        EXPECT_EQ(counts, std::vector(3, counts[0]));
    }
}

// The log that is beside the file after a crash belongs to the file that was there before.
TEST_F(KeepingTest, ACopyTakesThePlaceOfTheFileAfterACrash) {
    auto give = [this](int gifts) {
        game.world.store.Change<TestLedger>().gifts = gifts;
        ASSERT_TRUE(game.world.Commit());
    };
    auto read = [this](const std::string& end) {
        std::string bytes;
        EXPECT_TRUE(engine::ReadFile(file + end, bytes));
        return bytes;
    };
    give(1);
    game.Close();
    const std::string first = read(""); // a copy by hand
    Restart();
    give(2);
    ASSERT_EQ(game.world.store.Copy(file + ".copy"), "");
    give(3);
    const std::string crashed = read(""), log = read("-wal");
    for (auto& [bytes, gifts] : {std::pair{first, 1}, {read(".copy"), 2}, {crashed, 3}}) {
        game.Close();
        ASSERT_TRUE(engine::WriteFile(file, bytes) && engine::WriteFile(file + "-wal", log));
        Restart();
        EXPECT_EQ(game.world.store.Look<TestLedger>()->gifts, gifts);
    }

    game.Close(); // and if the log can't be removed, the server doesn't start
    ASSERT_TRUE(engine::WriteFile(file, first) && engine::WriteFile(file + "-wal", log));
    sqlite3_vfs* disk = sqlite3_vfs_find(nullptr);
    const auto refuse = +[](const char*) { return errno = EACCES, -1; };
    disk->xSetSystemCall(disk, "unlink", reinterpret_cast<sqlite3_syscall_ptr>(refuse));
    EXPECT_NE(game.Open({.port = 0, .state = file}).find("cannot be written"), std::string::npos);
    disk->xSetSystemCall(disk, "unlink", nullptr);
    EXPECT_TRUE(Bytes() == first);
}

TEST_F(KeepingTest, TheGameGoesOnWhileACopyIsMade) {
    game.Close();
    Database players, copied;
    ASSERT_EQ(players.Open(file, [](auto&) { return true; }), "");
    const std::string page(4000, 'x');
    std::vector<std::string> keys;
    for (int i = 0; i < 4000; ++i) keys.push_back(std::to_string(i));
    std::vector<Database::Row> rows;
    for (auto& key : keys) rows.push_back({"Page", key, page});
    ASSERT_EQ(players.Write(rows), "");

    std::atomic<bool> done = false;
    std::jthread copier([&] {
        EXPECT_EQ(players.Copy(file + ".copy"), "");
        done = true;
    });
    int writes = 0;
    for (; !done; ++writes) {
        const std::string count = std::to_string(writes);
        ASSERT_EQ(players.Write({{"Page", "0", count}, {"Page", "3999", count}}), "");
    }
    EXPECT_GT(writes, 10);
    copier.join();
    std::map<std::string, std::string> found;
    const auto note = [&](auto& row) { return found[std::string(row.key)] = row.text, true; };
    ASSERT_EQ(copied.Open(file + ".copy", note), "");
    EXPECT_GE(found.size(), keys.size());
    EXPECT_GT(engine::ToInt(found["0"]), 0);
    EXPECT_EQ(found["0"], found["3999"]);
}

TEST_F(KeepingTest, ACopyForWhichThereIsNoRoomLeavesOnlyTheOneBefore) {
    std::string fault;
    DoOnAFullDisk(30'000, [&] { fault = game.world.store.Copy(file + ".copy"); }); // enough for the file
    EXPECT_EQ(fault, "");
    game.world.store.Change<TestLedger>("long").notes = std::string(8'000'000, 'x');
    ASSERT_TRUE(game.world.Commit() && engine::WriteFile(file + ".copy", "the one before"));
    DoOnAFullDisk(4'000'000, [&] { fault = game.world.store.Copy(file + ".copy"); });
    EXPECT_NE(fault.find("space on the disk"), std::string::npos) << fault;
    std::string copy;
    EXPECT_TRUE(engine::ReadFile(file + ".copy", copy));
    EXPECT_EQ(copy, "the one before");
    for (const char* rest : {".copy.next", ".copy.next-journal"}) EXPECT_FALSE(engine::FileExists(file + rest)) << rest;
}

TEST_F(KeepingTest, ARequestThatFailsChangesNobody) {
    TestClient anna(game.Port(), "a secret token"), berta(game.Port(), "berta"), newcomer(game.Port(), "carla");
    Run(50, anna, berta, newcomer);
    berta.Ask(1, OperationCode::Ping);
    Run(300, anna, berta);
    anna.Ask(1, Gift);
    anna.Send({.SerialNumber = 2, .OpCode = Gift, .Int32_0 = BreaksOff}); // in the same commit
    Run(300, anna, berta);
    EXPECT_EQ(Counts(), (std::vector{1, 1, 1}));

    DoOnAFullDisk(0, [&] {
        anna.Ask(3, Gift);
        anna.Ask(1, Gift);
        newcomer.Ask(1, OperationCode::Login);
        Run(300, anna, berta, newcomer);
    });
    EXPECT_EQ(Counts(), (std::vector{1, 1, 1}));
    EXPECT_EQ(game.world.Count(), 2u);
    EXPECT_EQ(berta.heard.size(), 2u); // her ping, and one push

    anna.Ask(3, Gift);
    newcomer.Ask(1, OperationCode::Login);
    Run(300, anna, berta, newcomer);
    std::vector<int> codes;
    for (TestClient* client : {&anna, &newcomer})
        for (auto& answer : client->heard) codes.push_back(answer.ReturnCode);
    constexpr int Refused = ErrorCode::ServerError;
    EXPECT_EQ(codes, (std::vector{0, Refused, Refused, 0, 0, Refused, 0}));
    EXPECT_EQ(game.world.Count(), 3u);
    EXPECT_TRUE(log.Contains("can be saved again"));
    Restart();
    EXPECT_EQ(Counts(), (std::vector{2, 2, 2}));
    EXPECT_EQ(game.world.Count(), 2u); // the newcomer has only looked in
}

TEST_F(KeepingTest, LettersThatNobodySeesLeaveTheNamesThatAreKept) {
    auto name = [this]() -> auto& { return game.world.PlayerOf("berta").state.User->Name; };
    name() = "Ber\u200bta\U000e0100";
    Restart();
    EXPECT_EQ(name(), "Berta");
}

static void FillDisk(bool full) {
    sqlite3_vfs* disk = sqlite3_vfs_find(nullptr);
    const auto refuse = +[] { return errno = ENOSPC, ssize_t(-1); };
    for (const char* call : {"write", "pwrite", "pwrite64"})
        disk->xSetSystemCall(disk, call, full ? reinterpret_cast<sqlite3_syscall_ptr>(refuse) : nullptr);
}

static std::future<std::string> Ask(const WebServer& web, const std::string& call) {
    return std::async(std::launch::async, [&web, call] {
        httplib::Client client(web.Address());
        client.set_read_timeout(60); // a busy machine takes its time to stretch a password
        const auto reply = client.Post("/api/" + call);
        return reply ? reply->body : "none";
    });
}

TEST_F(KeepingTest, WebCallsThatWaitTogetherAreSavedTogetherOrElseEachByItself) {
    static int writes, refused; // writes so far, and how many of the next ones the disk refuses
    const auto write = +[](int to, const void* bytes, size_t size, off_t at) {
        ++writes;
        return refused > 0 ? (--refused, errno = ENOSPC, -1) : ::pwrite(to, bytes, size, at);
    };
    sqlite3_vfs* disk = sqlite3_vfs_find(nullptr);
    for (const char* call : {"pwrite", "pwrite64"})
        disk->xSetSystemCall(disk, call, reinterpret_cast<sqlite3_syscall_ptr>(write));

    FairLock lock;
    WebServer web(game, lock);
    ASSERT_EQ(web.Open({}), "");
    constexpr int all = 40;
    int given = 0;
    for (const int faults : {0, 1, 1'000'000}) {
        std::vector<std::future<std::string>> gifts;
        std::unique_lock step(lock);
        for (int i = 0; i < all; ++i) gifts.push_back(Ask(web, "API_TestGift"));
        std::this_thread::sleep_for(std::chrono::milliseconds(200)); // until they wait for the game
        auto count = Ask(web, "API_TestGifts");
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        writes = 0;
        refused = faults;
        step.unlock();

        const bool saves = faults <= 1;
        for (auto& gift : gifts) EXPECT_EQ(gift.get(), Refusal(saves ? ErrorCode::OK : ErrorCode::ServerError));
        if (saves) given += all;
        EXPECT_EQ(count.get(), std::to_string(given));
        if (faults == 0) EXPECT_LT(writes, all);
    }
    refused = 0;
    FillDisk(false);
    web.Close();
    Restart();
    EXPECT_EQ(game.world.store.Look<TestLedger>()->gifts, given);
}

TEST_F(KeepingTest, AWebCallThatReliedOnAnUnsavedOneIsNotTold) {
    FairLock lock;
    WebServer web(game, lock);
    ASSERT_EQ(web.Open({}), "");
    std::vector<std::future<std::string>> calls;
    std::unique_lock step(lock);
    for (int i = 0; i < 2; ++i) {
        calls.push_back(Ask(web, "API_TestAccount"));
        std::this_thread::sleep_for(std::chrono::milliseconds(200)); // until it waits for the game
        if (i > 0) continue;
        step.unlock(); // the first learns that it lacks a password
        step.lock();
        std::this_thread::sleep_for(std::chrono::milliseconds(300)); // until it is stretched
    }
    FillDisk(true);
    step.unlock();
    for (auto& call : calls) EXPECT_EQ(call.get(), Refusal(ErrorCode::ServerError));
    FillDisk(false);
}

// Forgetting the newcomer's conversation to make room also removes the player, which cannot be saved either.
TEST_F(KeepingTest, AWebCallThatLacksAPasswordOutlastsAFullDiskAndFullConversations) {
    TestClient newcomer(game.Port(), "another token");
    Run(50, newcomer);
    newcomer.Ask(1, OperationCode::Login);
    while (game.Buffered() == 0) Run(10, newcomer); // until the answer is on its way
    game.limits.buffered = 0;

    ::mallopt(M_PERTURB, 1); // fills new memory, where a missing reply might pass for an empty one
    FairLock lock;
    WebServer web(game, lock);
    ASSERT_EQ(web.Open({}), "");
    std::vector<std::future<std::string>> calls;
    std::unique_lock step(lock);
    for (const char* call : {"API_TestAccount", "API_TestGift"}) {
        calls.push_back(Ask(web, call));
        std::this_thread::sleep_for(std::chrono::milliseconds(200)); // until it waits for the game
    }
    FillDisk(true);
    step.unlock();
    for (auto& call : calls) EXPECT_EQ(call.get(), Refusal(ErrorCode::ServerError));
    FillDisk(false);
    ::mallopt(M_PERTURB, 0);
}

TEST_F(KeepingTest, WhatWasNeverAcknowledgedIsToldToTheNextConversation) {
    static constexpr int purchase = 5;
    uint32_t serial = 0;
    auto timesTold = [&] {
        TestClient berta(game.Port(), "berta");
        Run(50, berta);
        berta.Ask(++serial, OperationCode::Ping);
        Run(500, berta);
        EXPECT_FALSE(berta.heard.at(0).DictI32.contains(purchase)) << "the news is about records that come first";
        return std::ranges::count_if(berta.heard, [](auto& push) { return push.DictI32.contains(purchase); });
    };
    for (bool restarts : {false, true}) {
        EXPECT_EQ(timesTold(), 0);
        game.Push(*game.world.Find(Berta),
                  {.DictI32 = {{purchase, 1}}}); // the conversation is open, but nobody is there
        Run(10'000);
        if (restarts) Restart();
        EXPECT_EQ(timesTold(), 1);
    }

    game.Push(*game.world.Find(Berta), {.DictI32 = {{purchase, 1}}});
    TestClient berta(game.Port(), "berta"); // comes in while the disk is full, and stays
    Run(50, berta);
    FillDisk(true);
    berta.Ask(++serial, OperationCode::Ping);
    Run(300, berta);
    FillDisk(false);
    berta.Ask(++serial, OperationCode::Ping);
    Run(500, berta);
    EXPECT_EQ(timesTold(), 1);
    EXPECT_EQ(timesTold(), 0);

    TestClient deaf(game.Port(), "berta"); // what it says now was on its way before it could hear the news
    Run(50, deaf);
    deaf.Ask(++serial, OperationCode::Ping);
    Run(500, deaf);
    game.Push(*game.world.Find(Berta), {.DictI32 = {{purchase, 1}}});
    Run(50);
    deaf.Ask(++serial, OperationCode::Ping);
    deaf.kcp->Flush();
    Run(50);
    EXPECT_EQ(timesTold(), 1);
}

// Whoever plays alone can do something about their disk; players on a server elsewhere can't.
TEST_F(KeepingTest, AFullDiskIsNamedToItsOwner) {
    for (auto [own, told] : {std::pair{true, 80150087}, {false, int(ErrorCode::ServerError)}}) {
        Server server;
        game.Close();
        ASSERT_EQ(server.Start({.port = 0, .state = file, .stepped = true, .own = own}), "");
        TestClient anna(server.Port(), "a secret token");
        auto run = [&] {
            for (int i = 0; i < 30; ++i) anna.Step(now += 10), server.Step(now);
        };
        run();
        httplib::Client web(server.WebAddress());
        web.set_read_timeout(60); // a busy machine takes its time to stretch a password
        FillDisk(true);
        anna.Ask(1, Gift);
        run();
        const auto login = web.Post("/api/API_Login", httplib::Params{{"u", "anna"}, {"p", "long and random"}});
        const auto page = web.Post("/page/HTML_Register", httplib::Params{{"sent", "1"},
                                                                          {"account", "berta"},
                                                                          {"password", "seven lamps"},
                                                                          {"recovery", "harbour stair"}});
        FillDisk(false);
        ASSERT_EQ(anna.heard.size(), 1u);
        EXPECT_EQ(anna.heard[0].ReturnCode, told);
        ASSERT_TRUE(login);
        EXPECT_EQ(login->body, Refusal(told));
        ASSERT_TRUE(page);
        EXPECT_NE(page->body.find(std::to_string(told)), page->body.npos) << page->body;
    }
}

TEST_F(KeepingTest, WhatIsTakenBackIsAsItWasLastSaved) {
    Store& store = game.world.store;
    auto gifts = [&] {
        auto* ledger = store.Look<TestLedger>("spring");
        return ledger ? ledger->gifts : 0;
    };
    store.Change<TestLedger>("spring").gifts = 1;
    Restart();
    for (int saved : {1, 2, 1}) { // read from the file, then written by this run, then what it was before
        store.Change<TestLedger>("spring").gifts = saved;
        EXPECT_EQ(store.Commit(), "");
        store.Change<TestLedger>("spring").gifts = 7;
        store.Reject();
        EXPECT_EQ(gifts(), saved);
        store.Remove<TestLedger>("spring");
        store.Reject();
        EXPECT_EQ(gifts(), saved);
    }
    Restart();
    EXPECT_EQ(gifts(), 1);
}

TEST_F(KeepingTest, ARecordThatWasTakenBackAndNeverSavedLeavesTheMemory) {
    game.world.store.Change<TestLedger>("never");
    const std::weak_ptr<void> record = game.world.store.Record(Kind::Of<TestLedger>(), "never");
    ASSERT_FALSE(record.expired());
    game.world.store.Reject();
    EXPECT_TRUE(record.expired());
}

TEST_F(KeepingTest, WhoeverCameOrWentInWorkThatBreaksOffDidNot) {
    World& world = game.world;
    const Player& anna = world.PlayerOf("anna");
    const int64_t id = anna.state.User->Id;
    ASSERT_TRUE(game.Commit());
    const size_t all = world.Count();
    const auto breakOff = [&](auto work) {
        EXPECT_ANY_THROW(game.Do([&] { work(), throw std::runtime_error("broken on purpose"); }));
        EXPECT_EQ(world.Count(), all);
        EXPECT_EQ(world.Find(id), &anna);
    };
    breakOff([&] { world.PlayerOf("berta"); });
    breakOff([&] { world.Remove(anna); });
}

// The player's first conversation ends later, and still refers to a player who was never saved.
TEST_F(KeepingTest, APlayerMadeAnewAfterAFullDiskStays) {
    TestClient first(game.Port(), "carla");
    Run(50, first);
    FillDisk(true);
    first.Ask(1, OperationCode::Login);
    Run(300, first);
    FillDisk(false);
    ASSERT_EQ(first.heard.size(), 1u);
    EXPECT_EQ(first.heard[0].ReturnCode, ErrorCode::ServerError);
    EXPECT_EQ(game.world.Count(), 1u);

    game.LetIn(game.world.KeyOf("carla"), "127.0.0.1"); // a login by the web API; the player comes soon
    game.Commit();
    Run(200'000);
    EXPECT_EQ(game.Sessions(), 0u);
    EXPECT_EQ(game.world.Count(), 2u);
}

TEST_F(KeepingTest, AStateThatCannotBeUsedStopsTheStartAndStays) {
    GameServer second;
    EXPECT_NE(second.Open({.port = 0, .state = file}).find(file + " is in use"), std::string::npos);
    EXPECT_NE(second.Open({.port = 0, .state = file + "/below"}).find("cannot be written"), std::string::npos);
    game.Close();
    const std::string good = Bytes();

    // A foreign log that cannot be taken away.
    const std::string folder = file + ".folder", locked = folder + "/players.db";
    engine::CreateFolder(folder);
    ASSERT_TRUE(engine::WriteFile(locked, good) && engine::WriteFile(locked + "-wal", "a log"));
    ASSERT_EQ(::chmod(locked.c_str(), 0666) | ::chmod(folder.c_str(), 0555), 0);
    if (const NotRoot user(folder); user.isPossible)
        EXPECT_NE(second.Open({.port = 0, .state = locked}).find("cannot be written"), std::string::npos);
    ::chmod(folder.c_str(), 0755);

    auto refused = [&](const std::string& what) {
        const std::string before = Bytes();
        EXPECT_TRUE(game.Open({.port = 0, .state = file}).starts_with(file + " holds no saved game")) << what;
        game.Close();
        EXPECT_TRUE(Bytes() == before) << what;
    };
    for (const std::string& foreign : {std::string("{\"players\": {}}"), good.substr(0, 5000), std::string()}) {
        engine::WriteFile(file, foreign);
        refused("another kind of file, half of one, or nothing");
    }
    for (const char* damage : {"PRAGMA application_id = 7", "PRAGMA user_version = 2", "DROP TABLE kept",
                               "UPDATE kept SET record = '{'", "UPDATE kept SET record = '{}'",
                               "UPDATE kept SET record = replace(record, '\"pieces\":0', '\"pieces\":[]')"}) {
        engine::WriteFile(file, good);
        engine::DeleteFile(file + "-wal");
        sqlite3* database = nullptr;
        sqlite3_open(file.c_str(), &database);
        EXPECT_EQ(sqlite3_exec(database, damage, nullptr, nullptr, nullptr), SQLITE_OK);
        sqlite3_close(database);
        refused(damage);
    }
}

// Records are kept by the names of their structs and members. A renamed one would be read as empty.
TEST_F(KeepingTest, ASavedGameLosesNothingToANewName) {
    std::string text;
    engine::JsonValue saved;
    ASSERT_TRUE(engine::ReadFile(SOURCE_DIR "/tests/server/saved_game.json", text) && engine::ParseJson(text, saved));
    engine::EachMember(saved,
                       [](std::string_view name, auto&) { EXPECT_TRUE(Kind::Find(name)) << name << " is lost"; });
    for (auto& [name, kind] : Kind::All()) {
        if (name.starts_with("Test")) continue;
        const engine::JsonValue* before = engine::JsonMember(saved, name);
        ASSERT_TRUE(before) << name << " is new: put one into saved_game.json";
        const auto record = kind->make();
        kind->read(*before, record.get());
        engine::JsonWriter expected(true), now(true);
        expected.Write(*before);
        kind->write(now, record.get());
        EXPECT_EQ(expected.Text(), now.Text())
            << "What " << name << " has lost, all players lose. What it has gained, put into saved_game.json.";
    }
}

TEST_F(KeepingTest, OwnTokensLeadToOnePlayerUntilItIsGone) {
    const std::string first = game.world.NewToken("account"), second = game.world.NewToken("account");
    const int64_t id = game.world.PlayerOf(first).state.User->Id;
    Restart();
    EXPECT_EQ(game.world.PlayerOf(second).state.User->Id, id);
    game.world.Remove(*game.world.Find(id));
    Restart();
    EXPECT_EQ(game.world.Refusal(first), Commands::CmdTokenMiss);
    EXPECT_GT(game.world.PlayerOf("somebody else").state.User->Id, id);
}
