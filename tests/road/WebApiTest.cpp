// The client's calls against the stand-in web API.
#include "tests/road/Journey.h"

#include "engine/base/Strings.h"
#include "engine/io/Codec.h"
#include "engine/io/Device.h"
#include "engine/io/Files.h"
#include "engine/io/Preferences.h"
#include "game/assets/files/WWWRequest.h"
#include "game/config/rows/StoryRows.h"
#include "game/data/DataCenter.h"
#include "game/facade/StartTestData.h"
#include "game/framework/core/LogManager.h"
#include "game/net/web/HttpRequestManager.h"
#include "game/net/web/ProtocolGame_HttpRequest.h"
#include "game/net/web/Responses.h"
#include "game/net/web/ServerConst.h"

#include <filesystem>

using Calls = ProtocolGame_HttpRequest;

namespace {

constexpr int WrongSignature = 80150012;

struct WebRoad : Journey {
    WebRoad() { AtHome(Who::New); }
    Ptr<HttpRequest> Ended(Ptr<HttpRequest> request) {
        Until([&] { return request->IsDone(); });
        return request;
    }
    int StatusOf(Ptr<HttpRequest> request) {
        Response_GetBase reply{.Status = engine::ToInt(Ended(request)->text())}; // some replies are just a number
        engine::FromJson(request->text(), reply);
        return reply.Status;
    }
    std::string At(const char* path) const { return client.server.WebAddress() + path; }
};

TEST_F(WebRoad, TheServerTakesEverySignatureOfOursAndNoOther) {
    const std::string odd = "a b&c=d+é%20.";
    const std::function<Ptr<HttpRequest>()> calls[] = {
        [&] { return Calls::V3_POST_AllInOne(odd); },
        [&] { return Calls::V4_POST_Login(odd, "the secret", ""); },
        [&] { return Calls::V3_POST_Anon(odd, odd); },
        [&] { return Calls::V3_POST_Order_Create(1, "alipay"); },
        [&] { return Calls::V3_POST_Gift(odd); },
        [&] { return Calls::PostSaveProp({{"v", "mine"}, {"hero", odd}}); },
        [&] { return Calls::QuestionSubmit(std::string(9000, '&')); },
    };
    for (auto& call : calls) {
        const auto request = call();
        EXPECT_NE(StatusOf(request), WrongSignature) << request->RequestCode;
        EXPECT_FALSE(request->isError()) << request->RequestCode;
    }
    ExpectError("Status : "); // the channel's handler hears the refused login too
    client.server.WithWeb([](server::WebServer& web) { web.secrets.signKey = "another"; });
    for (auto& call : calls) EXPECT_EQ(StatusOf(call()), WrongSignature) << &call - calls;
}

TEST_F(WebRoad, BehindAProxyTheAddressesHandedOutAreTheProxys) {
    client.server.WithWeb([](server::WebServer& web) { web.secrets.signKey = ""; });
    engine::WebRequest request(At("/ain1"));
    request.SetHeader("Host", "api.example.org");
    request.SetHeader("X-Forwarded-Proto", "https");
    request.Send();
    Until([&] { return request.Done(); });
    EXPECT_NE(request.Reply().find("https://api.example.org/api/API_Login"), std::string::npos) << request.Reply();
    EXPECT_EQ(request.Reply().find("http://"), std::string::npos);
}

TEST_F(WebRoad, ASignatureTakesTheValuesByTheirNamesAndItsLogLineHasNoSecret) {
    LogManager::Instance().SetLogType(GameLogType::Network, engine::LogLevel::Information);
    engine::LogCapture log;
    Calls::FieldMap fields{{"u", "me"}, {"p", "SECRET"}, {"method", ""}, {"receipt_data", "SECRET"}};
    Calls::Sign("key", fields);
    EXPECT_EQ(fields["sign"], engine::Md5Hex(".SECRET.SECRET.me.key"));
    EXPECT_TRUE(log.Contains("Sign u=me"));
    EXPECT_FALSE(log.Contains("SECRET"));
}

TEST_F(WebRoad, TheQueueGoesOnInOrderWhateverHappensToOne) {
    ExpectError("");
    std::string diary;
    auto manager = HttpRequestManager::Instance();
    Until([&] { return !manager->isWorking(); });
    Tol::inst().RegisterHttpCallBack("a", [](auto) { throw std::runtime_error("a listener fails"); });
    manager->FinishCallback.Add(
        [&](Ptr<HttpRequest> one) { diary += one->RequestCode + (one->isError() ? "- " : "+ "); });
    manager->Request("a", At("/ping"));
    manager->Request("nowhere", ServerConst::GetURL("unknown"), {{"x", "y"}});
    manager->Request("file", engine::FileAddress(SOURCE_DIR "/README.md"));
    manager->Request("missing", At("/missing"));
    const auto last = Ended(manager->Request("last", At("/ping")));
    EXPECT_EQ(diary, "a+ nowhere- file- missing- last+ ");
    EXPECT_FALSE(manager->isWorking());
    EXPECT_EQ(last->text(), "pong");
    Wait(1.1f);
    EXPECT_EQ(last->text(), "");
    manager->FinishCallback.Clear();

    client.server.WithWeb(
        [](server::WebServer& web) { web.mischief = [](auto&, auto& reply) { reply.silent = true; }; });
    auto silent = manager->RequestNotInQuene("silent", At("/ping"));
    silent->SetTimeout(1);
    silent->Request();
    EXPECT_TRUE(Ended(silent)->isError());
}

TEST_F(WebRoad, NoAddressLeadsOutOfTheBundles) {
    const std::string folder = std::filesystem::absolute(SCRATCH_DIR "/offered");
    engine::CreateFolder(folder + "/AssetBundles");
    engine::WriteFile(folder + "/secret", "secret");
    server::WebServer* web = nullptr;
    client.server.WithWeb([&](server::WebServer& own) { own.bundles = folder, web = &own; });
    for (const char* path :
         {"/secret", "/AssetBundles/../secret", "/AssetBundles/..\\secret", "/AssetBundles//etc/passwd"})
        EXPECT_EQ(web->Answer({.path = path}).status, 404) << path; // takes the lock itself
    for (const char* address : {"http://127.0.0.1.example.org", "http://127.0.0.1@example.org", "http://example.org"})
        EXPECT_FALSE(ServerConst::IsBootstrapHost(address)) << address;
}

TEST_F(WebRoad, TheStatisticsLogGetsItsValuesAsTheyAre) {
    Tol::inst().SeverAddUp(true, 5, "a & b");
    server::WebCall record;
    Until([&] {
        client.server.WithWeb([&](server::WebServer& web) {
            if (!web.statistics.empty()) record = web.statistics.back();
        });
        return record.Field("act") == "5";
    });
    EXPECT_EQ(record.Field("info") + record.Field("type"), "a & b1");
    EXPECT_EQ(record.Field("id"), Tol::inst().deviceUniqueIdentifier());
}

TEST_F(WebRoad, AGuideMarkGoesWithThoseThatTheServerHasMissed) {
    const std::string key = Format("{0}_guide", DataCenter::UserId());
    engine::Preferences::SetText(key, "58000901");
    Ptr<GuidenoviceData> step = std::make_shared<GuidenoviceData>();
    step->group = 58000902;
    step->succ = 1;
    std::vector<std::vector<int>> sent;
    engine::hook::Replace("ProtocolGame_SendRequest::SaveGuideNovice",
                          [&](const std::shared_ptr<engine::hook::Call>& call) {
                              sent.push_back(call->args[0].To<std::vector<int>>());
                              return Value();
                          });
    Tol::inst().OpenGuide(step);
    Tol::inst().OpenGuide(step);
    engine::hook::RestoreAll();
    EXPECT_EQ(engine::Preferences::GetText(key), "58000901|58000902");
    EXPECT_EQ(sent, (std::vector<std::vector<int>>{{58000901, 58000902}}));
}

TEST_F(WebRoad, TheTrialsEndWhenNoneIsLeft) {
    auto& tol = Tol::inst();
    DataCenter::Instance()->GuideNoviceCache.clear();
    DataCenter::Instance()->sectionSnapshot.clear();
    ASSERT_FALSE(tol.isSkipTest());
    EXPECT_EQ(tol.m_StartTestData->GetTestMissionId(), 21900010);
    tol.testIndex = int(tol.m_StartTestData->m_missionIds.size());
    tol.LoginEnd();
    EXPECT_FALSE(tol.m_StartTestData);
    Rest();
    EXPECT_TRUE(IsOpen("HomePanel"));
}

TEST_F(WebRoad, AFetchedFileIsKeptFor300Hours) {
    ExpectError("not a web address");
    auto fetch = [&](const std::string& address) {
        std::string outcome;
        WWWRequest::Make(address, true).OnComplete.Add([&](WWWRequest& request) {
            outcome = request.status != WWWRequest::Status::SUCCESS
                          ? "failed"
                          : (request.isUseCache() ? "kept " : "new ") + request.www->Reply();
        });
        Until([&] { return !outcome.empty(); });
        return outcome;
    };
    auto age = [&](int hours) {
        std::filesystem::last_write_time(WWWCacheHelp::UrlToCachePath(At("/ping")),
                                         std::filesystem::file_time_type::clock::now() - std::chrono::hours(hours));
    };
    EXPECT_EQ(fetch(At("/ping")), "new pong");
    age(299);
    EXPECT_EQ(fetch(At("/ping")), "kept pong");
    age(301);
    EXPECT_EQ(fetch(At("/ping")), "new pong");
    EXPECT_EQ(fetch(engine::FileAddress(SOURCE_DIR "/README.md")), "failed");
}

} // namespace
