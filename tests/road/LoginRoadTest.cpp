// From the gate to home, a purchase, and everything that can go wrong on the way.
#include "game/net/wire/ErrorCode.h"
#include "tests/NotRoot.h"
#include "tests/game/facade/ScriptReach.h"
#include "tests/road/Journey.h"

#include "engine/input/Input.h"
#include "engine/io/Device.h"
#include "engine/io/Files.h"
#include "engine/io/ProtectedStore.h"
#include "engine/service/ServiceSheet.h"
#include "engine/service/StandIns.h"
#include "game/assets/update/GameUpdateService.h"
#include "game/config/rows/ShopRows.h"
#include "game/data/DataCenter.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/data/UserInfo.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/net/web/ServerConst.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/platform/ClientSettings.h"
#include "game/platform/GameSetting.h"
#include "game/platform/channels/GamePotSDK.h"
#include "game/platform/channels/SDKManager.h"
#include "game/platform/login/LoginManager.h"
#include "game/platform/login/WebUIMono.h"
#include "game/platform/stores/StoreManager.h"
#include "game/platform/stores/ValidatingProduct.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "server/web/WebServer.h"

#include <atomic>
#include <set>
#include <sys/stat.h>
#include <unistd.h>

using engine::Outcome;
using engine::ServiceScript;
using server::WebCall, server::WebReply, server::WebServer;
using Tolvan::W5::Common::Commands, Tolvan::W5::Common::ErrorCode;

namespace {

constexpr int SmallPack = 52000001, OnceOnlyPack = 52000004, PurchaseCancelled = 80320037;
constexpr const char *Ok = "TipsTextPanel/btn_ok", *Yes = "ServiceSheet/btn_yes", *No = "ServiceSheet/btn_no";

struct LoginRoad : Journey {
    engine::LogCapture log;
    std::set<std::string> secrets;
    ScriptReach scripts;
    std::atomic<int> logins = 0;
    std::function<void(const WebCall&, WebReply&)> mischief;

    ~LoginRoad() override { client.CloseServer(); } // whose `mischief` uses this fixture

    void AtTheGate() {
        Start();
        GamePlayerInfomation::SetPlayedGameOpenning(true);
        Watch();
        Sees("LoginGatePanel");
    }
    void Watch() {
        client.server.WithWeb([this](WebServer& web) {
            web.mischief = [this](const WebCall& call, WebReply& reply) {
                logins += call.path == "/api/API_Login";
                for (const char* field : {"p", "t", "order"})
                    if (!call.Field(field).empty()) secrets.insert(call.Field(field));
                if (mischief) mischief(call, reply);
            };
        });
    }
    void Spoil(std::string end, std::function<void(WebReply&)> spoil) {
        client.server.WithWeb([&](WebServer&) {
            mischief = [=](const WebCall& call, WebReply& reply) {
                if (spoil && call.path.ends_with(end)) spoil(reply);
            };
        });
    }
    void Tells(const std::function<void(Response_Allin1&)>& change) {
        client.server.WithWeb([&](WebServer& web) { change(web.told); });
    }

    void Touch() {
        scripts.Look();
        Tap("btn_touchtostart");
    }
    void NameAndEnter(const std::string& name) {
        Sees("SetGameNamePanel");
        Type("inp_name", name);
        Tap("btn_submit");
    }
    void Home() {
        Sees("HomePanel");
        EXPECT_FALSE(IsOpen("LoginGatePanel"));
        secrets.insert(LoginManager::Instance()->UserInfo->Token);
        scripts.Look();
    }
    int64_t SignUp(const std::string& name) { // with Google; returns the new player's id
        AtTheGate();
        Touch();
        Tap(Yes);
        Tap("btn_google");
        NameAndEnter(name);
        Home();
        return User().Id;
    }
    void AskToBuy(int recharge) {
        Tol::inst().Charge(Tol::inst().GetExcelData<RechargeData>(recharge));
        Tap(Ok);
    }
    // The player is told why, and nothing is left to wait for.
    void IsTold(const std::string& why) {
        Until([&] { return !Message().empty(); }, 120);
        scripts.Look();
        Wait(0.2f);
        EXPECT_NE(Message().find(why), std::string::npos) << Message();
        Shot("told");
    }
    bool Waits() { return player.Visible("waitPanel/net_loading"); }
    static UserInfo& User() { return *DataCenter::Instance()->User; }
    static std::string ServiceText(const std::string& name) {
        return engine::ServiceTexts::Load(std::string(engine::NameOfValue(Tol::inst().language)))[name];
    }

