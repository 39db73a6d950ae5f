// The start of the facade: tables, languages, settings.
#include "game/config/LanguageType.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/TextRows.h"
#include "tests/game/facade/SmallContent.h"

#include "engine/object/Time.h"
#include "engine/script/Interpreter.h"

namespace {

struct StartTest : SmallContent {
    StartTest() {
        Table("Sysconf", R"([{"id": 94907000, "value": "0.4"}, {"id": 94001007, "value": "1|2"},
                             {"id": 94120000, "value": "en", "versionOpen": "7"},
                             {"id": 94120001, "value": "jp", "versionOpen": "7|2002"},
                             {"id": 94120002, "value": "kr", "versionOpen": "2001"},
                             {"id": 94121100, "value": "80000001|jp", "versionOpen": "7"},
                             {"id": 94121101, "value": "80000001|de", "versionOpen": "7"}])");
        for (const char* name : {"Word", "Word__en", "Word__jp"})
            Table(name, R"([{"id": 80000001, "cn": ")" + std::string(name) + R"("}])");
        Table("Exp", R"([{"id": 1, "level": 1, "userExp": 10}, {"id": 2, "level": 2, "userExp": 20}])");
        Table("Randomnum", R"([{"id": 95000001, "randomNum": 0.1}, {"id": 95000002, "randomNum": 0.2},
                               {"id": 95000003, "randomNum": 0.3}])");
    }
    Tol& tol = Tol::inst();
};

TEST_F(StartTest, LoadsAllTablesAndGoesOn) {
    EXPECT_EQ(tol.m_longClickTime(), 1);
    ASSERT_TRUE(Init());
    EXPECT_TRUE(tol.dataManager.IsLoaded);
    EXPECT_EQ(tol.m_longClickTime(), 0.4f);
    EXPECT_EQ(tol.Word(80000001), "Word__en");
    float value = 0;
    EXPECT_EQ(tol.RandomValue(1, value), 2);
    EXPECT_EQ(value, 0.3f);
    EXPECT_EQ(tol.RandomValue(2, value), 1); // the first row is never drawn again
    EXPECT_EQ(value, 0.2f);

    bool again = false;
    tol.Init([&] { again = true; });
    EXPECT_TRUE(again); // at once, and nothing is made twice
}

TEST_F(StartTest, ATableThatIsMissingCostsOnlyItsRows) {
    engine::DeleteFile(folder + "/SysconfRecord.json");
    engine::DeleteFile(folder + "/RandomnumRecord.json");
    engine::LogCapture log;
    ASSERT_TRUE(Init());
    EXPECT_TRUE(log.Contains("holder.asset is null SysconfRecord"));
    EXPECT_EQ(tol.m_longClickTime(), 1);
    EXPECT_EQ(tol.m_randomCount, 0);
    EXPECT_EQ(tol.Expdict().size(), 2u);
}

TEST_F(StartTest, WhatWasReadFromATableIsReadAnewAfterAReload) {
    ASSERT_TRUE(Init());
    const Ptr<ExpData> old = tol.Expdict().at(2);
    Table("Exp", R"([{"id": 2, "level": 2, "userExp": 25}])");
    ASSERT_TRUE(Reload());
    ASSERT_EQ(tol.Expdict().size(), 1u);
    EXPECT_EQ(tol.Expdict().at(2)->userExp, 25);
    EXPECT_EQ(old->userExp, 20); // whoever holds a row keeps it
}

TEST_F(StartTest, AnUpdateNeedsSettingsAndWordsOnly) {
    tol.isUpdate = true;
    ASSERT_TRUE(Init());
    EXPECT_EQ(tol.Word(80000001), "Word__en");
    EXPECT_FALSE(tol.dataManager.IsLoaded);
    EXPECT_FALSE(tol.dataManager.TryGetAll<ExpData>());
}

TEST_F(StartTest, TheNextPlayerBeginsWithTheUsualBattleSettings) {
    engine::Preferences::SetInt("AI_GROUP_ENABLE0", 1);
    engine::Time::SetScale(2);
    tol.ResetUserSetting();
    EXPECT_EQ(engine::Preferences::GetInt("AI_GROUP_ENABLE0", 1), 0);
    EXPECT_EQ(engine::Time::Scale(), 1);
}

// What was saved, the device's language, and the languages of texts and voices that follow from them.
TEST_F(StartTest, TheLanguageIsOneThatTheGameHas) {
    using engine::SystemLanguage;
    struct {
        const char *texts, *voices;
        SystemLanguage device;
        LanguageType language, languageCV;
    } const cases[] = {
        {"", "", SystemLanguage::Other, LanguageType::en, LanguageType::jp}, // none of the game's
        {"", "", SystemLanguage::Japanese, LanguageType::jp, LanguageType::jp},
        {"JP", "", SystemLanguage::Other, LanguageType::jp, LanguageType::jp},
        {"klingon", "klingon", SystemLanguage::Japanese, LanguageType::jp, LanguageType::jp},
        {"kr", "", SystemLanguage::Other, LanguageType::en, LanguageType::jp}, // another edition's
        {"", "", SystemLanguage::ChineseTraditional, LanguageType::en, LanguageType::jp},
        {"en", "de", SystemLanguage::Other, LanguageType::en, LanguageType::de},
    };
    for (auto& one : cases) {
        engine::Preferences::SetText("LanguageType", one.texts);
        engine::Preferences::SetText("LanguageCVType", one.voices);
        engine::ThisDevice().language = one.device;
        tol.ValidLanguages.clear();
        Destroy(tol.TolvanKing.get());
        game.Step(0);
        ASSERT_TRUE(Init());
        EXPECT_EQ(tol.language, one.language) << one.texts << int(one.device);
        EXPECT_EQ(tol.languageCV, one.languageCV) << one.voices << int(one.device);
        EXPECT_EQ(engine::Preferences::GetText("LanguageType"), engine::NameOfValue(one.language));
    }
    engine::ThisDevice().language = SystemLanguage::Other;
}

} // namespace
