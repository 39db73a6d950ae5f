// The platform's plain log, usable from any thread. The game writes through its own channels, which end here.
#pragma once
#include "engine/base/Format.h"

#include <vector>

namespace engine {

class Object;

enum class LogLevel { Information, Warning, Error, Exception, Assertion };

struct LogMessage {
    LogLevel level = LogLevel::Information;
    std::string text;
    std::string tag;     // may be empty
    int32_t context = 0; // instance id of the object it is about, or 0
    std::string stack;   // where it happened, as far as that is known
};

void WriteLog(LogMessage message);
void WriteLogUnfiltered(LogMessage message); // for channels with a switch and a filter of their own

template <class... A> void LogInfo(std::string_view pattern, const A&... args) {
    WriteLog({LogLevel::Information, Format(pattern, args...)});
}
template <class... A> void LogWarning(std::string_view pattern, const A&... args) {
    WriteLog({LogLevel::Warning, Format(pattern, args...)});
}
template <class... A> void LogError(std::string_view pattern, const A&... args) {
    WriteLog({LogLevel::Error, Format(pattern, args...)});
}

// Logs the exception that is being handled, with the place where it was caught.
void LogException(std::string_view place);

// What WriteLog lets through: nothing, or messages from a given level up. The rest is dropped.
void SetLogEnabled(bool enabled);
void SetLogFilter(LogLevel lowest);
bool LogEnabled();
LogLevel LogFilter();
// Whether a filter lets a level through. The most severe first: error, assertion, warning, information. Exceptions
// always pass; if they are the filter, nothing else does.
bool LogPasses(LogLevel level, LogLevel filter);
void SetLogTimes(bool shown); // each line begins with the date and the time

// Called for every message, on the thread that wrote it. There is one listener; null removes it. The frame loop uses it
// to deliver messages on the main thread. What the listener itself logs isn't reported to it.
void SetLogListener(void (*listener)(const LogMessage&));

class LogCapture { // collects the log for a test or a tool while it exists
public:
    LogCapture();
    ~LogCapture();
    LogCapture(const LogCapture&) = delete;
    bool Contains(std::string_view part) const;
    int Count(LogLevel level) const;
    std::string All() const;
    void Clear();

private:
    std::vector<LogMessage> messages_; // under the log's lock
};

} // namespace engine
