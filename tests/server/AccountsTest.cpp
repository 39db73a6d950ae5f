// Accounts of the web API, and the purchases that a channel reports.
#include "engine/io/Files.h"
#include "engine/service/OwnMembers.h"
#include "game/net/web/Responses.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/Goods.h"
#include "server/Mail.h"
#include "server/OpenChapters.h"
#include "server/web/OwnAccounts.h"
#include "server/web/WebServer.h"
#include "tests/server/GameServerTest.h"

#include <filesystem>
#include <future>

using namespace server;
using Tolvan::W5::Common::VaryType;

namespace {

struct AccountsTest : GameServerTest {
    server::FairLock lock;
    WebServer web{game, lock};

    Response_GetLoginToken Call(const std::string& name, std::map<std::string, std::string> fields,
                                const std::string& from = "") {
        Response_GetLoginToken reply{.Status = -1};
        engine::FromJson(web.Answer({.path = "/api/" + name, .fields = fields, .from = from}).body, reply);
        return reply;
    }
    Response_GetLoginToken LogIn(const std::string& member, const std::string& secret) {
        return Call("API_Login", {{"u", member}, {"p", secret}});
    }
    std::string Send(const std::string& page, std::map<std::string, std::string> fields, const std::string& from = "") {
        fields.insert({{"sent", "1"}, {"account", "anna"}});
        return web.Answer({.path = "/page/" + page, .fields = fields, .from = from}).body;
    }
    void RegisterAnna() { Send("HTML_Register", {{"password", "seven lamps"}, {"recovery", "harbour stair"}}); }
    Response_GetLoginToken LogInAnna(const std::string& password) {
        return Call("API_Login", {{"r", "1001"}, {"u", "anna"}, {"p", password}});
    }
    int Order(const std::string& order, const std::string& product, const std::string& secret = "anna's secret",
              const std::string& late = "") {
        return Call("API_ChannelOrder",
                    {{"u", "anna"}, {"p", secret}, {"order", order}, {"product", product}, {"late", late}})
            .Status;
    }
};

} // namespace

TEST_F(AccountsTest, AMemberNeedsItsSecretAndAlwaysIsTheSamePlayer) {
    const ServerOptions options{.port = 0, .state = SCRATCH_DIR "/accounts.db"};
    engine::CreateFolder(SCRATCH_DIR);
    engine::DeleteFile(options.state);
    ASSERT_EQ(game.Open(options), "");
    const auto first = LogIn("anna", "anna's secret");
    EXPECT_EQ(std::tuple(first.Status, first.First, first.RealName), std::tuple(0, 1, true));
    const auto published = LogIn("id and secret", "id and secret");
    EXPECT_EQ(published.Status, 0);
    EXPECT_FALSE(game.world.store.Changed());                                // it is on disk
    for (auto& login : {first, published}) game.world.PlayerOf(login.Token); // they play, or they would not be kept
    game.Close();
    std::string bytes;
    engine::ReadFile(options.state, bytes);
    EXPECT_EQ(bytes.find("anna's secret"), std::string::npos);
    EXPECT_EQ(bytes.find("id and secret"), std::string::npos);
    EXPECT_EQ(bytes.find(first.Token), std::string::npos);

    ASSERT_EQ(game.Open(options), "");
    const auto second = LogIn("anna", "anna's secret");
    EXPECT_EQ(std::tuple(second.UserId, second.First), std::tuple(first.UserId, 0));
    EXPECT_EQ(&game.world.PlayerOf(first.Token), &game.world.PlayerOf(second.Token));
    EXPECT_EQ(LogIn("id and secret", "id and secret").UserId, published.UserId);
    EXPECT_NE(LogIn("id and secret", "a guess").UserId, published.UserId);
    EXPECT_NE(LogIn("berta", "anna's secret").UserId, first.UserId);
    for (auto [member, secret] : {std::pair{"anna", "a guess"}, {"anna", ""}, {"carla", ""}, {"", "x"}}) {
        EXPECT_NE(LogIn(member, secret).Status, 0);
        EXPECT_EQ(LogIn(member, secret).Token, "");
    }
}

