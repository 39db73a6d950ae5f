#include "engine/io/Preferences.h"

#include "engine/base/Log.h"
#include "engine/io/Files.h"
#include "engine/io/KeptFile.h"
#include "engine/io/ProtectedStore.h"
#include "engine/io/ThreadPool.h"
#include "engine/object/Game.h"
#include <atomic>
#include <csignal>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <thread>

using namespace engine;

namespace {
struct PreferencesTest : testing::Test { // each starts on a fresh device
    const std::string folder = SCRATCH_DIR "/preferences", other = folder + "/other";
    void SetUp() override {
        SetFolders({});
        Preferences::Save();
        DeleteFolder(folder);
        SetFolders({folder});
    }
    void TearDown() override { SetFolders({}); }
    void Restart() { // going to another folder in between makes the stores read their files again
        SetFolders({other});
        ProtectedStore::Put("", "x");
        SetFolders({folder});
    }
    std::string File(const char* name) {
        std::string bytes;
        ReadFile(folder + name, bytes);
        return bytes;
    }
};
} // namespace

TEST_F(PreferencesTest, ValuesSurviveARestartWithTheirKind) {
    Preferences::SetInt("int", -5);
    Preferences::SetFloat("float", 0.1f);
    Preferences::SetFloat("whole", 3);
    Preferences::SetText("Text", "a \"b\"\n\xff");
    EXPECT_TRUE(Preferences::Save());
    Restart();
    EXPECT_EQ(Preferences::GetInt("int"), -5);
    EXPECT_EQ(Preferences::GetFloat("float"), 0.1f);
    EXPECT_EQ(Preferences::GetFloat("whole"), 3);
    EXPECT_EQ(Preferences::GetText("Text"), "a \"b\"\n\xff");

    EXPECT_EQ(Preferences::GetInt("whole", 7), 7); // another type
    EXPECT_EQ(Preferences::GetText("int", "none"), "none");
    EXPECT_FALSE(Preferences::Has("text")); // letter case counts
    Preferences::Delete("int");
    EXPECT_EQ(Preferences::GetInt("int", 1), 1);
}

TEST_F(PreferencesTest, AFewSecondsPauseAndQuitSave) {
    const auto isSaved = [this](int value) {
        return File("/preferences.json").find(Format("\"a\": {0}", value)) != std::string::npos;
    };
    {
        Game game;
        Preferences::SetInt("a", 1);
        game.Run(5);
        EndThreads(); // no frame waits for the disk
        EXPECT_TRUE(isSaved(1));
        Preferences::SetInt("a", 2);
        Game::Pause(true);
        EXPECT_TRUE(isSaved(2));
        Preferences::SetInt("a", 3);
    }
    EXPECT_TRUE(isSaved(3));
}

TEST_F(PreferencesTest, ADamagedFileIsKeptAside) {
    ASSERT_TRUE(WriteFile(folder + "/preferences.json", "{\"a\": 1"));
    LogCapture log;
    Restart();
    EXPECT_FALSE(Preferences::Has("a"));
    EXPECT_EQ(log.Count(LogLevel::Error), 1);
    EXPECT_EQ(File("/preferences.json.damaged"), "{\"a\": 1");
}

// Either of the two files may be damaged in any way, as long as the other is good.
TEST_F(PreferencesTest, AGoodCopyTakesThePlaceOfADamagedFile) {
    const auto cut = [](std::string& text) { text.pop_back(); };
    const auto empty = [](std::string& text) { text.clear(); };
    const auto changed = [](std::string& text) { text[0] ^= 1; };
    for (const char* file : {"/key", "/preferences.json", "/key.copy", "/preferences.json.copy"})
        for (const std::function<void(std::string&)>& damage :
             std::initializer_list<std::function<void(std::string&)>>{cut, empty, changed, nullptr}) {
            SetUp();
            Restart();
            ProtectedStore::Put("10023", "my password");
            Preferences::SetInt("last", 1);
            Preferences::Save();
            std::string text = File(file);
            ASSERT_FALSE(text.empty()) << file;
            if (damage)
                damage(text), WriteFile(folder + file, text);
            else
                DeleteFile(folder + file);
            KeptFile::TakeReport();
            LogCapture log;
            Restart();
            EXPECT_EQ(ProtectedStore::Get("10023"), "my password") << file;
            const bool isFirst = !std::string_view(file).ends_with(".copy");
            EXPECT_EQ(KeptFile::TakeReport(), damage && isFirst ? Mishap::CopyTaken : Mishap::None) << file;
            if (damage && isFirst) EXPECT_EQ(File((file + std::string(".damaged")).c_str()), text);
        }
}

TEST_F(PreferencesTest, ThereIsACopyAtEveryMoment) {
    auto save = [](int value) {
        Preferences::SetInt("a", value);
        Preferences::Save();
    };
    save(1), save(2);
    std::atomic<bool> done = false;
    int missing = 0;
    std::thread observer([&] {
        while (!done) missing += !FileExists(folder + "/preferences.json.copy");
    });
    for (int value = 3; value < 200; ++value) save(value);
    done = true;
    observer.join();
    EXPECT_EQ(missing, 0);
}

TEST_F(PreferencesTest, NoSecretIsKeptWithoutItsKey) {
    rlimit usual{};
    ::getrlimit(RLIMIT_FSIZE, &usual);
    const rlimit diskFull{0, usual.rlim_max};
    auto handler = std::signal(SIGXFSZ, SIG_IGN);
    ::setrlimit(RLIMIT_FSIZE, &diskFull);
    Restart();
    {
        LogCapture log;
        ProtectedStore::Put("10023", "my password");
        EXPECT_FALSE(Preferences::Save());
    }
    ::setrlimit(RLIMIT_FSIZE, &usual);
    std::signal(SIGXFSZ, handler);
    EXPECT_TRUE(Preferences::Save());
    Restart();
    EXPECT_EQ(ProtectedStore::Get("10023"), "my password");
}

TEST_F(PreferencesTest, SecretsAreNeverReadableOnTheDisk) {
    ProtectedStore::Put("10023", "my password");
    Preferences::SetText("plain", "from an old version");
    Preferences::Save();
    std::string stored = File("/preferences.json");
    EXPECT_NE(stored.find("from an old version"), std::string::npos);
    EXPECT_EQ(stored.find("my password"), std::string::npos);
    struct stat info{};
    ASSERT_EQ(stat((folder + "/key").c_str(), &info), 0);
    EXPECT_EQ(info.st_mode & 0777, 0600u);

    Restart();
    EXPECT_EQ(ProtectedStore::Get("10023"), "my password");
    EXPECT_EQ(ProtectedStore::Unprotect(Preferences::GetText("plain")), "from an old version");
    EXPECT_NE(ProtectedStore::Protect("same"), ProtectedStore::Protect("same"));
    EXPECT_EQ(ProtectedStore::Protect(""), "");

    std::string changed = ProtectedStore::Protect("a token");
    changed[changed.size() - 5] ^= 1;
    LogCapture log;
    EXPECT_EQ(ProtectedStore::Unprotect(changed), "");
    DeleteFile(folder + "/key"), DeleteFile(folder + "/key.copy"); // the device's key is lost
    Restart();
    EXPECT_EQ(ProtectedStore::Get("10023"), "");
    EXPECT_EQ(log.Count(LogLevel::Warning), 2);

    ProtectedStore::Put("10023", "new");
    EXPECT_EQ(ProtectedStore::Get("10023"), "new");
    ProtectedStore::Delete("10023");
    EXPECT_EQ(ProtectedStore::Get("10023"), "");
}
