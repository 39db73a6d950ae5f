// Every edition from its gate to home, a purchase with each store, and what can go wrong on the way.
#include "tests/road/Lobby.h"

#include "engine/io/Files.h"
#include "engine/io/ProtectedStore.h"
#include "engine/service/StandInPhone.h"
#include "engine/service/StandIns.h"
#include "engine/ui/widgets/InputField.h"
#include "game/assets/files/MemoryCallback.h"
#include "game/config/rows/ShopRows.h"
#include "game/data/DataCenter.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/data/UserInfo.h"
#include "game/facade/CommonWords.h"
#include "game/facade/Crystals.h"
#include "game/framework/core/MadeSingleton.h"
#include "game/platform/AndroidEscape.h"
#include "game/platform/AndroidUtils.h"
#include "game/platform/GameSetting.h"
#include "game/platform/channels/BiliSDKManager.h"
#include "game/platform/channels/GameCenterSDK.h"
#include "game/platform/channels/GoogleSDK.h"
#include "game/platform/channels/SDKManager.h"
#include "game/platform/login/LoginManager.h"
#include "server/web/WebServer.h"

#include <set>

using engine::Outcome;
using engine::ServiceScript;
using Tolvan::W5::Common::ErrorCode;

namespace {

constexpr int SmallPack = 52000001, PurchaseFailed = 80320036, PurchaseCancelled = 80320037;
constexpr int CrystalShelf = 81600004, PackShelf = 81600005;
constexpr int Services = 80250042, Account = 80250045, Stronger = 80250048, Display = 80250062; // tabs
constexpr const char *Ok = "TipsTextPanel/btn_ok", *Yes = "ServiceSheet/btn_yes", *No = "ServiceSheet/btn_no";

enum class Way { Picker, Policy, Account, Sheet, Launcher };
enum class Pays { Yes, NotOffered, Fails };

struct Edition {
    std::string name, edition;
    Way way;
    Pays pays = Pays::Yes;
    std::string handler, store; // instead of the edition's own
};
void PrintTo(const Edition& edition, std::ostream* out) { *out << edition.name; }

struct EditionJourney : Lobby {
    engine::LogCapture log;
    std::set<std::string> secrets;
    std::string spoiled, rubbish; // the end of the path whose replies are replaced, and by what
    std::string allow;            // the button that allows, in the phone's first question

    ~EditionJourney() override { client.CloseServer(); } // because its `mischief` uses this fixture

    void AtTheGate(const Edition& edition) {
        client.options.edition = edition.edition;
        Start();
        if (!edition.handler.empty()) GameSetting::Instance()->handler = edition.handler;
        if (!edition.store.empty()) GameSetting::Instance()->store = edition.store;
        GamePlayerInfomation::SetPlayedGameOpenning(true);
        client.server.WithWeb([this](server::WebServer& web) {
            web.mischief = [this](const server::WebCall& call, server::WebReply& reply) {
                for (const char* field : {"p", "t", "password", "recovery"}) secrets.insert(call.Field(field));
                if (!spoiled.empty() && call.path.ends_with(spoiled)) reply.body = rubbish;
            };
        });
        if (GameSetting::Instance()->hasPhone) {
            Until([&] { return player.Visible(Yes); });
            allow = player.Text(Yes);
            Tap(Yes);
        }
        Sees("LoginGatePanel");
    }
    void Spoil(std::string end, std::string with = "{\"Sta") {
        client.server.WithWeb([&](auto&) { spoiled = std::move(end), rubbish = std::move(with); });
    }
    void Fill(std::vector<std::pair<std::string, std::string>> fields) {
        for (auto& [name, text] : fields) Type("ServiceForm/inp_" + name, text);
        Shot("form");
        Tap("ServiceForm/btn_send");
    }
    void Register(const std::string& account) {
        Tap("btn_register");
        Fill({{"account", account}, {"password", "seven \"lamps\""}, {"recovery", "harbour stair"}});
    }
    void LogInAs(const std::string& account, const std::string& password) {
        for (const char* field : {"inp_uid", "inp_pwd"}) player.Find(field)->Get<engine::InputField>()->SetText("");
        Type("inp_uid", account);
        Type("inp_pwd", password);
        Shot("login");
        Tap("btn_middle");
    }
    void NameAndEnter() {
        Sees("SetGameNamePanel");
        Type("inp_name", "Marten");
        Tap("btn_submit");
        Sees("HomePanel");
    }
    // Reads every message, and expects that nothing is still awaited afterwards.
    void Settles() {
        for (Wait(2); !Message().empty(); Wait(1)) Tap(Ok);
        EXPECT_FALSE(player.Visible("waitPanel/net_loading"));
    }
    void IsTold(const std::string& text) {
        Until([&] { return !Message().empty(); });
        EXPECT_NE(Message().find(text), std::string::npos) << Message();
        EXPECT_EQ(Message().find('{'), std::string::npos) << Message(); // no raw record of a service
        Settles();
    }
    // Waits for the page that says that it is done. While that loads there is neither page nor form.
    void SeesAPageWithoutForm() {
        Until([&] { return player.Visible("lbl_page") && !player.Visible("ServiceForm"); });
    }
    static UserInfo& User() { return *DataCenter::Instance()->User; }

