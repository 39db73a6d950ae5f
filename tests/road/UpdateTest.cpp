// The update at the start, against a content server that is good, bad or interrupted.
#include "app/Play.h"
#include "tests/road/Journey.h"

#include "engine/base/Strings.h"
#include "engine/content/BundleWriter.h"
#include "engine/content/DataAsset.h"
#include "engine/io/Codec.h"
#include "engine/io/Device.h"
#include "engine/io/Files.h"
#include "engine/object/Time.h"
#include "engine/picture/Sprite.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/sound/SoundClip.h"
#include "engine/tree/BehaviourTree.h"
#include "game/assets/bundles/AssetDownloader.h"
#include "game/assets/bundles/AssetVersionManager.h"
#include "game/assets/files/FileUtility.h"
#include "game/assets/scripts/LuaFixData.h"
#include "game/assets/update/GameUpdateService.h"
#include "game/assets/update/Version.h"
#include "game/config/Settings.h"
#include "game/config/rows/TextRows.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/devtools/ContentPack.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/net/web/ServerConst.h"
#include "game/platform/ClientSettings.h"
#include "game/platform/GameSetting.h"

#include <csignal>
#include <fcntl.h>
#include <filesystem>
#include <set>
#include <spawn.h>
#include <sys/resource.h>
#include <sys/wait.h>

using engine::Assets;
using server::WebCall, server::WebReply;

namespace {

constexpr int AskDownload = 80310000, Failed = 80310005, NoNetwork = 80310016, Lamps = 80310002, DiskIsFull = 80150087;
const std::string Catalogue = "assetfileinfolistscriptableobject.assetbundle";

struct UpdateRoad : Journey {
    using Mischief = std::function<void(const WebCall&, WebReply&)>;

    UpdateRoad() { engine::DeleteFolder(root); }
    ~UpdateRoad() override {
        client.CloseServer();
        engine::ThisDevice().network = engine::Network::Detect;
    }

    void Write(const std::string& file, const std::string& text) {
        const std::string path = source + "/" + file;
        ASSERT_TRUE(engine::CreateFolder(path.substr(0, path.rfind('/'))) && engine::WriteFile(path, text));
    }
    void Change(const std::string& file, const std::string& from, const std::string& to) {
        std::string text;
        ASSERT_TRUE(engine::ReadFile(source + "/" + file, text) && text.find(from) != text.npos) << file;
        Write(file, text.replace(text.find(from), from.size(), to));
    }
    void WriteFew() {
        for (std::string subject : {"a", "b", "c", "d"}) Write(subject + "/note_" + subject + ".txt", subject);
    }
    ContentPack Pack(const std::string& version = "") {
        auto pack = ContentPack::Write(source, out, version);
        EXPECT_EQ(pack.fault, "");
        return pack;
    }
    std::string Offered() const {
        std::string all, bytes;
        for (auto& file : engine::ListFiles(out + "/AssetBundles/Linux"))
            if (engine::ReadFile(file, bytes)) all += bytes;
        return all;
    }
    // From now on the client's own server offers what was packed, and notes which bundles are requested.
    void Offer(Mischief mischief = {}) {
        client.server.WithWeb([&](server::WebServer& web) {
            web.bundles = out;
            web.mischief = [this, mischief](const WebCall& call, WebReply& reply) {
                if (call.path.ends_with(".assetbundle")) fetched.insert(call.path.substr(call.path.rfind('/') + 1));
                if (mischief) mischief(call, reply);
            };
        });
    }
    std::multiset<std::string> Fetched() {
        std::multiset<std::string> names;
        client.server.WithWeb([&](server::WebServer&) { names.swap(fetched); });
        return names;
    }