    void TearDown() override {
        if (!engine::Game::Running()) return;
        const auto& settings = ClientSettings::Inst();
        for (auto& key : {settings.signKey, settings.statisticsSalt, settings.GuestPWD}) secrets.insert(key);
        secrets.erase("");
        scripts.Look();
        for (const std::string& secret : secrets) {
            EXPECT_FALSE(log.Contains(secret)) << secret;
            EXPECT_EQ(scripts.Find(secret), "") << secret;
            if (secret.starts_with("order")) continue; // the server's own records contain it
            for (const std::string& file : engine::ListFiles(client.options.data, true)) {
                std::string bytes;
                if (!file.ends_with(".db")) engine::ReadFile(file, bytes); // closing it would give up the server's lock
                EXPECT_EQ(bytes.find(secret), std::string::npos) << file;
            }
        }
    }
};

TEST_F(LoginRoad, ANewPlayerGetsHomeBuysAndComesBack) {
    AtTheGate();
    Wait(2);
    Shot("gate");
    EXPECT_FALSE(player.Visible("lbl_userid"));
    Touch();
    Tap(Yes);
    Shot("providers");
    EXPECT_FALSE(player.Visible("btn_guest"));
    Tap("btn_google");
    Sees("SetGameNamePanel");
    engine::Input::Type(" Mar ten"); // the field takes it without being touched
    Wait(0.1f);
    EXPECT_EQ(player.Text("inp_name"), "Marten");
    engine::Input::KeyDown(engine::Key::Enter);
    Home();
    EXPECT_EQ(logins, 1);
    EXPECT_EQ(User().Name, "Marten");
    EXPECT_TRUE(StoreManager::Instance()->Store()->HasLoadedProductList());
    EXPECT_EQ(DataCenter::Instance()->rechargelist.size(), Tol::inst().GetExcelDic<RechargeData>()->size());
    EXPECT_EQ(engine::StandInChannel::Inst().reports.at(0).name, "Marten");

    const RechargeData pack = *Tol::inst().GetExcelData<RechargeData>(SmallPack);
    const int64_t id = User().Id;
    const int crystals = User().Crystals() + pack.quantity + pack.firstCharge;
    AskToBuy(SmallPack);
    Shot("purchase");
    Tap(Yes);
    Until([&] { return User().Crystals() == crystals && !Waits(); });
    EXPECT_EQ(User().ChargeTotalPerMonth, int(pack.rice));
    std::string reported;
    for (auto& event : engine::StandInAttribution::Inst().events)
        reported += Format("{0} {1};", event.token, event.revenue);
    EXPECT_EQ(reported, Format("tolvan01 0;tolvan00 0;tolvan54 {0};", pack.rice));

    // The next day: the program starts again, and its server has another port.
    client.CloseServer();
    client.ForgetPort();
    RestartServer();
    Watch();
    RestartClient();
    Sees("LoginGatePanel");
    EXPECT_TRUE(player.Text("lbl_userid").ends_with(std::to_string(id)));
    auto isTheSame = [&] {
        Home();
        EXPECT_EQ(std::tuple(User().Id, User().Name, User().Crystals()), std::tuple(id, "Marten", crystals));
    };
    Touch();
    isTheSame();
    EXPECT_EQ(logins, 2);

    SDKManager::Instance()->LogOut(true);
    IsTold(GamePotSDK::Translated("로그아웃 되었습니다.\n로그인 화면으로 이동 합니다."));
    Tap(Ok);
    Sees("LoginGatePanel");
    Touch();
    Tap("btn_google");
    isTheSame();
    EXPECT_EQ(logins, 3);
}

TEST_F(LoginRoad, WhoPicksAnotherProviderThanBeforeGetsBackToTheirGame) {
    const int64_t id = SignUp("Marten");
    SDKManager::Instance()->LogOut(true);
    Tap(Ok);
    Touch();
    Tap("btn_facebook");
    Sees("SetGameNamePanel");
    Connection(Line::Cut);
    Tap("btn_changeAccount");
    Tap(Ok);
    Connection(Line::Open);
    Touch();
    Tap("btn_google");
    Home();
    EXPECT_EQ(User().Id, id);
}

TEST_F(LoginRoad, NothingOfTheLoginIsSeenAgainBetweenTheLoadingPictureAndTheOpening) {
    client.pastOpening = false;
    const auto seesOnlyTheOpening = [&](const char* button) {
        player.Tap(button);
        Until([&] { return player.Visible("waitPanel/spr_loading"); });
        Until([&] {
            const bool isCovered = player.Visible("waitPanel/spr_loading");
            EXPECT_NE(isCovered, player.Visible("OpeningCanvas/btn_skip")); // nobody skips what they can't see
            return !isCovered;
        });
        EXPECT_FALSE(player.Visible("btn_submit") || player.Visible("btn_touchtostart"));
    };
    AtTheGate();
    Touch();
    Tap(Yes);
    Tap("btn_google");
    Sees("SetGameNamePanel");
    Type("inp_name", "Marten");
    seesOnlyTheOpening("btn_submit");
    RestartClient();
    Sees("LoginGatePanel");
    Wait(1);
    seesOnlyTheOpening("btn_touchtostart");
}

TEST_F(LoginRoad, TermsThatAreDeclinedOrFailAreAskedAgainOnceThePlayerHasReadWhy) {
    AtTheGate();
    Touch();
    Until([&] { return player.Visible(No); });
    Shot("terms");
    Tap(No);
    IsTold(ServiceText("Declined"));
    ServiceScript::Inst().terms = Outcome::Failure;
    Tap(Ok);
    IsTold(ServiceScript::Inst().errorMessage);
    ServiceScript::Inst().terms = Outcome::Success;
    Wait(1);
    EXPECT_FALSE(player.Visible(Yes) || player.Visible("btn_google") || Waits() ||
                 GamePlayerInfomation::IsGameAgreed());
    Tap(Ok);
    Tap(Yes);
    Tap("btn_naver");
    Sees("SetGameNamePanel");
}

TEST_F(LoginRoad, WhoPlaysInEnglishReadsThePlatformInEnglish) {
    client.options.language = "en";
    const auto areEnglish = [&](const std::string& screen, const std::vector<std::string>& labels) {
        for (const std::string& label : labels) {
            const std::string text = player.Text(screen + "/" + label);
            EXPECT_TRUE(std::ranges::none_of(text, [](char letter) { return letter & 0x80; })) << text;
        }
    };
    const auto isTold = [&](const std::string& why) {
        IsTold(why);
        areEnglish("TipsTextPanel", {"lbl_title", "lbl_content", "lbl_ok"});
        Tap(Ok);
    };
    AtTheGate();
    Touch();
    Tap(No);
    isTold(ServiceText("Declined"));
    Tap(Yes);
    ServiceScript::Inst().login = Outcome::Cancel;
    Tap("btn_google");
    isTold("The login was cancelled.");
    ServiceScript::Inst().login = Outcome::Success;
    Touch();
    Tap("btn_google");
    NameAndEnter("Wrenna");
    Home();
    Open("GamePotSettingPanel");
    areEnglish("GamePotSettingPanel", {"MemberID", "GoogleText", "FacebookText", "PushText", "NightPushText"});
    SDKManager::Instance()->LogOut(true);
    isTold("You have logged out.");

    Tol::inst().language = LanguageType::kr;
    EXPECT_EQ(GamePotSDK::Translated("확인"), "확인");
}

struct Mishap;
struct LoginMishap : LoginRoad, testing::WithParamInterface<Mishap> {
    static void Login(Outcome outcome) { ServiceScript::Inst().login = outcome; }
    void Reply(const char* call, const WebReply& spoilt) {
        Spoil(call, [=](WebReply& it) { it = spoilt; });
    }
    void Bootstrap(std::function<void(Response_Allin1&)> change) {
        Spoil("ain1", [=](WebReply& it) {
            Response_Allin1 told;
            engine::FromJson(it.body, told);
            change(told);
            it.body = engine::ToJson(told);
        });
    }
    void Close(Commands why) {
        client.server.With([=](server::GameServer& game) { game.world.closed = why; });
    }
};

struct Mishap {
    const char *name, *error; // what the log says about it, if anything
    void (*cause)(LoginMishap&);
    std::string (*told)();
};
template <int Id> std::string Says() { return Journey::Word(Id); }

const Mishap mishaps[] = {
    {"NoWebApi", "bootstrap call", [](auto& it) { it.client.CloseServer(); }, Says<int(ErrorCode::NetworkTimeout)>},
    {"RubbishAtTheGate", "bootstrap reply", [](auto& it) { it.Reply("ain1", {.body = "<html>"}); }, Says<80150062>},
    {"RefusalAtTheGate", "", [](auto& it) { it.Tells([](auto& told) { told.Status = 80150013; }); }, Says<80150013>},
    {"NoGameServer", "",
     [](auto& it) { it.Bootstrap([](auto& told) { told.Servers.insert(told.Servers.begin(), {"a", 0}); }); },
     Says<80150062>},
    {"CancelledLogin", "", [](auto& it) { it.Login(Outcome::Cancel); },
     [] { return GamePotSDK::Translated("로그인이 취소 되었습니다."); }},
    {"FailedLogin", "", [](auto& it) { it.Login(Outcome::Failure); },
     [] { return ServiceScript::Inst().errorMessage; }},
    {"BrokenWebApi", "", [](auto& it) { it.Reply("API_Login", {.status = 500}); }, [] { return std::string("500"); }},
    {"RefusedLogin", "Status : ", [](auto& it) { it.Reply("API_Login", {.body = server::Refusal(80150043)}); },
     Says<80150043>},
    {"RubbishForAToken", "cannot be read", [](auto& it) { it.Reply("API_Login", {.body = "{\"Tok"}); }, Says<80967001>},
    {"Maintenance", "", [](auto& it) { it.Close(Commands::CmdMaintain); }, Says<80150062>},
    {"NobodyAtTheAddress", "", [](auto& it) { it.Bootstrap([](auto& told) { told.Servers[0].Port = 9; }); },
     Says<int(ErrorCode::NetworkTimeout)>},
};

TEST_P(LoginMishap, IsToldAndTheNextTrySucceeds) {
    const Mishap& mishap = GetParam();
    AtTheGate();
    GamePlayerInfomation::SetIsGameAgreed(true);
    ExpectError("NET ERROR");
    if (*mishap.error) ExpectError(mishap.error);
    mishap.cause(*this);
    Touch();
    Until([&] { return !Message().empty() || player.Reachable("btn_google"); }, 120);
    if (Message().empty() && player.Reachable("btn_google")) Tap("btn_google");
    IsTold(mishap.told());
    Tap(Ok);
    EXPECT_LE(logins, 1);
    Until([&] { return !Waits() && player.Reachable("btn_touchtostart"); }, 3);

    RestartServer();
    Watch();
    Spoil("", nullptr);
    Tells([](auto& it) { it = {}; });
    Close(Commands::CmdNOP);
    Login(Outcome::Success);
    Touch();
    Until([&] { return IsOpen("SetGameNamePanel") || player.Reachable("btn_google"); });
    if (!IsOpen("SetGameNamePanel")) Tap("btn_google");
    NameAndEnter("Wrenna");
    Home();
}

INSTANTIATE_TEST_SUITE_P(Login, LoginMishap, testing::ValuesIn(mishaps), [](auto& one) { return one.param.name; });

TEST_F(LoginRoad, ANameIsNeitherEmptyNorSomebodyElses) {
    AtTheGate();
    client.server.With([](server::GameServer& game) { game.world.PlayerOf("another").state.User->Name = "Wren"; });
    Touch();
    Tap(Yes);
    Tap("btn_google");
    NameAndEnter("  ");
    IsTold(Word(80250022));
    Tap(Ok);
    ExpectError("SetNickName");
    NameAndEnter("Wren");
    IsTold(Word(ErrorCode::NickNameExists));
    Tap(Ok);
    NameAndEnter("Wrenna");
    Home();
}

TEST_F(LoginRoad, NewerContentLeadsThroughTheUpdate) {
    AtTheGate();
    GameUpdateService::Instance()->remoteAssetVersion = Version::Parse("9.9.9"); // as the update last heard
    Touch();
    IsTold(Word(80310023));
    EXPECT_FALSE(Waits());
    Tap(Ok);
    Until([] { return !GameUpdateService::isAssetNeedUpdate_OnlyCheckVerion(); });
    Sees("LoginGatePanel");
    Touch();
    Tap(Yes);
}

TEST_F(LoginRoad, ABlockingNoticeEndsAtTheGateAndAnotherIsShownOnce) {
    AtTheGate();
    GamePlayerInfomation::SetIsGameAgreed(true);
    Tap("btn_notice"); // the platform's own
    Shot("notice");
    EXPECT_FALSE(player.Visible(No));
    Tap(Yes);
    Tap("btn_twitter");
    EXPECT_EQ(engine::LastPage(), ServerConst::BootstrapHost() + "/page/Social");
    EXPECT_EQ(player.Text("UIFeedBackPanel"), Word(80150093)); // there is no browser

    auto readsTheNotice = [&] {
        Touch();
        Sees("WebPanel");
        const std::string notice = ServiceText("Notice");
        Until([&] { return player.Text("lbl_page").ends_with(notice.substr(notice.rfind('\n'))); });
        Shot("page");
        Tap("WebPanel/btn_close");
        EXPECT_FALSE(player.Visible("WebPage"));
    };
    Tells([](auto& told) { told.NoticeStatus = NoticeState::Block; });
    readsTheNotice();
    EXPECT_FALSE(IsOpen("ThirtyLoginPanel"));

    Tells([](auto& told) { told.NoticeStatus = NoticeState::Normal, told.NoticeTime = "today"; });
    readsTheNotice();
    Sees("ThirtyLoginPanel");
    LoginManager::Instance()->LoginCanel();
    Touch();
    Sees("ThirtyLoginPanel");
    EXPECT_FALSE(IsOpen("WebPanel"));
}

TEST_F(LoginRoad, GoodsThatAreToldBeforeTheLoginIsAnsweredAreShownAtHome) {
    AtTheGate();
    auto news = engine::New<Tolvan::W5::Common::OpInfo>();
    news->ViewItems = {engine::New<Tolvan::W5::Common::ProtoViewItem>({.Id = Tol::CrystalID, .Count = 60})};
    Tol::inst().Notify(NotifyConst::TIPS_CHARGE_SUCCESS, {news});
    Touch();
    Tap(Yes);
    Tap("btn_google");
    NameAndEnter("Marten");
    Home();
    Sees("rewardPanel");
}

TEST_F(LoginRoad, APurchaseThatFailsIsToldAndBringsNothing) {
    AtHome(Who::New);
    Watch();
    ExpectError("OnPurchaseProductFailed");
    const int crystals = User().Crystals();
    auto fails = [&](const std::string& why) {
        IsTold(why);
        Tap(Ok);
        EXPECT_FALSE(Waits());
    };
    AskToBuy(SmallPack);
    Tap(No);
    fails(Word(PurchaseCancelled));

    ServiceScript::Inst().purchase = Outcome::Failure;
    AskToBuy(SmallPack);
    fails(ServiceScript::Inst().errorMessage);
    ServiceScript::Inst().purchase = Outcome::Success;

    ExpectError("The preferences can't be written");
    const std::string next = engine::GetFolders().persistent + "/preferences.json.next";
    AskToBuy(SmallPack);
    engine::CreateFolder(next); // so the disk refuses, as a full one does
    Tap(Yes);
    fails(ServiceText("NotKept"));
    engine::DeleteFolder(next);
    EXPECT_EQ(engine::ProtectedStore::Get("services.paid"), "");
    EXPECT_EQ(User().Crystals(), crystals);

    // The server has forgotten the conversation, so at first its news of this purchase reaches nobody.
    RestartServer();
    Watch();
    AskToBuy(OnceOnlyPack);
    Tap(Yes);
    Until([&] { return DataCenter::Instance()->Recharges.at(OnceOnlyPack)->Times == 1 && !Waits(); }, 90);
    Sees("rewardPanel");
    Until([&] { return player.Tap("obj_tapHere"), !IsOpen("rewardPanel"); }, 5);
    AskToBuy(OnceOnlyPack);
    Tap(Yes);
    fails(ServiceText("NotTaken"));
    EXPECT_NE(ServiceText("NotTold"), "NotTold"); // clients that are already out there still show this
}

TEST_F(LoginRoad, OnlyTheWebApisOwnAccountPagesChangeTheAccount) {
    AtTheGate();
    Touch();
    Tap(Yes);
    ExpectError("The page cannot be shown"); // the other host is not there
    ExpectError("NET ERROR");
    const std::string registered = R"(webview://{"Type": "register", "Account": "eve", "Password": "open-sesame"})";
    secrets.insert("open-sesame");
    Spoil("API_Login", [](WebReply& reply) { reply.status = 500; });
    auto answers = [&](const std::string& message, const std::string& goesTo = "") {
        Sees("WebPanel");
        auto& view = dynamic_cast<engine::StandInWebView&>(
            *dynamic_cast<WebUIMono&>(*GUIScreenManager::GetScreenFromName("WebPanel")).webView);
        if (!goesTo.empty()) view.Load(goesTo);
        view.Send(message);
        Wait(1);
    };
    WebViewUIShow::ShowTermWeb();
    answers("webview://open-sesame");
    EXPECT_TRUE(IsOpen("WebPanel"));
    answers(registered);
    EXPECT_FALSE(IsOpen("WebPanel"));

    WebViewUIShow::ShowRegisterWeb();
    answers(registered, "http://127.0.0.1:9/?token=open-sesame");
    EXPECT_FALSE(IsOpen("WebPanel"));
    EXPECT_EQ(logins, 0);

    Spoil("HTML_Auth", [](WebReply& reply) { reply.body = "<p>Who are you?</p>"; }); // it would ask for a token
    WebViewUIShow::ShowBindRealNameWeb();
    answers(R"(webview://{"Type": "close"})");
    IsTold(Word(80310500));
    Tap(Ok);

    Spoil("API_Login", [](WebReply& reply) { reply.status = 500; });
    WebViewUIShow::ShowRegisterWeb();
    answers(registered);
    Until([&] { return logins == 1; });
    EXPECT_EQ(LoginManager::Instance()->UserInfo->UserName, "eve");
}

// Each journey here ends by checking what hot-fix scripts could read. This one shows them whatever the others don't
// meet.
TEST_F(LoginRoad, ScriptsReadNoPasswordTokenOrReceipt) {
    SignUp("Marten");
    WebViewUIShow::ShowUserinfoWeb(); // the token is in its address
    Sees("WebPanel");
    scripts.Look();
    Tap("WebPanel/btn_close");

    secrets.insert({"seven-lamps", "a-receipt"});
    Open("LoginPanel");
    player.Set("LoginPanel/inp_pwd", "text", "seven-lamps");
    scripts.Look();
    StoreManager::Instance()->Store()->ValidatingItems["a-receipt"] =
        engine::New<ValidatingProduct>({.transactionId = "a-receipt", .receipt = "a-receipt"});
    secrets.insert("eves-lamps");
    LoginManager::Instance()->OnRegisterSuccess("eve", "eves-lamps");
    EXPECT_NE(scripts.Find("Marten"), "");
}

// With their own server, players always reach their game, whatever has happened to the files that lead there.
TEST_F(LoginRoad, DamagedFilesDontLoseTheGame) {
    enum { CopyTaken = 80150088, SecretsLost = 80150089, SettingsLost = 80150090 };
    const std::string folder = client.options.data;
    const int64_t id = SignUp("Marten");

    const std::vector<std::string> key{"/key", "/key.copy"}, settings{"/preferences.json", "/preferences.json.copy"};
    const std::vector<std::string> all{key[0], key[1], settings[0], settings[1]};
    struct {
        std::vector<std::string> files;
        bool gone; // otherwise a byte short
        int told;
        const char* provider; // the one that the player has to choose
    } cases[] = {
        {{key[0]}, false, CopyTaken, nullptr},      {{key[0]}, true, 0, nullptr},
        {{settings[0]}, false, CopyTaken, nullptr}, {key, false, SecretsLost, nullptr},
        {key, true, SecretsLost, nullptr},          {settings, false, SettingsLost, "btn_google"},
        {all, false, SettingsLost, "btn_facebook"}, {all, true, 0, "btn_google"},
    };
    for (auto& one : cases) {
        SCOPED_TRACE(one.files[0] + " and " + std::to_string(one.files.size() - 1) + (one.gone ? " gone" : " cut"));
        ExpectError("The preferences can't be read");
        RestartClient([&] {
            engine::SetFolders({folder + "-other"}); // so that everything is read again
            engine::ProtectedStore::Put("", "x");
            for (const std::string& file : one.files) {
                std::string text;
                ASSERT_TRUE(engine::ReadFile(folder + file, text)) << file;
                text.pop_back();
                one.gone ? engine::DeleteFile(folder + file) : engine::WriteFile(folder + file, text);
            }
        });
        Sees("LoginGatePanel");
        if (one.told) {
            IsTold(Word(one.told));
            Tap(Ok);
        }
        EXPECT_EQ(Message(), "");
        Touch();
        if (one.provider) {
            Tap(Yes);
            Tap(one.provider);
        }
        Home();
        EXPECT_EQ(User().Id, id);
        EXPECT_EQ(User().Name, "Marten");
    }
}

TEST_F(LoginRoad, ALoginThatOnlyAnotherUserMayReadIsNamedAndStays) {
    const std::string file = client.options.data + "/preferences.json";
    engine::CreateFolder(client.options.data);
    ASSERT_TRUE(engine::WriteFile(file, "{}"));
    ASSERT_EQ(::chmod(file.c_str(), 0), 0);
    const NotRoot user(client.options.data);
    if (!user.isPossible) GTEST_SKIP() << "Only root can open files in this folder.";
    EXPECT_EQ(client.OpenGame(), "cannot read " + file + ": check its permissions");
    EXPECT_TRUE(engine::FileExists(file));
}

TEST_F(LoginRoad, WhoseNewLoginCantBeSavedIsTold) {
    AtTheGate();
    ExpectError("The preferences can't be written");
    const std::string obstacle = client.options.data + "/preferences.json.next"; // every save starts with this file
    engine::CreateFolder(obstacle);
    Touch();
    Tap(Yes);
    Tap("btn_google");
    IsTold(Word(words::NothingSaved));
    EXPECT_NE(player.Text("UIFeedBackPanel"), Word(80310209)); // that the choice has been saved
    Tap(Ok);
    engine::DeleteFolder(obstacle);
    NameAndEnter("Marten");
    Home();
}

// On another server, nobody can tell that it is the same player.
TEST_F(LoginRoad, OnAnotherServerALostKeyIsToldAndLeadsToANewGame) {
    constexpr int GameLost = 80150092;
    const std::string folder = client.options.data;
    const int64_t id = SignUp("Marten");

    client.server.Start({.port = client.server.Port(),
                         .content = client.options.content,
                         .state = folder + "/players.db",
                         .stepped = true}); // for anybody, like that of `./run server`
    const auto restart = [&](const std::function<void()>& meanwhile) {
        RestartClient(meanwhile);
        ServerConst::SetBootstrapHost(client.server.WebAddress());
        Sees("LoginGatePanel");
    };
    restart([&] {
        engine::SetFolders({folder + "-other"}); // so that the key is read again
        engine::ProtectedStore::Put("", "x");
        for (const char* file : {"/key", "/key.copy"}) engine::DeleteFile(folder + file);
    });
    IsTold(Word(GameLost));
    Tap(Ok);
    Touch();
    NameAndEnter("Wrenna");
    Home();
    EXPECT_NE(User().Id, id);

    restart({});
    EXPECT_EQ(Message(), "");
    Touch();
    Home();
    EXPECT_EQ(User().Name, "Wrenna");
}

TEST_F(LoginRoad, ThePolicyPopupAndTheKoreanPicker) {
    AtTheGate();
    Open("PolicyAgreePanel");
    Tap("lbl_policy_right");
    Sees("WebPanel");
    Until([&] { return player.Text("lbl_page").starts_with(ServiceText("Privacy").substr(0, 6)); });
    Tap("WebPanel/btn_close");
    Tap("PolicyAgreePanel/btn_no");
    Shot("declined");
    Tap("btn_restart");
    Sees("LoginGatePanel");
    EXPECT_FALSE(GamePlayerInfomation::IsGameAgreed());
    Open("PolicyAgreePanel");
    Tap("PolicyAgreePanel/btn_yes");

    GameSetting::Instance()->retail_build = BuildRetail::Korea;
    Touch();
    Until([&] { return player.Visible("kr_frame"); });
    Shot("korean");
    EXPECT_FALSE(player.Visible("btn_apple"));
    EXPECT_EQ(player.Text("lbl_naver"), Word(80310212));
    Tap("btn_facebook");
    Sees("SetGameNamePanel");
}

} // namespace