    void TearDown() override {
        secrets.erase("");
        secrets.insert("&sign="); // of an order
        for (const std::string& secret : secrets) EXPECT_FALSE(log.Contains(secret)) << secret;
    }
};

struct EveryEdition : EditionJourney, testing::WithParamInterface<Edition> {
    // One attempt from the gate. Only the first, which fails, meets the terms.
    void Attempt(bool first) {
        const Way way = GetParam().way;
        Tap("btn_touchtostart");
        if (first && way == Way::Picker) Tap(Yes);
        if (first && way == Way::Policy) Tap("PolicyAgreePanel/btn_yes"), Tap("btn_touchtostart");
        if ((way == Way::Picker || way == Way::Policy) && engine::Channel::Inst().LastLogin() == 0) Tap("btn_google");
        if (way == Way::Sheet && ServiceScript::Inst().login == Outcome::Success) Tap(Yes);
    }

    void LogInByChannel() {
        for (const Outcome outcome : {Outcome::Failure, Outcome::Cancel, Outcome::Success}) {
            ServiceScript::Inst().login = outcome;
            Spoil("API_Login");
            Attempt(outcome == Outcome::Failure);
            Settles();
            ASSERT_TRUE(player.Visible("btn_touchtostart")) << engine::NameOfValue(outcome);
        }
        Spoil("");
        Attempt(false);
    }

    void LogInByAccount() {
        Tap("btn_touchtostart");
        Tap("LoginPanel/btn_close");
        Tap("btn_touchtostart");
        LogInAs("nobody", "wrong words");
        IsTold(Word(80150042));
        Spoil("API_Login");
        Register("Marten");
        IsTold(Word(80967001));
        Spoil("");
        LogInAs("marten", "seven \"lamps\"");
        if (GetParam().edition == "TapTap") Fill({{"realname", "Marten Holm"}, {"age", "17"}});
    }

    void OpenEveryTabOfTheSettings() {
        Tap("MenuPanel/btn_setting");
        Sees("SysSettingPanel");
        for (const int tab : {Services, Account, Stronger, Display}) {
            if (tab == Display && !GameSetting::Instance()->isDesktop) continue;
            TapTab(tab);
            Shot("settings");
        }
        Back();
    }

    void LookForWhatIsSoldForMoney() {
        Open("ShopNewPanel", "10");
        const bool takesMoney = GetParam().pays == Pays::Yes || GetParam().edition == "Japan";
        for (const int shelf : {CrystalShelf, PackShelf})
            EXPECT_EQ(player.WithText("LeftBtnGroupItem", Word(shelf)) != nullptr, takesMoney) << Word(shelf);
        Shot("shop");
        AskForCrystals({});
        EXPECT_EQ(Message(), Word(takesMoney ? 80320028 : 80150032));
        Tap(Ok);
        Back();
    }

    void UseTheToolbar() {
        Tap("ServiceToolbar/btn_tab");
        Shot("toolbar");
        Tap("ServiceToolbar/btn_Contact");
        EXPECT_TRUE(player.Visible(Yes));
        Tap(Yes);
        EXPECT_FALSE(player.Visible("ServiceToolbar/btn_Contact"));
    }