    void Begin() {
        Start();
        GamePlayerInfomation::SetPlayedGameOpenning(true);
    }
    bool Asks() const {
        return !Message().empty() && Message().starts_with(engine::Split(Word(AskDownload, "|", ""), "|")[0]);
    }
    void Confirm() {
        Until([&] { return !Message().empty(); });
        EXPECT_TRUE(Asks()) << Message();
        Tap("TipsTextPanel/btn_ok");
    }
    static std::string Note(const std::string& name) { return Assets::Load<engine::TextAsset>(name)->text; }
    std::string SavedOnDisk() const {
        std::string all, text;
        for (auto& file : engine::ListFiles(client.options.data))
            if (file.find("players.db") == file.npos && engine::ReadFile(file, text)) all += text;
        return all;
    }

    const std::string root = std::filesystem::absolute(SCRATCH_DIR "/update"), source = root + "/content",
                      out = root + "/out";
    std::multiset<std::string> fetched; // guarded by the server's lock
};

TEST_F(UpdateRoad, NothingIsFetchedBeforeThePlayersWordAndThenEverything) {
    FileUtility::DirectoryCopy(SOURCE_DIR "/content", source);
    Begin();
    const auto pack = Pack();
    EXPECT_GE(pack.bundles, 12u);
    Offer([](const WebCall& call, WebReply& reply) {
        reply.late = call.path.find("/sprites") == call.path.npos ? 0 : 0.05f;
    });

    Until([&] { return !Message().empty(); });
    Tol::inst().TipsText(words::PurchaseOnItsWay); // paid before a restart
    EXPECT_NE(Message().find(pack.version), std::string::npos) << Message();
    EXPECT_EQ(Fetched(), std::multiset{Catalogue});
    Wait(1);
    EXPECT_FALSE(OnlyWaits());
    Shot("asks");
    ASSERT_TRUE(player.Tap("TipsTextPanel/btn_ok")) << player.Why();
    Until([&] { return player.Visible("Progress_Bar") && player.Fill("Progress_Bar") > 0.3f; });
    EXPECT_FALSE(OnlyWaits());
    Shot("fetches");
    EXPECT_EQ(SavedOnDisk().find("AssetVersionSaved"), std::string::npos);
    Until([] { return IsOpen("LoginGatePanel"); }, 60);
    EXPECT_NE(SavedOnDisk().find("AssetVersionSaved"), std::string::npos);
    EXPECT_EQ(Fetched().size(), pack.bundles - 1);
    EXPECT_FALSE(Tol::CheckGameNeedUpdate());
    EXPECT_TRUE(client.GoHome(token)); // the game runs on what was fetched
}

TEST_F(UpdateRoad, NextTimeOnlyWhatHasChangedIsFetchedAndThenNothing) {
    WriteFew();
    Begin();
    Pack();
    Offer();
    Confirm();
    Sees("LoginGatePanel");
    Fetched();
    Change("b/note_b.txt", "b", "newer");
    const auto second = Pack();
    RestartClient();
    Confirm();
    Sees("LoginGatePanel");
    EXPECT_EQ(Fetched(), std::multiset<std::string>(second.changed.begin(), second.changed.end()));
    EXPECT_EQ(Note("note_a") + Note("note_b"), "anewer");

    RestartClient();
    Sees("LoginGatePanel");
    EXPECT_TRUE(Fetched().empty());
    EXPECT_EQ(Note("note_a") + Note("note_b"), "anewer");
}

TEST_F(UpdateRoad, NoVersionIsGivenTwiceAndNoneIsOfferedByHalves) {
    WriteFew();
    Pack("1.0.3");
    const auto files = engine::ListFiles(out, true);
    Change("b/note_b.txt", "b", "newer");
    const std::string before = Offered();
    EXPECT_NE(ContentPack::Write(source, out, "1.0.3").fault, "");
    EXPECT_EQ(Offered(), before);
    const std::string next = Pack().version;
    EXPECT_NE(next, "1.0.4"); // which players may have from before this folder was put back
    EXPECT_LT(Version::OrZero(next).parts.at(2), 0x10000) << next << " doesn't fit into the ping";
    EXPECT_NE(Offered(), before);
    EXPECT_EQ(engine::ListFiles(out, true), files);
}

TEST_F(UpdateRoad, ADamagedTableIsNotPacked) {
    WriteFew();
    Pack();
    const std::string before = Offered();
    Write("tables/Word__enRecord.json", "[{\"id\": 1},\n{\"id\" 2}]");
    EXPECT_EQ(ContentPack::Write(source, out).fault,
              "tables/Word__enRecord.json: Word, line 2: this is not a list of rows");
    EXPECT_EQ(Offered(), before);
}

TEST_F(UpdateRoad, EveryKindOfAssetIsReplacedByItsUpdate) {
    FileUtility::DirectoryCopy(SOURCE_DIR "/content", source);
    Write("sprites/probe/probe_dot.svg", "<svg width='8' height='8'><rect width='8' height='8' fill='#f00'/></svg>");
    Write("skeletons/probe_figure.skeleton", R"({"bones": {"root": "0,0"}})");
    Write("sounds/probe_sound.sound", "voice sine\nC4:1\n");
    Write("trees/probe_tree.tree", "<selector><Condition_Unit_isDead/></selector>");
    Begin();
    Pack();
    Offer();
    Confirm();
    Sees("LoginGatePanel");
    Fetched();
    const float soundBefore = Assets::Load<engine::SoundClip>("probe_sound")->Length();
    const std::string treeBefore = Assets::Load<engine::BehaviourTree>("probe_tree")->path;

    const std::string key = engine::SecureRandom(32), language(engine::NameOfValue(Tol::inst().language));
    const std::vector scripts{LuaFixData::Encrypt(ClientSettings::Inst().luakey,
                                                  R"(replace("Tol.deviceModel", function() return "scripted" end))")};
    Write("FixRecord.data", R"({"class": "LuaFixData", "bytes": [")" + scripts[0] + "\"]}");
    Write("FixRecord.signature", LuaFixData::SignAll(engine::Base64Encode(key), scripts));
    Change("tables/SysconfRecord.json", "background_belfry*", "background_city*");
    Change(language == "cn" ? "tables/WordRecord.json" : "tables/Word__" + language + "Record.json", Word(Lamps),
           "New lamps");
    Change("sprites/probe/probe_dot.svg", "width='8' height='8'>", "width='20' height='8'>");
    for (auto& file : FileUtility::DirSearch(source, "TipsTextPanel.xml")) // which the update screen has open
        Change(file.substr(source.size() + 1), "</ui>", "<ui name='probe_widget'/></ui>");
    Change("skeletons/probe_figure.skeleton", R"("0,0")", R"("0,0", "tail": "1,1 in root")");
    Change("sounds/probe_sound.sound", "C4:1", "C4:3");
    engine::DeleteFile(source + "/trees/probe_tree.tree");
    Write("trees/changed/probe_tree.tree", "<sequence><Condition_Unit_isDead/></sequence>");
    Change("GameSetting.data", "{", R"({"DarkColor": 0.9,)");
    const auto second = Pack();
    EXPECT_LE(second.changed.size(), 11u);