// A new member accepts any secret, so a linked login that was left over would have led to that member's player.
TEST_F(AccountsTest, ADeletedMemberLeavesNoWayToItsNextPlayer) {
    const std::map<std::string, std::string> google{{"method", "google"}, {"u", "marten"}, {"p", "a key"}};
    auto link = google;
    link["t"] = LogIn("anna", "anna's secret").Token;
    ASSERT_EQ(Call("API_Bind", link).Status, 0);
    ASSERT_EQ(Call("API_ChannelWithdrawal", {{"u", "anna"}, {"p", "anna's secret"}}).Status, 0);
    const auto marten = Call("API_Login", google), stranger = LogIn("anna", "a guess");
    ASSERT_EQ(std::tuple(marten.Status, stranger.Status), std::tuple(0, 0));
    EXPECT_NE(marten.UserId, stranger.UserId);
}

TEST_F(AccountsTest, ABlankThatNobodySeesMakesNoOtherAccount) {
    const auto logIn = [&](const std::string& name) {
        return Call("API_Login", {{"r", "1001"}, {"u", name}, {"p", "seven lamps"}}).UserId;
    };
    const std::map<std::string, std::string> secrets{{"password", "seven lamps"}, {"recovery", "harbour stair"}};
    auto berta = secrets;
    berta["account"] = "Berta ";
    Send("HTML_Register", berta);
    EXPECT_NE(logIn("berta"), 0);
    for (const char* name : {"Berta ", " berta", "berta\u3000"}) EXPECT_EQ(logIn(name), logIn("berta")) << name;
    berta["account"] = "berta";
    EXPECT_EQ(Send("HTML_Register", berta).find("webview://"), std::string::npos); // it is taken

    game.world.store.Change<OwnAccount>("carla ") = *game.world.store.Look<OwnAccount>("berta"); // an earlier version's
    EXPECT_EQ(logIn("Carla"), logIn("berta"));
}

TEST_F(AccountsTest, AnOrderIsCreditedOnceAndByItsRow) {
    FileDataManager::InitDataManager("ItemRecord", R"([{"id": 43000001}, {"id": 43000002}])", game.world.tables);
    FileDataManager::InitDataManager("RechargeRecord", R"([
        {"id": 51, "GoogleProductId": "few", "quantity": 60, "firstCharge": 60, "extraDiamonds": 6, "frequency": 9, "rice": 120},
        {"id": 52, "GoogleProductId": "pack", "item": "43000001*700", "frequency": 1, "rice": 370},
        {"id": 53, "GoogleProductId": "card", "type": 3, "frequency": 9}])",
                                     game.world.tables);
    const auto may = engine::DateTime::Of(2031, 5, 30);
    game.world.clock.Set(may);
    const std::string token = LogIn("anna", "anna's secret").Token;
    Player& player = game.world.PlayerOf(token);
    const int64_t gold = Owned(player, GoldId), crystals = Owned(player, CrystalID);
    TestClient client(game.Port(), token);
    Run(50, client);
    client.Ask(1, TestClient::OperationCode::Login);
    Run(300, client);
    EXPECT_EQ(client.heard.at(0).Charges.size(), 3u);

    for (const char* order : {"a", "a", "b"}) EXPECT_EQ(Order(order, "few"), 0);
    EXPECT_EQ(Order("c", "pack"), 0);
    EXPECT_EQ(Order("d", "pack"), ErrorCode::PurchaseTimes);
    // An order that is reported late was paid while the server was away.
    for (int times = 0; times < 2; ++times) EXPECT_EQ(Order("d", "pack", "anna's secret", "1"), 0);
    EXPECT_NE(Order("a", "card"), 0);
    EXPECT_NE(Order("e", "nothing"), 0);
    EXPECT_NE(Order("f", "few", "a guess"), 0);
    EXPECT_EQ(Owned(player, CrystalID), crystals + 120 + 66);
    EXPECT_EQ(Owned(player, GoldId), gold + 2 * 700);
    Run(300, client);
    ASSERT_EQ(client.heard.size(), 5u);
    OpInfo& news = client.heard.back();
    EXPECT_EQ(news.ViewItems.at(0)->Count, 700);
    EXPECT_EQ(news.Charges.at(52)->Times, 1);
    EXPECT_TRUE(news.DictI32.contains(52));
    EXPECT_EQ(news.DictI32[VaryType::ChargeTotalPerMonth], 980);

    for (const char* order : {"g", "h"}) EXPECT_EQ(Order(order, "card"), 0);
    EXPECT_EQ(player.state.Charges.at(53)->Timeout, may.AddSeconds(60 * 86400));
    game.world.clock.Advance(3 * 86400);
    client.Ask(2, TestClient::OperationCode::Login);
    Run(500, client);
    EXPECT_EQ(client.heard.back().DictI32.at(VaryType::ChargeTotalPerMonth), 0);
    EXPECT_FALSE(client.heard.back().DictI32.contains(52)); // or every login would thank for it again
}