    void AskToBuy() {
        Tol::inst().Charge(Tol::inst().GetExcelData<RechargeData>(SmallPack));
        if (GetParam().pays != Pays::NotOffered) Tap(Ok);
    }

    // Expects the reason in words, or none. The publishing platform has messages of its own.
    void HasNotBought(int reason = 0) {
        Until([&] { return !Message().empty(); });
        if (GetParam().way != Way::Picker) EXPECT_EQ(Message(), Word(PurchaseFailed, Word(reason)));
        Settles();
    }

    void Buy() {
        const int before = User().Crystals();
        if (GetParam().pays == Pays::NotOffered) return AskToBuy(), IsTold(Word(words::NoPayment));
        if (GetParam().pays == Pays::Fails) return AskToBuy(), HasNotBought(words::NoPayment);
        if (GetParam().store == "StoreManager_BiliBili") {
            AskToBuy();
            HasNotBought(); // it doesn't know the player yet
            BiliSDKManager::Instance()->Username = "marten";
            BiliSDKManager::Instance()->NotifyZone();
        }
        ServiceScript::Inst().purchase = Outcome::Failure;
        AskToBuy();
        HasNotBought();
        ServiceScript::Inst().purchase = Outcome::Success;
        AskToBuy();
        Tap(No);
        if (GetParam().store == "StoreManager_BiliBili") // which can't tell this from a failure
            HasNotBought();
        else
            IsTold(Word(PurchaseCancelled));
        if (GetParam().way != Way::Picker) {
            Spoil("_Pay");
            AskToBuy();
            HasNotBought(words::UnreadableReply);
            const std::string status = std::to_string(ErrorCode::PurchaseTimes);
            Spoil("_Pay", R"({"Status": )" + status + R"(, "status": )" + status + "}");
            AskToBuy();
            HasNotBought(ErrorCode::PurchaseTimes);
            Spoil("");
        }
        EXPECT_EQ(User().Crystals(), before);

        AskToBuy();
        Shot("purchase");
        Tap(Yes);
        const RechargeData& pack = *Tol::inst().GetExcelData<RechargeData>(SmallPack);
        Until([&] { return User().Crystals() == before + pack.quantity + pack.firstCharge; });
        Wait(2);
        EXPECT_FALSE(player.Visible("waitPanel/net_loading"));
    }

    // Buys while the server's answer is lost. If a message said that nothing was bought, the player would pay again.
    void BuyWithoutAnAnswer() {
        if (GetParam().pays != Pays::Yes || GetParam().name == "Korea") return; // where a message names the goods
        const char* payment = GetParam().way == Way::Picker ? "API_ChannelOrder" : "API_OrderPaid";
        std::string& address = GamePlayerInfomation::Instance().ResAllin1->Http_API_URL[payment];
        const std::string known = address;
        for (const std::string way : {"", "/away"}) { // the server has taken the order, or not even got it
            TakeRewards();
            const int before = User().Crystals();
            address = known + way;
            Spoil(payment + way);
            AskToBuy();
            Tap(Yes);
            Wait(2);
            address = known;
            Spoil("");
            Until([&] { return User().Crystals() > before && engine::ProtectedStore::Get("services.paid").empty(); });
            Wait(2);
            EXPECT_EQ(Message(), "");
        }
        TakeRewards();
        const int before = User().Crystals();
        address = known + "/away";
        AskToBuy();
        player.Tap(Yes);
        RestartClient(); // it ends with the press
        Sees("LoginGatePanel");
        Attempt(false);
        Sees("HomePanel");
        Until([&] { return User().Crystals() > before; });
    }
};

const Edition Editions[] = {
    {"Japan", "Japan", Way::Picker},
    {"Korea", "Korea", Way::Picker},
    {"TapTap", "TapTap", Way::Account},
    {"Appstore", "Appstore", Way::Account, Pays::NotOffered},
    {"GooglePlay", "GooglePlay", Way::Account, Pays::NotOffered},
    {"China_QUICKSDK", "China_QUICKSDK", Way::Sheet},
    {"English", "English", Way::Sheet, Pays::Fails},
    {"Steam", "Steam", Way::Launcher},
    {"OneWallet", "TapTap", Way::Account, Pays::Yes, "", "StoreManager_AliPay"},
    {"TheOtherWallet", "TapTap", Way::Account, Pays::Yes, "", "StoreManager_WePay"},
    {"Portal", "TapTap", Way::Account, Pays::Yes, "", "StoreManager_BiliBili"},
    {"JapanWithoutChannel", "Japan", Way::Policy, Pays::NotOffered, "SDKHandler_None"},
};

struct ForgetfulDevice : EveryEdition {};

struct OwnAccountRoad : EditionJourney {
    void SetUp() override { ExpectError("Status : "); }
    void Leave() {
        SDKManager::Instance()->LogOut(true);
        Sees("LoginGatePanel");
    }
};

struct PhoneRoad : EditionJourney {};

} // namespace

