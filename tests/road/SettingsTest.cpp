// The settings and their popups, in the default edition.
#include "tests/road/Lobby.h"

#include "engine/io/Files.h"
#include "engine/io/Preferences.h"
#include "engine/picture/Display.h"
#include "engine/service/ServiceSheet.h"
#include "engine/service/StandIns.h"
#include "engine/ui/widgets/Dropdown.h"
#include "game/config/LanguageType.h"
#include "game/config/Settings.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/TextRows.h"
#include "game/data/DataCache.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/facade/CommonWords.h"
#include "game/net/web/ServerConst.h"
#include "game/net/wire/SocialRecords.h"
#include "game/platform/GameRenderSettings.h"
#include "game/platform/GameSetting.h"
#include "game/platform/channels/GamePotSDK.h"
#include "game/platform/login/LoginManager.h"
#include "game/platform/login/WebUIMono.h"
#include "game/screens/settings/SysSettingPanelMono.h"
#include "game/story/sound/SoundManager.h"
#include "server/web/WebServer.h"

using engine::Outcome, engine::Preferences, engine::ServiceScript;

namespace {

constexpr int Services = 80250042, Account = 80250045, Stronger = 80250048, Display = 80250062;
constexpr const char *Ok = "TipsTextPanel/btn_ok", *CloseSheet = "ServiceSheet/btn_yes";

struct SettingsRoad : Lobby {
    void OpenSettings(int tab = 0) {
        Tap("MenuPanel/btn_setting");
        Sees("SysSettingPanel");
        if (tab) TapTab(tab);
    }
    void IsTold(const std::string& part) {
        Until([&] { return !Message().empty(); });
        EXPECT_NE(Message().find(part), std::string::npos) << Message();
        Tap(Ok);
    }
    void ThroughTheGate(const char* provider = nullptr) {
        Sees("LoginGatePanel");
        Tap("btn_touchtostart");
        if (provider) Tap(provider);
    }
    void Redeem(const std::string& code) {
        Tap("btn_type6");
        Type("inp_codeinput", code);
        Tap("btn_docode");
    }
    void LinkFacebook() {
        Tap("btn_account2");
        EXPECT_EQ(player.Text("FacebookText"), GamePotSDK::Translated("Facebook 연결안됨"));
        Tap("FacebookButton");
        EXPECT_EQ(player.Text("FacebookText"), GamePotSDK::Translated("Facebook 연결됨"));
    }
    void ComesHome() {
        ThroughTheGate();
        Sees("HomePanel");
    }
    static std::string ServiceText(const std::string& name) { return engine::StandInChannel::Inst().Texts()[name]; }
    static SysSettingPanelMono& Settings() { return Opened<SysSettingPanelMono>(); }
};

TEST_F(SettingsRoad, TheBackKeyClosesAPageOfTheServicesAndNothingBehindIt) {
    AtHome();
    OpenSettings(Services);
    Tap("btn_type1");
    Until([this] { return player.Visible(CloseSheet); });
    Back();
    EXPECT_FALSE(player.Visible(CloseSheet));
    EXPECT_TRUE(IsOpen("SysSettingPanel"));
    Back();
    EXPECT_FALSE(IsOpen("SysSettingPanel"));
    EXPECT_EQ(Message(), "");
}

TEST_F(SettingsRoad, SwitchesAndLanguagesHoldTomorrow) {
    AtHome();
    OpenSettings();
    Tap("btn_close_1");
    Tap("btn_open_3");
    Tap("btn_close_7");
    EXPECT_TRUE(player.Visible("btn_open_7"));
    Shot("switches");

    const LanguageType texts = Tol::inst().language == LanguageType::jp ? LanguageType::kr : LanguageType::jp;
    TapTab(Services);
    Shot("services");
    Tap("btn_type4");
    Tap(player.WithSprite("LanguagePanel/BG_OFF", Format("spr_language_{0}", engine::NameOfValue(texts))));
    Tap("LanguagePanel/btn_ok");
    ComesHome();
    const bool wasChinese = Tol::inst().languageCV == LanguageType::cn;
    OpenSettings(Services);
    Tap("btn_type9");
    Tap(player.WithText("CVPanel/BG_OFF", Word(wasChinese ? 81950002 : 81950001)));
    Tap("CVPanel/btn_ok");
    ComesHome();
    OpenSettings(Account);
    Tap("btn_account2");
    Tap("NightPushStateButton");

    client.options.language = ""; // TOLVAN_LANGUAGE may have set one, which would count at every start
    RestartServer();
    RestartClient();
    EXPECT_EQ(Tol::inst().language, texts);
    EXPECT_EQ(Tol::inst().languageCV, wasChinese ? LanguageType::en : LanguageType::cn);
    EXPECT_TRUE(Tol::inst().soundManager->IsMute(3));
    EXPECT_EQ(OnServer().state.Friends.at(9001)->Name, Word(81974101)); // the townsfolk's names are in that language
    OpenSettings();
    for (const char* shown : {"btn_open_1", "btn_close_2", "btn_close_3", "btn_open_7", "btn_close_8"})
        EXPECT_TRUE(player.Visible(shown)) << shown;
}

TEST_F(SettingsRoad, WhoseSettingsCantBeSavedIsToldOnLeavingThem) {
    AtHome();
    ExpectError("The preferences can't be written");
    const std::string obstacle = client.options.data + "/preferences.json.next"; // every save starts with this file
    engine::CreateFolder(obstacle);
    OpenSettings();
    Tap("btn_close_1");
    Tap("btn_close_2");
    EXPECT_EQ(Message(), "");
    TapTab(Stronger);
    Tap("btn_turn6");
    IsTold(Word(words::NothingSaved));
    engine::DeleteFolder(obstacle);
    OpenSettings();
    Back();
    EXPECT_EQ(Message(), "");
}

TEST_F(SettingsRoad, AGiftCodeAndAQuestionAreTakenOnce) {
    AtHome();
    OpenSettings(Services);
    const size_t letters = OnServer().state.Mails.size();
    Redeem("LAMP");
    IsTold(GamePotSDK::Translated("쿠폰 아이템이 지급되었습니다."));
    EXPECT_FALSE(IsOpen("GiftCardPanel"));
    Tap("btn_type2");
    Type("inp_regid", "Where have the lamps gone?");
    Tap("QuestionPanel/btn_ok");
    IsTold(Word(80250028));

    RestartServer();
    RestartClient();
    OpenSettings(Services);
    Tap("btn_type2");
    IsTold(Word(80250029));
    Redeem("LAMP");
    IsTold(ServiceText("NoCoupon"));
    Tap("btn_hidecode");
    EXPECT_EQ(OnServer().state.Mails.size(), letters + 1);
}

TEST_F(SettingsRoad, ALinkedProviderLeadsBackToTheSameAccount) {
    AtHome();
    const int64_t id = Data().User->Id;
    OpenSettings(Account);
    Shot("account");
    LinkFacebook();
    Tap("GoogleButton");
    IsTold(ServiceText("LinkInUse"));

    RestartServer();
    RestartClient();
    OpenSettings(Account);
    Tap("btn_account1");
    IsTold(Word(80310188));
    IsTold(Word(80310189));
    IsTold(GamePotSDK::Translated("로그아웃 되었습니다.\n로그인 화면으로 이동 합니다."));
    ThroughTheGate("btn_facebook");
    Sees("HomePanel");
    EXPECT_EQ(Data().User->Id, id);
}

TEST_F(SettingsRoad, AnAccountIsDeletedByItsExactWordAndWithItsLinks) {
    AtHome();
    const int64_t id = Data().User->Id;
    OpenSettings(Account);
    LinkFacebook();
    RestartClient();
    OpenSettings(Account);
    Tap("btn_delAccount");
    Type("inp_nameinput", Word(80310237) + " ");
    Tap("DelAccountPanel_kr/btn_ok");
    IsTold(Word(80310238));
    Type("inp_nameinput", Word(80310237));
    Tap("DelAccountPanel_kr/btn_ok");
    IsTold(GamePotSDK::Translated("회원탈퇴 되었습니다.\n로그인 화면으로 이동 합니다."));
    client.server.With([&](server::GameServer& game) { EXPECT_FALSE(game.world.Find(id)); });
    ThroughTheGate("btn_google");
    Sees("SetGameNamePanel");
    EXPECT_NE(Data().User->Id, id);
    EXPECT_FALSE(GamePotSDK::isLinked(NCommon::LoginType::FACEBOOK));
}

TEST_F(SettingsRoad, TabsAndPages) {
    AtHome();
    Open("SysSettingPanel", "OnClickMenu6"); // which only a desktop has
    EXPECT_EQ(Settings().m_currentType, 1);
    Tap("btn_close_2");
    for (const char* key : {"sound_on_type1", "sound_on_type2", "sound_on_type4"})
        EXPECT_EQ(Preferences::GetInt(key, 1), 0) << key;
    ServiceScript::Inst().push = Outcome::Failure;
    Tap("btn_close_7");
    IsTold(ServiceScript::Inst().errorMessage);
    EXPECT_TRUE(player.Visible("btn_close_7"));

    TapTab(Services);
    for (const char* page : {"btn_type1", "btn_type5", "btn_type7"}) {
        Tap(page);
        Tap(CloseSheet);
    }
    Tap("btn_type4");
    Tap("LanguagePanel/btn_ok"); // the current language
    EXPECT_FALSE(IsOpen("LanguagePanel"));
    Tap("btn_type3");
    Sees("ExchangePanel");
    GUIScreenManager::CloseAllScreen();
    Rest();

    Open("SysSettingPanel", "OnClickMenu3");
    EXPECT_TRUE(player.Visible("btn_account1"));
    for (const char* dead : {"btn_google", "btn_facebook", "btn_gameCenter", "btn_binding"})
        EXPECT_FALSE(player.Visible(dead)) << dead;
}

TEST_F(SettingsRoad, EachSwitchOfTheDeviceKeepsItsOwnPreference) {
    AtHome();
    for (int row : {settings::EnergyReminderSwitch, settings::EventRemindersSwitch})
        RowOf<SysconfData>(row).versionOpen = RowOf<SysconfData>(settings::FrameRateSwitch).versionOpen;
    OpenSettings();
    for (auto [number, key] :
         {std::pair{4, "Config_HighFrameRate"}, {5, "Config_Notification_Energy"}, {6, "Config_Notification_Activity"}})
        for (int press = 0; press < 2; ++press) {
            const bool wasOn = player.Visible(Format("btn_close_{0}", number));
            Tap(Format(wasOn ? "btn_close_{0}" : "btn_open_{0}", number));
            EXPECT_EQ(Preferences::GetInt(key, -1), wasOn ? 0 : 1) << key;
            EXPECT_EQ(player.Visible(Format("btn_open_{0}", number)), wasOn) << key;
        }
}

TEST_F(SettingsRoad, TheWaysToStrongerHeroesLeadToTheirScreens) {
    AtHome();
    const char* screens[] = {"HeroPanel",      "HeroPanel",     "HeroPanel",   "WeaponPanel",
                             "WarehousePanel", "EquipDevPanel", "BoxShopPanel"};
    for (int way = 1; const char* screen : screens) {
        OpenSettings(Stronger);
        Tap(Format("btn_turn{0}", way++));
        Sees(screen);
        EXPECT_FALSE(IsOpen("SysSettingPanel"));
    }
}

TEST_F(SettingsRoad, OnlyAnAcceptedQuestionBeginsTheHour) {
    AtHome();
    OpenSettings(Services);
    const auto ago = [](int minutes) {
        return std::to_string(engine::DateTime::Now().AddSeconds(-60 * minutes).ticks);
    };
    for (auto [time, opens] : {std::pair{ago(59), false}, {ago(-600), false}, {ago(60), true}, {"soon", true}}) {
        Preferences::SetText("QuestionTime", time);
        Tap("btn_type2");
        EXPECT_EQ(IsOpen("QuestionPanel"), opens) << time;
        Tap(opens ? "QuestionPanel/btn_close" : Ok);
    }

    Tap("btn_type2");
    Type("inp_regid", "   ");
    Tap("QuestionPanel/btn_ok");
    IsTold(Word(80250026));
    std::string question;
    for (int line = 0; line < 5; ++line)
        question += "The lamp at the foot of the harbour stair goes out whenever the kettle walks by. Why?\n";
    Type("inp_regid", question);
    Shot("long question");
    EXPECT_GT(player.Find("inp_regid/typed")->Rect()->AnchoredPosition().y, 0); // it has scrolled
    ExpectError("API_Mail");
    for (auto [answer, word] : {std::pair{server::WebReply{500, ""}, 80250027}, {{200, "80150000"}, 80150000}}) {
        client.server.WithWeb(
            [&](server::WebServer& web) { web.mischief = [=](auto&, auto& reply) { reply = answer; }; });
        Tap("QuestionPanel/btn_ok");
        IsTold(Word(word));
    }
    EXPECT_TRUE(IsOpen("QuestionPanel"));
    EXPECT_EQ(Preferences::GetText("QuestionTime"), "soon");
}

TEST_F(SettingsRoad, EscapeFirstEndsTheTypingAndOnlyThenLeaves) {
    AtHome();
    OpenSettings(Services);
    Tap("btn_type2");
    Type("inp_regid", "Where is the kettle?");
    Back();
    ASSERT_TRUE(IsOpen("QuestionPanel"));
    EXPECT_EQ(player.Text("inp_regid/typed"), "Where is the kettle?");
    Back();
    EXPECT_FALSE(IsOpen("QuestionPanel"));
    Tap("btn_type2");
    Type("inp_regid", "");
    Back(); // the field is empty, so this leaves at once
    EXPECT_FALSE(IsOpen("QuestionPanel"));
}

TEST_F(SettingsRoad, AScriptReplacesOneLanguagePopupAndLeavesTheOther) {
    AtHome();
    OpenSettings(Services);
    engine::hook::Replace("CVPanelMono::OnClickOK", [](auto&) { return Value(); });
    for (std::string popup : {"LanguagePanel", "CVPanel"}) {
        for (auto* method : {"OnCreate", "InitToggles", "CheckToggleState", "OnClickOK", "OnClickCanel"})
            EXPECT_TRUE(engine::hook::Exists(popup + "Mono::" + method)) << popup << method;
        Open(popup);
        EXPECT_EQ(player.FindAll(popup + "/BG_ON").size(), 1u);
        Tap(popup + "/btn_ok");
        EXPECT_EQ(IsOpen(popup), popup == "CVPanel");
    }
    engine::hook::RestoreAll();
}

TEST_F(SettingsRoad, ARememberedGuestLinksAnAccount) {
    AtHome();
    engine::Channel::Inst().Login(int(NCommon::LoginType::GUEST), {});
    Wait(0.1f);
    LoginManager::Instance()->UserInfo->isGuest = true;
    OpenSettings(Account);
    EXPECT_EQ(player.Text("lbl_account2"), Word(80310145));
    Tap("btn_binding");
    EXPECT_FALSE(player.Visible("btn_apple") || player.Visible("btn_naver"));
    Tap("BindPanel_kr/btn_google"); // which leads to the earlier member
    IsTold(ServiceText("LinkTaken"));
    Tap("BindPanel_kr/btn_facebook");
    IsTold(Word(80310233));
    EXPECT_FALSE(IsOpen("BindPanel_kr"));
}

TEST_F(SettingsRoad, TheJapaneseEditionLeadsToItsSupport) {
    AtHome();
    GameSetting::Instance()->retail_build = BuildRetail::Japan;
    OpenSettings(Services);
    Tap("btn_type8");
    EXPECT_EQ(Message(), Word(80250079));
}

TEST_F(SettingsRoad, TheEnglishEditionHasAPageForQuestions) {
    AtHome();
    GameSetting::Instance()->retail_build = BuildRetail::English;
    OpenSettings(Services);
    Tap("btn_type2");
    Sees(WebUIMono::Info.asset);
    const auto page = GUIScreenManager::GetScreenFromName(WebUIMono::Info.asset);
    EXPECT_EQ(dynamic_cast<WebUIMono&>(*page).WebUrl, ServerConst::BootstrapHost() + "/page/Contact");
}

TEST_F(SettingsRoad, TheWindowKeepsASizeThatIsNotListed) {
    AtHome();
    GameSetting::Instance()->isDesktop = true;
    RowOf<SysconfData>(settings::DisplayTabSwitch).versionOpen = "2002";
    const std::string listed = GameRenderSettings::Resolutions().front();
    const Vector2 odd = engine::Display::Size() - Vector2{2, 2};
    engine::Display::SetSize(int(odd.x), int(odd.y));
    OpenSettings(Display);
    TapTab(Services);
    TapTab(Display);

    engine::LogCapture log;
    Tap("Dropdown_Fullscreen");
    Shot("modes");
    Tap(player.WithText("Item_1", Word(80250058)));
    EXPECT_TRUE(log.Contains(Format("width: {0}, height: {1}, fullScreenMode: FullScreenWindow", odd.x, odd.y)));
    Tap("Dropdown_Resolution");
    Shot("sizes");
    Tap(player.WithText("Item", listed));
    EXPECT_EQ(Format("{0}x{1}", engine::Display::Size().x, engine::Display::Size().y), listed);
    engine::Display::SetSize(1000, 700); // as if somebody dragged the window's edge
    Wait(0.1f);
    EXPECT_EQ(player.Text("Dropdown_Resolution"), "1000x700");
    GameRenderSettings::Restore(); // as the next start does after a crash
    Wait(0.1f);
    EXPECT_EQ(player.Text("Dropdown_Resolution"), listed);
    engine::Display::SetSize(1000, 700);
    GameRenderSettings::Remember(); // as a normal end does
    engine::Display::SetSize(800, 600);
    GameRenderSettings::Restore();
    Wait(0.1f);
    EXPECT_EQ(player.Text("Dropdown_Resolution"), "1000x700");
}

// A player with two heroes who lack nothing. Each case gives the second one something to gain, or just fails to, and
// the buttons for stronger heroes must lead to whoever would gain.
struct StrongerRoad : SettingsRoad {
    using Way = void (SysSettingPanelMono::*)();
    struct Case {
        const char* what;
        std::function<void()> change;
        bool gains;
    };