TEST_F(AccountsTest, AGuestKeepsItsPlayerWhenItBecomesAnAccount) {
    const ServerOptions options{.port = 0, .state = SCRATCH_DIR "/guests.db"};
    engine::CreateFolder(SCRATCH_DIR);
    engine::DeleteFile(options.state);
    ASSERT_EQ(game.Open(options), "");
    web.secrets.GuestPWD = "guests";
    EXPECT_EQ(Call("API_Anon", {{"u", "device"}, {"p", "a guess"}}).Token, "");
    const auto guest = Call("API_Anon", {{"u", "device"}, {"p", "guests"}});
    EXPECT_EQ(Call("API_Anon", {{"u", "device"}, {"p", "guests"}}).UserId, guest.UserId);

    auto bind = [&](const std::string& token) {
        return web
            .Answer({.path = "/page/HTML_Binding",
                     .fields = {{"token", token},
                                {"sent", "1"},
                                {"account", "<anna>"},
                                {"password", "seven lamps"},
                                {"recovery", "harbour stair"}}})
            .body;
    };
    EXPECT_EQ(bind("nobody's").find("seven lamps"), std::string::npos);
    EXPECT_NE(bind(guest.Token).find("&lt;anna&gt;"), std::string::npos);
    EXPECT_EQ(Call("API_Login", {{"r", "1001"}, {"u", "<anna>"}, {"p", "seven lamps"}}).UserId, guest.UserId);
    EXPECT_NE(LogIn("<anna>", "seven lamps").UserId, guest.UserId); // a channel's member of that name
    EXPECT_NE(Call("API_Anon", {{"u", "device"}, {"p", "guests"}}).UserId, guest.UserId);

    game.Close();
    std::string bytes;
    engine::ReadFile(options.state, bytes);
    for (const char* secret : {"seven lamps", "harbour stair"}) EXPECT_EQ(bytes.find(secret), std::string::npos);
}

TEST_F(AccountsTest, ThePlayersDontWaitWhileAPasswordIsStretched) {
    ExpectFree(lock, [&] {
        for (const char* name : {"berta", "carla", "dora"})
            web.Answer(
                {.path = "/page/HTML_Register",
                 .fields = {
                     {"sent", "1"}, {"account", name}, {"password", "seven lamps"}, {"recovery", "harbour stair"}}});
    });
    EXPECT_TRUE(game.world.store.Look<OwnAccount>("dora"));
}

TEST_F(AccountsTest, WhoeverHasDeletedAMemberIsNotInWithTheNextOneOfThatName) {
    TestClient before(game.Port(), LogIn("anna", "anna's secret").Token);
    Run(50, before);
    before.Ask(1, TestClient::OperationCode::Login);
    Run(300, before);
    ASSERT_EQ(before.heard.size(), 1u);
    Call("API_ChannelWithdrawal", {{"u", "anna"}, {"p", "anna's secret"}});
    ASSERT_EQ(LogIn("anna", "another secret").Status, 0);
    game.Push(*game.world.Players().begin()->second, {.Int32_0 = 5});
    Run(300, before);
    EXPECT_EQ(before.heard.size(), 1u);
    before.Ask(2, TestClient::OperationCode::Login);
    Run(300, before);
    EXPECT_EQ(before.heard.size(), 1u);
}