TEST_P(EveryEdition, LogsInBuysAndLogsOut) {
    ExpectError("cannot be read");
    ExpectError("OnPurchaseProductFailed");
    ExpectError("ChargeFailed : "); // without a reason
    ExpectError("Status : ");
    AtTheGate(GetParam());
    GetParam().way == Way::Account ? LogInByAccount() : LogInByChannel();
    NameAndEnter();
    Shot("home");
    if (GetParam().edition == "TapTap") EXPECT_EQ(User().Age, 17);
    if (GetParam().edition == "China_QUICKSDK") UseTheToolbar();
    OpenEveryTabOfTheSettings();
    LookForWhatIsSoldForMoney();
    Buy();
    BuyWithoutAnAnswer();
    SDKManager::Instance()->LogOut(true);
    if (GetParam().way == Way::Picker) Wait(1), Settles();
    Sees("LoginGatePanel");
    Settles();
    EXPECT_FALSE(player.Visible("ServiceToolbar/btn_tab"));
}
INSTANTIATE_TEST_SUITE_P(, EveryEdition, testing::ValuesIn(Editions), [](auto& info) { return info.param.name; });

TEST_P(ForgetfulDevice, LeadsToItsPlayerAllTheSame) {
    const std::string folder = client.options.data;
    AtTheGate(GetParam());
    Attempt(false);
    NameAndEnter();
    const int64_t id = User().Id;
    RestartClient([&] {
        engine::SetFolders({folder + "-other"}); // so that everything is read again
        engine::ProtectedStore::Put("", "x");
        for (const char* file : {"/key", "/preferences.json"})
            EXPECT_TRUE(engine::DeleteFile(folder + file) && engine::DeleteFile(folder + file + ".copy"));
    });
    if (GameSetting::Instance()->hasPhone) Tap(Yes);
    Sees("LoginGatePanel");
    Attempt(false);
    Sees("HomePanel");
    EXPECT_EQ(User().Id, id);
}
INSTANTIATE_TEST_SUITE_P(, ForgetfulDevice,
                         testing::Values(Edition{"China_QUICKSDK", "China_QUICKSDK", Way::Sheet},
                                         Edition{"English", "English", Way::Sheet},
                                         Edition{"Steam", "Steam", Way::Launcher}),
                         [](auto& info) { return info.param.name; });

TEST_F(OwnAccountRoad, APasswordIsChangedAndResetAndTheAccountIsRemembered) {
    AtTheGate({.edition = "GooglePlay"});
    Tap("btn_touchtostart");
    Tap("btn_middle");
    IsTold(Word(80300000));
    Register("marten");
    NameAndEnter();
    const int64_t id = User().Id;

    RestartClient();
    Tap("btn_touchtostart");
    Sees("HomePanel");
    Leave();
    Tap("btn_touchtostart");
    Register("Marten");
    Until([&] { return player.Text("lbl_page") == Word(80977001); });
    Shot("taken");
    for (auto [field, text] : {std::pair{"inp_account", "Marten"}, {"inp_recovery", "harbour stair"}})
        EXPECT_EQ(player.Find(field)->Get<engine::InputField>()->text, text);
    Tap("WebPanel/btn_close");
    Tap("btn_changePwd");
    Fill({{"account", "marten"}, {"password", "a wild guess"}, {"newpassword", "eight kettles"}});
    IsTold(Word(80150043));
    Tap("btn_changePwd");
    Fill({{"account", "marten"}, {"password", "seven \"lamps\""}, {"newpassword", "eight kettles"}});
    SeesAPageWithoutForm();
    Tap("WebPanel/btn_close");
    Tap("btn_middle"); // with the remembered password
    IsTold(Word(80150043));
    Tap("btn_resetPwd");
    Fill({{"account", "marten"}, {"recovery", "harbour stair"}, {"newpassword", "nine umbrellas"}});
    SeesAPageWithoutForm();
    Tap("WebPanel/btn_close");
    LogInAs("marten", "nine umbrellas");
    Sees("HomePanel");
    EXPECT_EQ(User().Id, id);
}

