// Texts, tips and switches.
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/facade/NotifyConst.h"
#include "game/net/wire/Enumerations.h"
#include "game/platform/login/LoginManager.h"
#include "tests/game/facade/SmallContent.h"

using Tolvan::W5::Common::Commands;

namespace {

struct Somebody {
    Somebody() {
        engine::hook::Replace("SDKHandler_GamePot::LogOut", [this](auto& call) {
            if (std::exchange(LoginManager::Instance()->UserInfo->Token, "token").empty()) done += "token ";
            done += call->args[1].template To<bool>() ? "change " : "out ";
            return Value();
        });
        LoginManager::Instance()->UserInfo->Token = "token";
        auto& player = *DataCenter::Instance();
        player.User = engine::New<UserInfo>();
        player.User->Id = 77;
        player.User->Level = 10;
        player.sectionSnapshot[21000010] = 0;
    }
    ~Somebody() { engine::hook::RestoreAll(); }
    std::string done;
};

struct WordsTest : SmallContent {
    WordsTest() {
        Table("Sysconf", R"([{"id": 1, "key": "open", "value": "0|0|0", "versionOpen": "7"},
            {"id": 2, "value": "-1|0|0", "versionOpen": "7"}, {"id": 3, "value": "10|0|81", "versionOpen": "7"},
            {"id": 4, "value": "11|0|81", "versionOpen": "7"}, {"id": 5, "value": "21000010|0|82", "versionOpen": "7"},
            {"id": 9, "value": "21999999|0|82", "versionOpen": "7"},
            {"id": 6, "value": "21000011|0|82", "versionOpen": "7"}, {"id": 7, "value": "0|0|0", "versionOpen": "2001"},
            {"id": 8, "value": "-2|0|0", "versionOpen": "7"}])");
        Table("Word__en", R"([{"id": 80, "cn": "{0} of {1}\\nnext\\0one"}, {"id": 81, "cn": "Level {0}"},
            {"id": 82, "cn": "{0} {1}"}, {"id": 83, "cn": "The Gate"}, {"id": 80150013, "cn": "frozen"}])");
        Table("Mission", R"([{"id": 21000011, "subtitleId": "1-2", "nameId": 83}])");
        EXPECT_TRUE(Init());
        Tol::inst().AddNotifyListener(NotifyConst::TIPS_TEXT_BIG_SHOW, [this](const Value::List& a) { Note(a); });
        Tol::inst().AddNotifyListener(NotifyConst::TIPS_TEXT_CUSTOMTEXT, [this](const Value::List& a) { Note(a); });
    }
    void Note(const Value::List& arguments) {
        for (auto& argument : arguments)
            if (!argument.AsShared())
                shown += (argument.GetKind() == Value::Text ? argument.To<std::string>() : argument.Describe()) + ",";
        shown += ";";
        if (arguments.size() > 4) press = arguments[4].To<Action<>>();
    }
    std::string shown;
    Action<> press;
    Tol& tol = Tol::inst();
};

TEST_F(WordsTest, TextsTakeArgumentsAndBreakLines) {
    EXPECT_EQ(tol.Word(80, 3, "five"), "3 of five\nnext   one");
    EXPECT_EQ(tol.Word(80, 0.5f, "a\\nb"), "0.5 of a\nb\nnext   one");
    EXPECT_EQ(tol.Word(0, 3), "");
    EXPECT_EQ(tol.Word(12345, 3), "error:12345");
    EXPECT_EQ(tol.Word(80, 3), "3 of {1}\nnext   one"); // a notice can name a word that needs more values
    EXPECT_EQ(tol.ColorWord("ff0000", 83), "<color=#ff0000>The Gate</color>");
    EXPECT_EQ(Tol::GetQualityColorText("x", 5), "<color=#0ecca6>x</color>");
    EXPECT_EQ(Tol::GetQualityColorText("x", 6), "<color=#ededed>x</color>");
}

TEST_F(WordsTest, TheMessageBoxIsToldWhatToShow) {
    tol.TipsTextWithCustomText("one\\ntwo", "", {}, "No");
    EXPECT_EQ(shown, "0,0,0,0,none,;one\ntwo,,No,,;");
    shown.clear();
    tol.TipsError("plain", 0);
    tol.TipsError("plain", 80150013);
    EXPECT_EQ(shown, "0,0,0,-1,none,;plain,,,,;80150013,0,0,-1,none,;");
}

TEST_F(WordsTest, AClosedSessionIsExplained) {
    Somebody somebody;
    for (auto [command, shows, does] : {std::tuple{int(Commands::CmdDupLogin), "80310017,0,0,-1,;", "change "},
                                        {int(Commands::CmdReLogin), "80310022,0,0,-1,;", "out "},
                                        {int(Commands::CmdFreeze), "80150013,0,0,-1,;", ""},
                                        {int(Commands::CmdTokenMiss), "", "token change "},
                                        {int(Commands::CmdBroadcast), "", ""},
                                        {99, "0,0,0,-1,none,;UnKnowCommandError : 99,,,,;", ""},
                                        {256 + 7, "0,0,0,-1,none,;UnKnowCommandError : 263,,,,;", ""}}) {
        shown.clear(), somebody.done.clear(), press = {};
        tol.TipsCommandsError(command);
        if (press) press();
        EXPECT_EQ(shown, shows) << command;
        EXPECT_EQ(somebody.done, does) << command;
    }
}

TEST_F(WordsTest, FeaturesOpenByEditionLevelMissionAndServer) {
    auto open = [&] {
        std::string ids;
        for (int id = 1; id <= 8; ++id)
            if (tol.isSysconfOn(id)) ids += std::to_string(id);
        return ids;
    };
    EXPECT_EQ(open(), "18"); // nobody has logged in
    Somebody somebody;
    EXPECT_EQ(open(), "1358");
    tol.dataCache->functionSwitcher = {{1, -1}, {4, 0}, {7, 0}};
    EXPECT_EQ(open(), "3458");

    tol.TipsSysconfOffDescribe(4);
    tol.TipsSysconfOffDescribe(6);
    tol.TipsSysconfOffDescribe(2); // has nothing to say
    tol.TipsSysconfOffDescribe(9); // its mission is in no table
    EXPECT_EQ(shown, "81,0,0,-1,none,11,;82,0,0,-1,none,1-2,The Gate,;82,0,0,-1,none,21999999,,;");
    EXPECT_FALSE(tol.IsEquipOverload());
    EXPECT_EQ(Tol::NewKey(5), "77_new_5");
}

TEST_F(WordsTest, EditionListsAreComparedPartByPart) {
    for (auto [editions, open] : {std::pair{"7", true},
                                  {"2001|7", true},
                                  {"", false},
                                  {"0", false},
                                  {"0|7", true},
                                  {"17|70", false},
                                  {" 7", false}})
        EXPECT_EQ(Tol::VersionOpen(editions), open) << editions;
    std::string value;
    EXPECT_TRUE(tol.GetSysconfValue("open", value));
    EXPECT_EQ(value, "0|0|0");
    EXPECT_FALSE(tol.GetSysconfValue("missing", value));
    EXPECT_EQ(value, "");
}

TEST_F(WordsTest, BoardOrders) {
    EXPECT_EQ(Tol::PlaceOrder(0, 0), 3800);
    EXPECT_EQ(Tol::PlaceOrder(7, 3), 100);
    EXPECT_EQ(Tol::ActOrder(5, 0), 3900);
}

} // namespace