TEST(Queues, WhoeverAsksForMuchWaitsForAsMuchOfTheOthers) {
    server::Queues<char> waiting;
    for (char one : std::string("SSSpppppppppppp")) waiting.Add(one == 'S' ? "a stranger" : "school", one);
    std::string served;
    while (!waiting.Empty()) {
        served += waiting.Next();
        if (served.back() == 'S') waiting.Charge(4); // as much as five of the others
        if (served.size() == 5) waiting.Add("who comes anew", 'n');
    }
    EXPECT_EQ(served, "SppppnpSpppppSpp");
}

TEST_F(AccountsTest, ANewPasswordEndsEarlierLogins) {
    RegisterAnna();
    const std::string token = LogInAnna("seven lamps").Token;
    TestClient client(game.Port(), token);
    Run(50, client);
    client.Ask(1, TestClient::OperationCode::Login);
    Run(300, client);
    Send("HTML_ChangePwd", {{"password", "a guess"}, {"newpassword", "eight kettles"}});
    EXPECT_EQ(game.world.Refusal(token), Commands::CmdNOP);

    Send("HTML_ChangePwd", {{"password", "seven lamps"}, {"newpassword", "eight kettles"}});
    Run(50, client);
    EXPECT_EQ(client.closed, int(Commands::CmdTokenMiss));
    EXPECT_EQ(game.world.Refusal(token), Commands::CmdTokenMiss);
    EXPECT_EQ(game.world.Refusal(LogInAnna("eight kettles").Token), Commands::CmdNOP);
}

TEST_F(AccountsTest, GuessesAtAnAccountAreLimited) {
    constexpr int TooManyTries = 80995001;
    game.world.clock.Set(engine::DateTime::Of(2031, 5, 30));
    RegisterAnna();
    for (int guess = 0; guess < 4; ++guess) EXPECT_EQ(LogInAnna("a guess").Status, ErrorCode::PasswordError);
    Send("HTML_ResetPwd", {{"recovery", "a guess"}, {"newpassword", "eight kettles"}});
    EXPECT_EQ(LogInAnna("seven lamps").Status, TooManyTries);
    Send("HTML_ResetPwd", {{"recovery", "harbour stair"}, {"newpassword", "eight kettles"}}); // is not even tried

    game.world.clock.Advance(5 * 60);
    EXPECT_EQ(LogInAnna("seven lamps").Status, 0);
    EXPECT_EQ(LogInAnna("a guess").Status, ErrorCode::PasswordError); // the count has started again
    EXPECT_EQ(LogInAnna("seven lamps").Status, 0);

    for (int guess = 0; guess < 5; ++guess) LogInAnna("a guess");
    EXPECT_EQ(LogInAnna("seven lamps").Status, TooManyTries);
    game.world.clock.Advance(-3600); // it was put back
    EXPECT_EQ(LogInAnna("seven lamps").Status, 0);
    game.world.clock.Advance(3600);
    EXPECT_EQ(LogInAnna("seven lamps").Status, 0);
}

TEST_F(AccountsTest, GuessesFromElsewhereKeepNobodyOut) {
    const auto logIn = [&](const std::string& from, const std::string& password, const std::string& device = "") {
        return Call("API_Login", {{"r", "1001"}, {"u", "anna"}, {"p", password}, {"d", device}}, from).Status;
    };
    RegisterAnna();
    EXPECT_EQ(logIn("2001:db8::1", "seven lamps", "her phone"), 0);
    for (int guess = 0; guess < 5; ++guess) logIn("192.0.2.7", "a guess");
    EXPECT_NE(logIn("192.0.2.7", "seven lamps"), 0);
    EXPECT_EQ(logIn("2001:db8::2", "seven lamps"), 0); // the same line on another day
    EXPECT_NE(logIn("198.51.100.3", "seven lamps", "another phone"), 0);
    EXPECT_EQ(logIn("198.51.100.3", "seven lamps", "her phone"), 0);
    for (int guess = 0; guess < 5; ++guess) logIn("198.51.100.3", "a guess", "her brother's phone");
    EXPECT_NE(logIn("198.51.100.3", "seven lamps", "another phone"), 0);
    EXPECT_EQ(logIn("203.0.113.9", "seven lamps", "her phone"), 0);
    for (int guess = 0; guess < 5; ++guess) logIn("203.0.113.9", "a guess", "her phone"); // whoever knows its number
    EXPECT_NE(logIn("203.0.113.9", "seven lamps", "her phone"), 0);
}