TEST_F(OwnAccountRoad, ARememberedAccountThatFailsLeadsBackToTheForm) {
    ExpectError("cannot be read");
    AtTheGate({.edition = "GooglePlay"});
    Tap("btn_touchtostart");
    Register("marten");
    NameAndEnter();

    RestartClient();
    Spoil("API_Login");
    Tap("btn_touchtostart");
    IsTold(Word(80967001));
    ASSERT_TRUE(player.Visible("btn_touchtostart"));
    Spoil("");
    Tap("btn_touchtostart");
    Tap("btn_middle");
    Sees("HomePanel");
}

// The page has no button to leave it with, since its answer closes it.
TEST_F(OwnAccountRoad, ARealNamePageThatFailsSaysSoAndLeadsBackToTheGate) {
    client.options.language = "cn";
    ExpectError("The page cannot be shown");
    AtTheGate({.edition = "TapTap"});
    Tap("btn_touchtostart");
    Register("marten");
    Until([&] { return player.Visible("ServiceForm/inp_realname"); });
    EXPECT_FALSE(player.Visible("WebPanel/btn_close"));
    ServiceScript::Inst().webPage = Outcome::Failure;
    Fill({{"realname", "Marten Holm"}, {"age", "30"}});
    Shot("failed");
    EXPECT_EQ(player.Text("lbl_page"), "此页面暂时无法显示，请稍后再试。");
    Tap("WebPanel/btn_close");
    ServiceScript::Inst().webPage = Outcome::Success;
    Tap("btn_touchtostart");
    Fill({{"realname", "Marten Holm"}, {"age", "30"}});
    NameAndEnter();
}

TEST_F(OwnAccountRoad, WhoseWebApiHasNoRealNamePageGetsBackToTheGate) {
    AtTheGate({.edition = "TapTap"});
    client.server.WithWeb([](server::WebServer& web) {
        web.mischief = [](const server::WebCall& call, server::WebReply& reply) {
            if (call.path.ends_with("ain1")) reply.body = engine::Replace(reply.body, "HTML_Auth", "another");
        };
    });
    Tap("btn_touchtostart");
    Register("marten");
    Until([&] { // the form's own page has the button, too
        const auto& user = LoginManager::Instance()->UserInfo;
        return user && !user->Token.empty() && player.Visible("WebPanel/btn_close");
    });
    Tap("WebPanel/btn_close");
    Sees("LoginGatePanel");
    EXPECT_TRUE(player.Reachable("btn_touchtostart")) << player.Why();
}

TEST_F(OwnAccountRoad, ALinkWithoutATokenCountsAndLeavesTheLoginAsItWas) {
    AtTheGate({.edition = "Appstore"});
    Tap("btn_touchtostart");
    Register("marten");
    NameAndEnter();
    const std::string token = LoginManager::Instance()->UserInfo->Token;
    Spoil("API_Bind", R"({"Status": 0, "BindGameCenter": true})");
    SDKManager::Instance()->Link(SDKLoginType::GAMECENTER);
    player.Wait(1);
    Tap(Yes);
    IsTold(Word(80310208));
    EXPECT_TRUE(SDKManager::Instance()->isLink(SDKLoginType::GAMECENTER));
    EXPECT_EQ(LoginManager::Instance()->UserInfo->Token, token);
}