    RestartClient();
    const_cast<ClientSettings&>(ClientSettings::Inst()).scriptSigners = {
        engine::Base64Encode(engine::SigningPublicKey(key))};
    Confirm();
    Sees("LoginGatePanel");
    EXPECT_EQ(Fetched(), std::multiset<std::string>(second.changed.begin(), second.changed.end()));
    EXPECT_NE(Tol::inst().GetExcelData<SysconfData>(settings::UpdatePictures)->value.find("background_city"),
              std::string::npos);
    EXPECT_EQ(Word(Lamps), "New lamps");
    EXPECT_EQ(Assets::Load<engine::Sprite>("probe_dot")->Size().x, 20);
    EXPECT_TRUE(player.Find("TipsTextPanel/probe_widget", true));
    EXPECT_EQ(Assets::Load<engine::Skeleton>("probe_figure")->bones.size(), 2u);
    EXPECT_GT(Assets::Load<engine::SoundClip>("probe_sound")->Length(), soundBefore + 1);
    EXPECT_NE(Assets::Load<engine::BehaviourTree>("probe_tree")->path, treeBefore);
    EXPECT_EQ(Tol::inst().deviceModel(), "scripted");
    EXPECT_NE(GameSetting::Instance()->DarkColor, 0.9f);
    EXPECT_TRUE(client.GoHome(token)); // the game runs on what was fetched
}