TEST_F(AccountsTest, NoAddressTriesAPasswordOnAllAccountsAndWhoeverIsKnownThereGetsIn) {
    const std::string home = "192.0.2.1", shared = "198.51.100.3", right = "seven lamps";
    const auto makeAccount = [&](const std::string& name, const std::string& from) {
        Send("HTML_Register", {{"account", name}, {"password", right}, {"recovery", "harbour stair"}}, from);
    };
    const auto logIn = [&](const std::string& name, const std::string& password, const std::string& from,
                           const std::string& device = "") {
        return Call("API_Login", {{"r", "1001"}, {"u", name}, {"p", password}, {"d", device}}, from).Status;
    };
    for (const char* name : {"anna", "berta", "carla"}) makeAccount(name, home);
    EXPECT_EQ(logIn("carla", right, home, "her phone"), 0);

    game.limits.guesses = 2;
    for (const char* name : {"anna", "berta"}) EXPECT_EQ(logIn(name, "123456", shared), ErrorCode::PasswordError);
    for (const char* name : {"anna", "carla"}) EXPECT_NE(logIn(name, right, shared), 0); // it isn't even tried
    EXPECT_EQ(logIn("anna", right, "203.0.113.9"), 0);
    EXPECT_EQ(logIn("berta", right, home), 0);
    EXPECT_EQ(logIn("carla", right, shared, "her phone"), 0);
    EXPECT_EQ(logIn("carla", right, shared, "her new phone"), 0); // the address is known by now
    makeAccount("dora", shared);
    EXPECT_EQ(logIn("dora", right, shared), 0);

    Run(60'010);
    EXPECT_EQ(logIn("anna", right, shared), 0);
}

TEST_F(AccountsTest, PicturesLieWhereEachPlayerHasFoundTheServer) {
    FileDataManager::InitDataManager("ChapterRecord", R"([{"id": 20510000}])", game.world.tables);
    game.world.pictures["chapter_20510000"] = "http://0.0.0.0:81/served/dare.png";
    for (const std::string base : {"http://127.0.0.2:81", "http://[::1]:81", "https://play.example.org"}) {
        Response_GetLoginToken reply;
        const WebCall login{"/api/API_Login", {{"u", "anna"}, {"p", "secret"}}, base};
        engine::FromJson(web.Answer(login).body, reply);
        Player& player = game.world.PlayerOf(reply.Token);
        ListChapters(game.world, player);
        EXPECT_EQ(player.state.Chapters.at(20510000)->URL2, base + "/served/dare.png");
    }
}

TEST_F(AccountsTest, AGiftIsForTheEditionOfTheLastLogin) {
    FileDataManager::InitDataManager(
        "GiftcodeRecord", R"([{"id": 71000001, "distinguish": "LAMP", "repeat": 9, "channel": "0|1004|2002"}])",
        game.world.tables);
    const std::pair<std::string, bool> logins[] = {{"", true},     {"2001", false}, {"", false},
                                                   {"2002", true}, {"3001", false}, {"134", true}};
    for (auto& [retail, given] : logins) {
        Player& player = game.world.PlayerOf(Call("API_Login", {{"u", "anna"}, {"p", "secret"}, {"r", retail}}).Token);
        OpInfo told;
        EXPECT_EQ(Redeem(game.world, player, "LAMP", told), given ? ErrorCode::OK : ErrorCode::DoesNotMatch) << retail;
    }
}

TEST_F(AccountsTest, OnlyAnOrderOfTheServerIsPaidAndOnlyOnce) {
    FileDataManager::InitDataManager("ItemRecord", R"([{"id": 43000002}])", game.world.tables);
    FileDataManager::InitDataManager("RechargeRecord", R"([{"id": 52000001, "quantity": 60, "frequency": 1}])",
                                     game.world.tables);
    const std::string token = LogIn("anna", "anna's secret").Token;
    auto order = [&](const std::string& of) {
        Response_CreatePayOrder reply;
        engine::FromJson(
            web.Answer({.path = "/api/API_Pay", .fields = {{"t", of}, {"r", "52000001"}, {"m", "weixinpay"}}}).body,
            reply);
        return reply;
    };
    EXPECT_EQ(order("nobody's").Status, ErrorCode::NoUser);
    const std::string id = order(token).WeiXinData.prepayId;
    const int64_t before = Owned(game.world.PlayerOf(token), CrystalID);
    EXPECT_EQ(Call("API_OrderPaid", {{"order", id + "0"}}).Status, ErrorCode::PurchaseError);
    for (int times = 0; times < 2; ++times) EXPECT_EQ(Call("API_OrderPaid", {{"order", id}}).Status, 0);
    EXPECT_EQ(Owned(game.world.PlayerOf(token), CrystalID), before + 60);
    EXPECT_EQ(order(token).Status, ErrorCode::PurchaseTimes);
}

TEST_F(AccountsTest, AnOrderIsPaidAlsoWithAPlayersFileFromBeforeIt) {
    FileDataManager::InitDataManager("ItemRecord", R"([{"id": 43000002}])", game.world.tables);
    FileDataManager::InitDataManager(
        "RechargeRecord",
        R"([{"id": 52000001, "quantity": 60, "frequency": 9}, {"id": 52000002, "quantity": 330, "frequency": 9}])",
        game.world.tables);
    const ServerOptions options{.port = 0, .state = SCRATCH_DIR "/orders.db"};
    const std::string copy = options.state + ".copy";
    engine::CreateFolder(SCRATCH_DIR);
    engine::DeleteFile(options.state);
    ASSERT_EQ(game.Open(options), "");
    const std::string anna = LogIn("anna", "anna's secret").Token;
    const int64_t before = Owned(game.world.PlayerOf(anna), CrystalID);
    game.Close();
    std::filesystem::copy_file(options.state, copy, std::filesystem::copy_options::overwrite_existing);

    ASSERT_EQ(game.Open(options), "");
    auto order = [&](const std::string& member) {
        const std::string token = LogIn(member, member + "'s secret").Token;
        game.world.PlayerOf(token);
        Response_CreatePayOrder reply;
        engine::FromJson(
            web.Answer({.path = "/api/API_Pay", .fields = {{"t", token}, {"r", "52000002"}, {"m", "weixinpay"}}}).body,
            reply);
        return reply.WeiXinData.prepayId;
    };
    const std::string ofAnna = order("anna"), ofBerta = order("berta");
    game.Close();
    std::filesystem::copy_file(copy, options.state, std::filesystem::copy_options::overwrite_existing);

    ASSERT_EQ(game.Open(options), "");
    order("carla"); // who has Berta's number now
    for (int times = 0; times < 2; ++times) EXPECT_EQ(Call("API_OrderPaid", {{"order", ofAnna}}).Status, 0);
    EXPECT_EQ(Owned(game.world.PlayerOf(LogIn("anna", "anna's secret").Token), CrystalID), before + 330);
    EXPECT_EQ(Call("API_OrderPaid", {{"order", ofBerta}}).Status, ErrorCode::PurchaseError);
}

TEST_F(AccountsTest, NoOrderIsMadeAfterTheEndOfItsSale) {
    FileDataManager::InitDataManager("RechargeRecord", R"([{"id": 52000001, "frequency": 1}])", game.world.tables);
    const std::string token = LogIn("anna", "anna's secret").Token;
    game.world.PlayerOf(token).state.Charges[52000001] = engine::New<Tolvan::W5::Common::ProtoCharge>(
        {.Id = 52000001, .Timeout = game.world.clock.Now().AddSeconds(60)});
    auto order = [&] { return Call("API_Pay", {{"t", token}, {"r", "52000001"}, {"m", "alipay"}}).Status; };
    EXPECT_EQ(order(), 0);
    game.world.clock.Advance(120);
    EXPECT_EQ(order(), ErrorCode::PurchaseTimes);
}

TEST_F(AccountsTest, StrangersWhoOnlyLogInAreFewAndAreNotKept) {
    game.limits.newcomers = 3;
    web.secrets.GuestPWD = "guests";
    auto from = [&](const std::string& address, const std::string& name, std::map<std::string, std::string> fields) {
        return Call(name, fields, address);
    };
    const auto member = from("one", "API_Login", {{"u", "anna"}, {"p", "secret"}});
    const std::map<std::string, std::string> provider{{"method", "google"}, {"u", "berta"}, {"p", "secret"}};
    EXPECT_EQ(from("one", "API_Login", provider).Status, 0);
    EXPECT_EQ(from("one", "API_Anon", {{"u", "carla"}, {"p", "guests"}}).Status, 0);
    EXPECT_EQ(from("one", "API_Login", {{"u", "dora"}, {"p", "secret"}}).Status, ErrorCode::WaitAMoment);
    EXPECT_EQ(from("one", "API_Anon", {{"u", "dora"}, {"p", "guests"}}).Status, ErrorCode::WaitAMoment);
    EXPECT_EQ(from("one", "API_Login", {{"u", "anna"}, {"p", "secret"}}).UserId, member.UserId);
    const auto player = from("two", "API_Login", {{"u", "dora"}, {"p", "secret"}});
    EXPECT_EQ(game.world.Count(), 4u);

    TestClient anna(game.Port(), member.Token), dora(game.Port(), player.Token);
    Run(50, anna, dora);
    anna.Ask(1, TestClient::OperationCode::Login);
    dora.Ask(1, TestClient::OperationCode::SetSignature);
    Run(300, anna, dora);
    EXPECT_EQ(anna.heard.size(), 1u);
    Run(700'000);
    EXPECT_EQ(game.world.Count(), 1u);
    EXPECT_EQ(game.world.Refusal(member.Token), Commands::CmdTokenMiss);
    EXPECT_TRUE(game.world.store.Keys<GuestAccount>().empty());
    EXPECT_EQ(from("one", "API_Login", provider).First, 1);
    EXPECT_EQ(from("one", "API_Login", {{"u", "dora"}, {"p", "secret"}}).UserId, player.UserId);
}

// The newcomer's earlier conversation, or earlier login, may run out right after the new login.
TEST_F(AccountsTest, ANewcomerWhoLogsInAgainCanComeIn) {
    auto logIn = [&] { return LogIn("carla", "her secret").Token; };
    TestClient first(game.Port(), logIn());
    Run(50, first);
    first.Ask(1, TestClient::OperationCode::Login);
    Run(300, first);
    ASSERT_EQ(first.heard.size(), 1u);
    Run(170'000);
    std::string token = logIn();
    Run(30'000);
    ASSERT_EQ(game.Sessions(), 0u);
    EXPECT_EQ(game.world.Refusal(token), Commands::CmdNOP);

    Run(580'000);
    EXPECT_EQ(game.world.Count(), 0u);
    logIn();
    Run(400'000);
    token = logIn();
    Run(400'000);
    EXPECT_EQ(game.world.Refusal(token), Commands::CmdNOP);
}

// On their own machine, players are let in on their client's word. For that, it needs the secret that it was given.
TEST_F(AccountsTest, TheOwnerIsKnownByTheSecretAndReachesAnEarlierVersionsPlayer) {
    ASSERT_EQ(game.Open({.port = 0, .own = true}), "");
    const auto earlier = LogIn("1-0123456789abcdef", "a secret"); // nobody has recorded who that was
    auto loggedIn = [&](const std::string& provider, const std::string& device) {
        const engine::ChannelMember member{provider + "-" + device, "secret of " + device, ""};
        engine::OwnMembers::Add(member, device);
        return LogIn(member.id, member.token);
    };
    EXPECT_NE(loggedIn("2", "0123456789abcdef").UserId, earlier.UserId); // that device could still go back to it
    EXPECT_EQ(loggedIn("1", "fedcba9876543210").UserId, earlier.UserId);

    engine::OwnMembers::Add({"her number", "her secret", ""}, "fedcba9876543210");
    auto google = [&](const std::string& secret) {
        return Call("API_Login", {{"method", "google"}, {"u", "her number"}, {"p", secret}}).Status;
    };
    EXPECT_EQ(google("her secret"), 0);
    EXPECT_EQ(google("her number"), ErrorCode::PasswordError);
}