    void SetUp() override {
        AtHome();
        OpenSettings(Stronger);
        auto all = Data().Heros.begin();
        locked = all->second, first = (++all)->second, second = (++all)->second;
        std::vector<EquipmentData*> belts;
        for (auto& [id, row] : *Tol::inst().GetExcelDic<EquipmentData>())
            if (row->type == 0) belts.push_back(row.get());
        plain = belts.at(0), fine = belts.at(1);
    }
    static void Piece(const EquipmentData& row, int level, HeroInfo* wearer = nullptr) {
        auto made = engine::New<EquipInfo>();
        made->Id = std::to_string(Data().Equips.size()), made->EquipmentId = row.id, made->Level = level;
        if (wearer) made->HeroId = wearer->Id, wearer->Belt = made->Id;
        Data().Equips[made->Id] = made;
    }
    static void OwnMark() {
        using namespace Tolvan::W5::Common;
        Data().ItemCache[ItemGroup::Stigmata][1] = engine::New<ProtoItem>({.Count = 1});
    }
    void Reset() {
        using namespace Tolvan::W5::Common;
        for (auto& [id, hero] : Data().Heros) hero->State = {};
        for (auto& [id, row] : *Tol::inst().GetExcelDic<ActorbreachData>()) row->maxLevel = 20, row->stigmataNum = 2;
        Data().Equips.clear();
        Data().ItemCache[ItemGroup::Stigmata].clear();
        plain->order = 2, fine->order = 1, plain->demandLevel = fine->demandLevel = 1;
        for (auto& hero : {first, second}) {
            hero->State = HeroState::Opened, hero->Level = 20;
            hero->StigmataInfo.dic_stigmata = {1, 1};
            RowOf<WeaponData>(hero->Weapon).MaxWeaponSkillLevel = "1|10|20";
            hero->WeaponInfomation->Level = 10, hero->WeaponInfomation->SkillLevel = 2;
        }
        Piece(*fine, 9, first.get());
        Piece(*plain, 3, second.get());
        locked->Level = 1;
    }
    // No frame runs, so the screens that are requested never see these made-up heroes.
    int Chosen(Way way) {
        Tol::inst().dataCache->m_currentHeroId = 0;
        (Settings().*way)();
        return Tol::inst().dataCache->m_currentHeroId;
    }
    void Choose(Way way, const std::vector<Case>& cases) {
        for (auto& [what, change, gains] : cases) {
            Reset();
            change();
            EXPECT_EQ(Chosen(way), gains ? second->Id : first->Id) << what;
        }
    }