TEST_F(UpdateRoad, NewsInTheRunningGameLeadBackToTheUpdate) {
    AtHome(Who::New);
    Tol::inst().Notify(NotifyConst::CHECK_ASSETS, {7});
    Until([] { return GamePlayerInfomation::CheckAssetsRandomInt() == 7; });
    EXPECT_EQ(Message(), "");

    WriteFew();
    const std::string version = Pack().version;
    EXPECT_EQ(Pack().version, version); // the same files, the same bytes
    Offer();
    Tol::inst().Notify(NotifyConst::CHECK_ASSETS, {8});
    Until([&] { return Message() == Word(80150084); });
    Tap("TipsTextPanel/btn_ok");
    Confirm();
    Sees("LoginGatePanel");
    EXPECT_EQ(Note("note_c"), "c");
}

TEST_F(UpdateRoad, ListsThatLagBehindTheirVersionKeepNobodyOut) {
    WriteFew();
    Begin();
    Pack("1.0.0");
    Offer([](const WebCall& call, WebReply& reply) {
        if (call.path.ends_with("ain1")) reply.body = engine::Replace(reply.body, "1.0.0", "1.0.1");
    });
    Confirm();
    Sees("LoginGatePanel");
    EXPECT_TRUE(client.GoHome(token)) << Message();
}

TEST_F(UpdateRoad, ATooOldClientFetchesNothing) {
    Begin();
    client.server.WithWeb([](server::WebServer& web) { web.told.IsUpgrade = true; });
    Until([&] { return !Message().empty(); });
    Tol::inst().TipsText(words::PurchaseOnItsWay);
    EXPECT_EQ(Message(), Word(80310004));
    Wait(5);
    EXPECT_FALSE(IsOpen("LoginGatePanel"));
    EXPECT_EQ(AssetVersionManager::AssetVersionSaved(), "0.0.0.0");
}

TEST_F(UpdateRoad, BundlesThatCameWithTheClientAreNotFetchedAndADamagedCompanionDoesNoHarm) {
    client.options.content = root + "/installed";
    FileUtility::DirectoryCopy(SOURCE_DIR "/content", client.options.content);
    WriteFew();
    Begin();
    ContentPack::Write(source, client.options.content);
    Change("b/note_b.txt", "b", "newer");
    Pack();
    Offer();
    RestartClient();
    Confirm();
    Sees("LoginGatePanel");
    EXPECT_EQ(Fetched(), std::multiset<std::string>{"b.assetbundle"});
    EXPECT_EQ(Note("note_a") + Note("note_b"), "anewer");

    ASSERT_TRUE(engine::WriteFile(client.options.data + "/AssetBundles/Linux/Linux.version", "\xff\xff"));
    RestartClient();
    Sees("LoginGatePanel");
}

TEST_F(UpdateRoad, SettingsThatAreGoneKeepNobodyOut) {
    for (const char* part :
         {"SysconfData > not contains id", "the function switch", "没有加载出任何匹配的语言", "is left blank"})
        ExpectError(part);
    client.options.content = root + "/installed";
    FileUtility::DirectoryCopy(SOURCE_DIR "/content", client.options.content);
    ASSERT_TRUE(engine::WriteFile(client.options.content + "/tables/SysconfRecord.json", "[]"));
    WriteFew();
    Begin();
    Pack();
    Offer();
    Confirm();
    Sees("LoginGatePanel");
    EXPECT_TRUE(client.GoHome(token));
    for (const char* screen : {"SysSettingPanel", "EquipPanel", "CheckInPanel"}) Open(screen);
}

// ---- bad servers

struct Trouble {
    const char* name;
    const char* path;         // the end of the addresses that it concerns
    void (*spoil)(WebReply&); // null if the test makes this trouble itself, by its name
};

void Missing(WebReply& reply) { reply.status = 404; }
void Rubbish(WebReply& reply) { reply.body = "<html>"; }
void Silent(WebReply& reply) { reply.silent = true; }

