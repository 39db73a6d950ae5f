// Hot-fix scripts: encrypted, signed, and run before the tables.
#include "game/assets/bundles/AssetDownloader.h"
#include "game/assets/loading/ResManager.h"
#include "game/assets/scripts/LuaFixData.h"
#include "game/config/LanguageType.h"
#include "game/config/rows/SkillRows.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/ui/kit/WaitPanelMono.h"
#include "tests/game/facade/SmallContent.h"

#include "engine/io/Codec.h"
#include "engine/io/Json.h"
#include "engine/script/Interpreter.h"

namespace {

struct ScriptsTest : SmallContent {
    static constexpr const char* Key = "quietmorningbreezes";
    static std::string Hidden(std::string_view script) { return LuaFixData::Encrypt(Key, script); }
    void Scripts(const std::vector<std::string>& entries) const {
        engine::JsonWriter json;
        json.BeginObject();
        json.Key("class").Write("LuaFixData");
        engine::WriteJson(json.Key("bytes"), entries);
        json.EndObject();
        File("FixRecord.data", json.Text());
    }
    Tol& tol = Tol::inst();
};

TEST_F(ScriptsTest, RunInOrderInOneEnvironmentAndChangeTheGame) {
    Scripts({Hidden("function Twice(text) return text .. text end"),
             Hidden("replace('Tol.HasWord', function() return alive(self) end) "
                    "function ClearHotFix() print('cleared') end"),
             Hidden("print(Twice(Tol.GetQualityColorText('a', 0)), Tol.inst():Word(0) == '')")});
    engine::LogCapture log;
    ASSERT_TRUE(Init());
    EXPECT_TRUE(log.Contains("<color=#ededed>a</color><color=#ededed>a</color> true"));
    EXPECT_TRUE(tol.HasWord(5));
    EXPECT_FALSE(log.Contains("cleared"));

    Scripts({});
    ASSERT_TRUE(Reload());
    EXPECT_TRUE(log.Contains("cleared"));
    EXPECT_FALSE(tol.HasWord(5));
    EXPECT_FALSE(tol.luaenv);
}

TEST_F(ScriptsTest, CallWhatOnlyTheyCall) {
    Scripts({Hidden("local key = 'sixteen letters!' "
                    "local _, hidden = DataTool.EncryptUnSafe(key, 'a secret', '') "
                    "print(#hidden, DataTool.DecryptUnSafe(key, hidden, '')) "
                    "print(type(Tol.inst().PurchaseProduct), type(Tol.inst().InitExitUI))")});
    engine::LogCapture log;
    ASSERT_TRUE(Init());
    EXPECT_TRUE(log.Contains("32 true a secret"));
    EXPECT_TRUE(log.Contains("function function"));
}

TEST_F(ScriptsTest, ReachTheSmallestMethodsAndAreToldOfANameWithoutAHook) {
    Scripts({Hidden("replace('GUIScreen.LayerType', function() return 4 end) "
                    "replace('WaitPanelMono.TitleId', function() return 9 end) "
                    "replace('TolvanExtensions.SkillEffRangeV2', function() return {Vector2(2, 1)} end)"),
             Hidden("replace('Tol.NoSuchMethod', function() end)")});
    engine::LogCapture log;
    ASSERT_TRUE(Init());
    EXPECT_TRUE(log.Contains("there is no method Tol::NoSuchMethod"));
    for (auto* method : {"AIManager::GetBattleRandom", "BattleCache::Inst", "GUIElement_Field::Filter",
                         "LogManager::GetLogger", "ShopItemDetail::LimitNum", "TerrainNews::m_info"})
        EXPECT_TRUE(engine::hook::Exists(method)) << method;
    SceneObject& hidden = SceneObject::MakeUI("hidden");
    hidden.SetActive(false);
    EXPECT_EQ(hidden.Add<GUIScreen>().LayerType(), GUILayerType::Notification);
    EXPECT_EQ(hidden.Add<WaitPanelMono>().TitleId(), 9);
    const auto& cells = TolvanExtensions::SkillEffRangeV2(SkilleffData(), true);
    EXPECT_TRUE(cells.size() == 1 && cells.contains({2, 1}));
}

TEST_F(ScriptsTest, HearNotificationsUntilTheyAreTakenOff) {
    Scripts(
        {Hidden("local function hear(news) print('heard', news[1]) end "
                "Tol.inst():AddNotifyListener('ready', hear) "
                "replace('Tol.HasWord', function() Tol.inst():RemoveNotifyListener('ready', hear) return true end)")});
    engine::LogCapture log;
    ASSERT_TRUE(Init());
    tol.Notify(NotifyConst::READY, {5});
    EXPECT_TRUE(log.Contains("heard 5"));
    EXPECT_TRUE(tol.HasWord(1));
    tol.Notify(NotifyConst::READY, {6});
    EXPECT_FALSE(log.Contains("heard 6"));

    Scripts({Hidden("Tol.inst():AddNotifyListener('ready', function(news) print('heard', news[1]) end)")});
    ASSERT_TRUE(Reload());
    tol.Notify(NotifyConst::READY, {7});
    EXPECT_TRUE(log.Contains("heard 7"));
    Scripts({});
    ASSERT_TRUE(Reload());
    tol.Notify(NotifyConst::READY, {8});
    EXPECT_FALSE(log.Contains("heard 8"));
}

// The game always asks the method, which a script may have replaced, and never works out the answer in a second place.
TEST_F(ScriptsTest, AreHeededWhereverTheGameAsks) {
    Scripts({Hidden("replace('Tol.IsLanguage', function(original, table) return table == 'Item' end) "
                    "replace('PlatformTools.persistentDataPath', function() return '/elsewhere' end) "
                    "replace('TolvanExtensions.AddSetting', function(original, ranges, range) return {{range}} end)")});
    ASSERT_TRUE(Init());
    tol.language = LanguageType::kr;
    EXPECT_EQ(tol.resManager->GetExcelRecordName("Item"), "Item__krRecord");
    EXPECT_EQ(tol.resManager->GetExcelRecordName("Word"), "WordRecord");
    EXPECT_EQ(AssetDownloader::CachePath(), "/elsewhere");
    std::vector<std::vector<std::string>> ranges;
    TolvanExtensions::AddSetting(ranges, "1*0");
    EXPECT_EQ(ranges, (std::vector<std::vector<std::string>>{{"1*0"}}));
}

TEST_F(ScriptsTest, OneThatCannotBeReadOrFailsEndsTheSet) {
    std::string broken = Hidden("print('broken')");
    broken[30] = broken[30] == 'A' ? 'B' : 'A';
    for (const std::string& bad : {broken, std::string("no base64!"), Hidden("error('failed')")}) {
        engine::LogCapture log;
        Scripts({Hidden("print('first')"), bad, Hidden("print('last')")});
        ASSERT_TRUE(Reload());
        EXPECT_TRUE(log.Contains("first"));
        EXPECT_FALSE(log.Contains("last"));
        EXPECT_FALSE(log.Contains(Key));
    }
}

// A download holds the same files as the client's own content, but nothing proves that they are genuine.
struct Download : engine::AssetSource {
    std::map<std::string, std::string> files;
    bool Read(const std::string& path, std::string& bytes) const override {
        auto file = files.find(path);
        return file != files.end() && (bytes = file->second, true);
    }
    std::string Where() const override { return "download/"; }
    bool Trusted() const override { return false; }
};

TEST_F(ScriptsTest, WhatIsDownloadedNeedsASignatureOverTheWholeList) {
    const std::string secret(32, 'k'), other(32, 'x');
    const std::string own = engine::Base64Encode(engine::SigningPublicKey(secret));
    engine::DeleteFile(folder + "/ClientSettings.data");
    File("ClientSettings.data", R"({"luakey": "quietmorningbreezes", "scriptSigners": [")" + own + "\"]}");

    const std::vector<std::string> set{"YWJj", "ZGVm"};
    auto sign = [](const std::string& key, const std::vector<std::string>& entries) {
        return LuaFixData::SignAll(engine::Base64Encode(key), entries);
    };
    struct {
        const char* what;
        std::string signature;
        bool runs;
    } const cases[] = {{"signed", sign(secret, set), true},
                       {"unsigned", "", false},
                       {"somebody else's", sign(other, set), false},
                       {"of a part", sign(secret, {"YWJj"}), false},
                       {"in another order", sign(secret, {"ZGVm", "YWJj"}), false},
                       {"cut otherwise", sign(secret, {"YWJjZGVm"}), false},
                       {"rubbish", "AAAA", false}};
    for (auto& one : cases) {
        Download download;
        if (!one.signature.empty()) download.files["FixRecord.signature"] = one.signature;
        LuaFixData scripts;
        engine::ParseJson(R"({"bytes": ["YWJj", "ZGVm"]})", [&](const engine::JsonValue& json) {
            scripts.Fill(json, {download, "FixRecord", "FixRecord.data", ""});
        });
        EXPECT_EQ(scripts.bytes, set);
        EXPECT_EQ(scripts.MayRun(), one.runs) << one.what;
    }
}

} // namespace