    Ptr<HeroInfo> locked, first, second;
    EquipmentData *plain = nullptr, *fine = nullptr;
};

TEST_F(StrongerRoad, ALevelIsForWhoIsBelowTheHighest) {
    Choose(&SysSettingPanelMono::ClickTurnTo1,
           {{"at the highest level", [] {}, false}, {"below it", [&] { second->Level = 19; }, true}});
    first->State = second->State = {};
    EXPECT_EQ(Chosen(&SysSettingPanelMono::ClickTurnTo1), 0) << "nobody is there";
}

TEST_F(StrongerRoad, ABeltIsForWhoCanWearABetterOne) {
    Choose(&SysSettingPanelMono::ClickTurnTo2,
           {{"the better belt is another's", [] {}, false},
            {"no belt", [&] { second->Belt = "", Data().Equips["1"]->HeroId = 0; }, true},
            {"a better kind", [&] { Piece(*fine, 0); }, true},
            {"too young for it", [&] { Piece(*fine, 0), fine->demandLevel = 21, plain->demandLevel = 21; }, false},
            {"the same, higher", [&] { Piece(*plain, 4); }, true},
            {"the same, as high", [&] { Piece(*plain, 3); }, false}});
}

TEST_F(StrongerRoad, AMarkIsForWhoHasAFreeHole) {
    Choose(&SysSettingPanelMono::ClickTurnTo3,
           {{"open holes are full", OwnMark, false},
            {"a hole, no mark", [&] { second->StigmataInfo.dic_stigmata = {1}; }, false},
            {"a hole and a mark", [&] { second->StigmataInfo.dic_stigmata = {1}, OwnMark(); }, true}});
}

TEST_F(StrongerRoad, AWeaponsSkillIsForWhoCanRaiseIt) {
    Choose(&SysSettingPanelMono::ClickTurnTo4,
           {{"the skill is raised", [] {}, false},
            {"it can be", [&] { second->WeaponInfomation->SkillLevel = 1; }, true}});
}

TEST_F(SettingsRoad, ThePopupsThatOthersOpenCanBeLeft) {
    AtHome();
    GamePlayerInfomation::SetStore_Reviewed(false);
    for (auto [popup, wayOut] :
         {std::pair{"ReviewPanel", "btn_ok"}, {"RefundTreatyPanel", "btn_ok"}, {"AccountInfoPanel", "btn_hidecode"}}) {
        Open(popup);
        Tap(Format("{0}/{1}", popup, wayOut));
        EXPECT_FALSE(IsOpen(popup));
    }
    EXPECT_FALSE(GamePlayerInfomation::Store_Reviewed()); // only the Korean edition notes it here
}

} // namespace