const Trouble troubles[] = {
    {"NoServer"},
    {"NoNetwork"},
    {"NoRoomForLists"},
    {"NoRoomForBundles"},
    {"FullDisk"},
    {"Refusal", "ain1", [](WebReply& reply) { reply.body = server::Refusal(80150062); }},
    {"RubbishForJson", "ain1", Rubbish},
    {"NoVersion", "ain1", [](WebReply& reply) { reply.body = engine::Replace(reply.body, "1.0.0", "new"); }},
    {"LocalFile", "ain1",
     [](WebReply& reply) { reply.body = engine::Replace(reply.body, R"("CDN":"http)", R"("CDN":"file)"); }},
    {"NoPing", "ping", Missing},
    {"RubbishForInfo", ".json", Rubbish},
    {"SilentInfo", ".json", Silent},
    {"RubbishForManifest", "/Linux", Rubbish},
    {"MissingCatalogue", "object.assetbundle", Missing},
    {"MissingBundle", "b.assetbundle", Missing},
    {"CutBundle", "b.assetbundle", [](WebReply& reply) { reply.cut = true; }},
    {"StaleBundle", "b.assetbundle",
     [](WebReply& reply) { reply.body = engine::PackBundle({{"b/note_b.txt", "old"}}); }},
    {"SilentBundle", "b.assetbundle", Silent},
};

struct BadServer : UpdateRoad, testing::WithParamInterface<Trouble> {};

TEST_P(BadServer, EndsInOneTipWhoseOkSucceedsOnceTheCauseIsGone) {
    const Trouble& trouble = GetParam();
    const std::string name = trouble.name;
    const std::string obstacle = client.options.data + (name == "NoRoomForLists" ? "/AssetBundles" : "/bundles");
    ExpectError("");
    WriteFew();
    Begin();
    Pack("1.0.0");
    const int usualPatience = std::exchange(AssetDownloader::DOWNLOAD_TIMEOUT, 1); // the web doesn't know game time
    Offer([trouble](const WebCall& call, WebReply& reply) {
        if (trouble.spoil && call.path.ends_with(trouble.path)) trouble.spoil(reply);
    });
    if (name == "NoServer") client.CloseServer();
    if (name.starts_with("NoRoom")) engine::WriteFile(obstacle, "a file in the place of the folder");
    rlimit usual{};
    ::getrlimit(RLIMIT_FSIZE, &usual);
    const rlimit full{0, usual.rlim_max};
    std::signal(SIGXFSZ, SIG_IGN);
    if (name == "FullDisk") ::setrlimit(RLIMIT_FSIZE, &full);
    if (name == "NoNetwork") {
        engine::ThisDevice().network = engine::Network::Unreachable;
        ServerConst::SetBootstrapHost("https://api.invalid");
    }
    int tips = 0;
    Tol::inst().AddNotifyListener(NotifyConst::TIPS_TEXT_BIG_SHOW,
                                  [&](const Value::List& args) { tips += args[0].To<int>() != AskDownload; });

    while (tips == 0 && engine::Time::RealNow() < 1000) {
        if (Asks()) player.Tap("TipsTextPanel/btn_ok");
        Wait(0.1f);
    }
    Wait(20);
    EXPECT_EQ(tips, 1);
    AssetDownloader::DOWNLOAD_TIMEOUT = usualPatience;
    ::setrlimit(RLIMIT_FSIZE, &usual);
    EXPECT_EQ(Message(), Word(name == "NoNetwork" ? NoNetwork : name == "FullDisk" ? DiskIsFull : Failed));
    EXPECT_EQ(AssetVersionManager::AssetVersionSaved(), "0.0.0.0");

    if (name == "NoServer") RestartServer();
    if (name.starts_with("NoRoom")) engine::DeleteFile(obstacle);
    ServerConst::SetBootstrapHost(client.server.WebAddress());
    Offer();
    Tap("TipsTextPanel/btn_ok");
    Confirm();
    Sees("LoginGatePanel");
    EXPECT_EQ(tips, 1);
    EXPECT_EQ(Note("note_b"), "b");
    EXPECT_EQ(AssetVersionManager::AssetVersionSaved(), "1.0.0");
}

