// Each process of a test program works in a scratch folder of its own, where the links `source` and `program` lead to
// the project and to the client. So test sources contain no paths, and compiled ones can be shared among checkouts.
#include "engine/picture/Display.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <string>
#include <unistd.h>

namespace {
namespace fs = std::filesystem;

const struct Place {
    pid_t owner = getpid(); // a child that was forked leaves the folder alone
    fs::path scratch;

    Place() {
        const fs::path self = fs::read_symlink("/proc/self/exe"), build = self.parent_path().parent_path();
        scratch = build / "scratch" / (self.filename().string() + "-" + std::to_string(owner));
        fs::remove_all(scratch);
        fs::create_directories(scratch);
        fs::current_path(scratch);
        fs::create_symlink(SOURCE, "source");
        fs::create_symlink(build / "tolvan", "program");
        for (const char* home : {"XDG_DATA_HOME", "XDG_CACHE_HOME"}) // or the program would open its user's own game
            setenv(home, (scratch / "home").c_str(), 1);
    }
    ~Place() {
        std::error_code ignored;
        if (getpid() == owner) fs::remove_all(scratch, ignored);
    }
} place;

struct Tidy : testing::EmptyTestEventListener {
    // The tests are divided into shards by now. One that starts this program again must find each test that it names.
    void OnTestProgramStart(const testing::UnitTest&) override {
        unsetenv("GTEST_TOTAL_SHARDS"), unsetenv("GTEST_SHARD_INDEX");
    }
    // The display outlives a game, so it gets its default size back for the next test.
    void OnTestEnd(const testing::TestInfo&) override { engine::Display::SetSize(1334, 750); }
};
[[maybe_unused]] const bool listens = (testing::UnitTest::GetInstance()->listeners().Append(new Tidy), true);
} // namespace

#if __has_feature(thread_sanitizer)
// The sanitizer doesn't see how the system's libraries guard their data, such as Mesa's or SDL's list of pixel formats,
// and reports a thread that has ended as a leak until it is joined.
extern "C" const char* __tsan_default_options() { return "ignore_noninstrumented_modules=1:report_thread_leaks=0"; }
#endif

#if __has_feature(address_sanitizer)
// Mesa never frees the text of an option that the environment has set.
extern "C" const char* __lsan_default_suppressions() { return "leak:_dri.so\nleak:libgallium"; }
#endif
