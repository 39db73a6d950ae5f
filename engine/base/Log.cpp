#include "engine/base/Log.h"

#include "engine/base/DateTime.h"
#include "engine/base/Missing.h"

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <cxxabi.h>
#include <exception>
#include <mutex>
#include <utility>
#include <vector>

namespace engine {

namespace {

struct State { // never destroyed, since static objects log until the very end
    std::mutex mutex;
    std::vector<std::vector<LogMessage>*> captures;
    std::atomic<bool> enabled = true, times = false;
    std::atomic<LogLevel> filter = LogLevel::Information;
    std::atomic<void (*)(const LogMessage&)> listener = nullptr;
};

State& Shared() {
    static State& state = *new State;
    return state;
}

int Rank(LogLevel level) {
    switch (level) {
    case LogLevel::Error: return 0;
    case LogLevel::Assertion: return 1;
    case LogLevel::Warning: return 2;
    default: return 3;
    }
}

const char* Name(LogLevel level) {
    constexpr const char* names[] = {"info", "warning", "error", "exception", "assertion"};
    return names[int(level)];
}

} // namespace

bool LogPasses(LogLevel level, LogLevel filter) {
    return level == LogLevel::Exception || (filter != LogLevel::Exception && Rank(level) <= Rank(filter));
}

void WriteLog(LogMessage message) {
    if (LogEnabled() && LogPasses(message.level, LogFilter())) WriteLogUnfiltered(std::move(message));
}

void WriteLogUnfiltered(LogMessage message) {
    State& state = Shared();
    std::string line = state.times ? DateTime::Now().Text() + " " : "";
    line += std::string(Name(message.level)) + ": ";
    if (!message.tag.empty()) line += message.tag + ": ";
    line += message.text + '\n';
    {
        std::lock_guard lock(state.mutex);
        std::fwrite(line.data(), 1, line.size(), stderr);
        for (auto* capture : state.captures) capture->push_back(message);
    }
    static thread_local bool reporting = false;
    auto* listener = state.listener.load();
    if (!listener || reporting) return;
    struct Guard {
        Guard() { reporting = true; }
        ~Guard() { reporting = false; }
    } guard;
    listener(message);
}

void LogException(std::string_view place) {
    std::string what;
    try {
        if (auto error = std::current_exception()) std::rethrow_exception(error);
        what = "no error";
    } catch (const std::exception& error) { what = PlainName(typeid(error)) + ": " + error.what(); } catch (...) {
        const std::type_info* type = abi::__cxa_current_exception_type();
        what = type ? PlainName(*type) : "unknown error";
    }
    WriteLog({LogLevel::Exception, std::string(place) + ": " + what, "", 0, std::string(place)});
}

void SetLogEnabled(bool enabled) { Shared().enabled = enabled; }
void SetLogFilter(LogLevel lowest) { Shared().filter = lowest; }
bool LogEnabled() { return Shared().enabled; }
LogLevel LogFilter() { return Shared().filter; }
void SetLogTimes(bool shown) { Shared().times = shown; }
void SetLogListener(void (*listener)(const LogMessage&)) { Shared().listener = listener; }

LogCapture::LogCapture() {
    std::lock_guard lock(Shared().mutex);
    Shared().captures.push_back(&messages_);
}

LogCapture::~LogCapture() {
    std::lock_guard lock(Shared().mutex);
    std::erase(Shared().captures, &messages_);
}

bool LogCapture::Contains(std::string_view part) const { return All().find(part) != std::string::npos; }

int LogCapture::Count(LogLevel level) const {
    std::lock_guard lock(Shared().mutex);
    return int(std::count_if(messages_.begin(), messages_.end(), [&](auto& m) { return m.level == level; }));
}

std::string LogCapture::All() const {
    std::lock_guard lock(Shared().mutex);
    std::string all;
    for (auto& m : messages_) all += (m.tag.empty() ? "" : m.tag + ": ") + m.text + '\n';
    return all;
}

void LogCapture::Clear() {
    std::lock_guard lock(Shared().mutex);
    messages_.clear();
}

} // namespace engine