INSTANTIATE_TEST_SUITE_P(Update, BadServer, testing::ValuesIn(troubles), [](auto& one) { return one.param.name; });

// ---- the program is killed

// Nobody presses OK in a program without a window, so this journey presses it, and never ends by itself.
TEST_F(UpdateRoad, DISABLED_PlayerWhoIsKilled) {
    client.options.bootstrap = std::getenv("TOLVAN_TEST_BOOTSTRAP");
    client.options.data = std::getenv("TOLVAN_TEST_DATA");
    ASSERT_EQ(client.OpenGame(), "");
    client.Boot();
    Confirm();
    Wait(60);
}

TEST_F(UpdateRoad, AKilledDownloadIsCompletedByTheNextStart) {
    for (std::string subject : {"a", "b", "c", "d"})
        Write(subject + "/note_" + subject + ".txt", engine::SecureRandom(300'000));
    Begin();
    Pack();
    const std::string data = client.options.data = root + "/killed";
    auto kept = [&] {
        return std::ranges::count_if(engine::ListFiles(data + "/bundles"),
                                     [](auto& file) { return !file.ends_with(".new"); });
    };
    setenv("TOLVAN_TEST_BOOTSTRAP", client.server.WebAddress().c_str(), 1);
    setenv("TOLVAN_TEST_DATA", data.c_str(), 1);

    // The program is killed while the server holds back these files, once this many bundles are on its disk.
    const std::pair<std::vector<std::string>, int> moments[] = {
        {{"/Linux"}, 0}, {{"/b.assetbundle", "/c.assetbundle", "/d.assetbundle"}, 2}, {{"/d.assetbundle"}, 4}};
    std::multiset<std::string> served;
    for (auto& [held, onDisk] : moments) {
        auto reached = std::make_shared<std::atomic<bool>>(false);
        Offer([&served, held, reached](const WebCall& call, WebReply& reply) {
            if (std::ranges::any_of(held, [&](auto& end) { return call.path.ends_with(end); }))
                *reached = reply.silent = true;
            else if (call.path.ends_with(".assetbundle"))
                served.insert(call.path);
        });
        const char* arguments[] = {"road_tests", "--gtest_also_run_disabled_tests", "--gtest_filter=*PlayerWhoIsKilled",
                                   nullptr};
        posix_spawn_file_actions_t quiet;
        posix_spawn_file_actions_init(&quiet);
        for (int stream : {1, 2}) posix_spawn_file_actions_addopen(&quiet, stream, "/dev/null", O_WRONLY, 0);
        pid_t child = 0;
        ASSERT_EQ(posix_spawn(&child, "/proc/self/exe", &quiet, nullptr, const_cast<char**>(arguments), environ), 0);
        posix_spawn_file_actions_destroy(&quiet);
        for (engine::Stopwatch waited; !(*reached && kept() >= onDisk) && waited.Seconds() < 60;) usleep(500);
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        engine::DeleteFolder(Format("../road_tests-{0}", child)); // its scratch folder
        ASSERT_EQ(kept(), onDisk);
        EXPECT_EQ(SavedOnDisk().find("AssetVersionSaved"), std::string::npos);
        if (onDisk)
            engine::WriteFile(Format("{0}/bundles/half.{1}-1.new", data, child), "as if it had died in a write");
    }

    Offer([&served](const WebCall& call, WebReply&) {
        if (call.path.ends_with(".assetbundle")) served.insert(call.path);
    });
    RestartClient();
    GamePlayerInfomation::SetPlayedGameOpenning(true);
    Confirm();
    Sees("LoginGatePanel");
    client.CloseServer();
    EXPECT_EQ(served.size(), 5u); // each of them once
    EXPECT_EQ(std::set(served.begin(), served.end()).size(), 5u);
    EXPECT_EQ(engine::ListFiles(data + "/bundles").size(), 5u);
    EXPECT_EQ(Note("note_d").size(), 300'000u);
}

} // namespace