TEST_F(OwnAccountRoad, AProviderLeadsToThePlayerItIsBoundToAndToNoOther) {
    AtTheGate({.edition = "Appstore"});
    Tap("btn_touchtostart");
    Register("marten");
    NameAndEnter();
    const int64_t id = User().Id;
    auto link = [&](SDKLoginType provider, const char* answer) {
        SDKManager::Instance()->Link(provider);
        player.Wait(1);
        EXPECT_TRUE(SDKManager::Instance()->isLoading());
        Tap(answer);
    };
    link(SDKLoginType::GOOGLE, No);
    Settles();
    link(SDKLoginType::GAMECENTER, Yes);
    IsTold(Word(80310208));
    EXPECT_EQ(std::pair(SDKManager::Instance()->isLink(SDKLoginType::GAMECENTER),
                        SDKManager::Instance()->isLink(SDKLoginType::GOOGLE)),
              std::pair(true, false));
    link(SDKLoginType::GOOGLE, Yes);
    IsTold(Word(80310208));

    for (const bool byGoogle : {true, false}) {
        Leave();
        Tap("btn_touchtostart");
        byGoogle ? MadeSingleton<GoogleSDK>().SignIn() : MadeSingleton<GameCenterSDK>().Login();
        Wait(1);
        Tap(Yes);
        Sees("HomePanel");
        EXPECT_EQ(User().Id, id);
    }

    Leave();
    Tap("btn_touchtostart");
    Register("berta");
    Sees("SetGameNamePanel");
    link(SDKLoginType::GOOGLE, Yes);
    IsTold(Word(80977002));
}

TEST_F(PhoneRoad, ThePhoneAsksOnceBeforeTheGameIsLeft) {
    EXPECT_EQ(AndroidUtils::GetCurrentPackageName(), "Not Set");
    AtTheGate({.edition = "TapTap", .store = "StoreManager_BiliBili"});
    engine::StandInPhone& phone = *engine::StandInPhone::Inst();
    EXPECT_TRUE(AndroidUtils::isExternalStorageRead());
    EXPECT_EQ(AndroidUtils::GetVersionName(AndroidUtils::GetCurrentPackageName()),
              engine::ThisDevice().applicationVersion);
    phone.lowOnMemory = true;
    MemoryCallback::Instance()->CheckAndroidMemory();
    Wait(0.1f);
    EXPECT_TRUE(log.Contains("Caught OnReceiveMemoryWarning"));
    phone.lowOnMemory = false;

    auto portal = BiliSDKManager::Instance();
    EXPECT_TRUE(portal->isInit());
    portal->OnBSGameSdkCallback(R"({"callbackType": "Login", "code": 200, "data": "no"})");
    EXPECT_EQ(phone.toasts.back(), "OnLoginCallbackError  code: 200 message: +no");
    EXPECT_EQ(LoginManager::Instance()->UserInfo->UserName, "0");
    EXPECT_THROW(portal->OnBSGameSdkCallback(R"({"callbackType": "Pay", "code": 10010, "data": "{}"})"),
                 std::exception);

    Tap("btn_touchtostart");
    Register("marten");
    Fill({{"realname", "Marten Holm"}, {"age", "30"}});
    NameAndEnter();
    for (const bool byKey : {false, true}) {
        Back();
        EXPECT_TRUE(player.Visible(Yes));
        Shot("exit");
        byKey ? Back() : Tap(No);
        EXPECT_FALSE(player.Visible(Yes));
        EXPECT_FALSE(engine::Game::QuitAsked());
    }
    Back();
    player.Tap(Yes);
    Until([] { return engine::Game::QuitAsked(); }, 1);
    EXPECT_TRUE(phone.finished);
}

TEST_F(PhoneRoad, SpeaksThePlayersLanguageFromTheFirstQuestionAndSellsAfterAnother) {
    client.options.language = "jp";
    AtTheGate({.edition = "TapTap"});
    EXPECT_EQ(allow, "許可する");
    Tap("btn_touchtostart");
    Register("marten");
    Fill({{"realname", "Marten Holm"}, {"age", "30"}});
    NameAndEnter();
    Open("LanguagePanel");
    Tap(player.WithSprite("LanguagePanel/BG_OFF", "spr_language_kr"));
    Tap("LanguagePanel/btn_ok");
    Sees("LoginGatePanel");
    Tap("btn_touchtostart");
    Sees("HomePanel");

    const int before = User().Crystals();
    Tol::inst().Charge(Tol::inst().GetExcelData<RechargeData>(SmallPack));
    Tap(Ok);
    EXPECT_EQ(player.Text(Yes), "결제");
    Tap(Yes);
    Until([&] { return User().Crystals() > before; });
}
