#include "engine/base/Log.h"

#include <atomic>
#include <gtest/gtest.h>
#include <stdexcept>
#include <thread>
#include <vector>

using namespace engine;

TEST(Log, FilterLetsThroughWhatIsAtLeastAsPressing) {
    LogCapture log;
    SetLogFilter(LogLevel::Warning);
    for (auto level :
         {LogLevel::Information, LogLevel::Warning, LogLevel::Assertion, LogLevel::Error, LogLevel::Exception})
        WriteLog({level, "text", "tag"});
    SetLogFilter(LogLevel::Exception);
    WriteLog({LogLevel::Error, "hidden"});
    SetLogFilter(LogLevel::Information);
    SetLogEnabled(false);
    WriteLog({LogLevel::Exception, "hidden"});
    WriteLogUnfiltered({LogLevel::Information, "from a channel"});
    SetLogEnabled(true);
    EXPECT_EQ(log.All(), "tag: text\ntag: text\ntag: text\ntag: text\nfrom a channel\n");
    EXPECT_EQ(log.Count(LogLevel::Information), 1);
}

TEST(Log, ExceptionsNameTheirPlace) {
    LogCapture log;
    try {
        throw std::runtime_error("broken");
    } catch (...) { LogException("Unit::Walk"); }
    try {
        throw 5;
    } catch (...) { LogException("Unit::Rest"); }
    EXPECT_EQ(log.All(), "Unit::Walk: std::runtime_error: broken\nUnit::Rest: int\n");
}

static std::atomic<int> heard;

TEST(Log, ManyThreadsWriteAndTheListenerMayLog) {
    LogCapture log;
    heard = 0;
    SetLogListener([](const LogMessage&) { ++heard, WriteLog({LogLevel::Information, "heard"}); });
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i)
        threads.emplace_back([] {
            for (int k = 0; k < 50; ++k) WriteLog({LogLevel::Warning, "line"});
        });
    for (auto& thread : threads) thread.join();
    SetLogListener(nullptr);
    EXPECT_EQ(heard, 200);
    EXPECT_EQ(log.Count(LogLevel::Warning), 200);
    EXPECT_EQ(log.Count(LogLevel::Information), 200);
}
