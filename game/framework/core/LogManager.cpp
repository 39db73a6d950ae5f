#include "game/framework/core/LogManager.h"
#include "engine/script/HookKept.h"

#include "engine/io/Preferences.h"

using engine::LogLevel;

#ifdef __OPTIMIZE__
static constexpr bool debugBuild = false;
#else
static constexpr bool debugBuild = true;
#endif

// ---- one log

bool Logger::Passes(LogLevel level) const {
    return plain_ ? engine::LogEnabled() && engine::LogPasses(level, engine::LogFilter())
                  : enabled_ && engine::LogPasses(level, filter_);
}

void Logger::SetEnabled(bool enabled) {
    if (plain_)
        engine::SetLogEnabled(enabled);
    else
        enabled_ = enabled;
}
void Logger::SetFilter(LogLevel lowest) {
    if (plain_)
        engine::SetLogFilter(lowest);
    else
        filter_ = lowest;
}

void Logger::Write(LogLevel level, std::string_view tag, std::string_view message) const {
    if (Passes(level)) engine::WriteLogUnfiltered({level, std::string(message), std::string(tag)});
}

void Logger::LogException(const std::exception& error) const {
    Write(LogLevel::Exception, "", engine::PlainName(typeid(error)) + ": " + error.what());
}

// ---- all of them

LogManager::LogManager() : plainEnabled(engine::LogEnabled()), plainFilter(engine::LogFilter()) {}

LogManager::~LogManager() {
    engine::SetLogEnabled(plainEnabled);
    engine::SetLogFilter(plainFilter);
}

Logger& LogManager::GetLogger(GameLogType type) {
    HOOK_RETURN_KEPT(Logger, this, type);
    auto [logger, isNew] = loggers.try_emplace(type, type == GameLogType::Default);
    if (isNew) GetEnabled(type); // applies its preference
    return logger->second;
}

static std::string SwitchOf(GameLogType type) { return LogManager::LOGGER_ENABLE_SAVE + std::to_string(int(type)); }

bool LogManager::GetEnabled(GameLogType type) {
    HOOK_RETURN(this, type);
    Logger& logger = loggers.try_emplace(type, type == GameLogType::Default).first->second;
    logger.SetEnabled(true);
    bool all = engine::Preferences::GetInt(SwitchOf(type), debugBuild && type == GameLogType::Default) >= 1;
    logger.SetFilter(all ? LogLevel::Information : LogLevel::Warning);
    return all;
}

void LogManager::SetEnabled(GameLogType type, bool value) {
    HOOK(this, type, value);
    Logger& logger = GetLogger(type);
    logger.SetEnabled(true);
    logger.SetFilter(value ? LogLevel::Information : LogLevel::Warning);
    engine::Preferences::SetInt(SwitchOf(type), value);
}

void LogManager::SetLogType(GameLogType type, LogLevel filterLogType) {
    HOOK(this, type, filterLogType);
    GetLogger(type).SetFilter(filterLogType);
}

void LogManager::SetlogEnabled(bool value) {
    HOOK(this, value);
    _logEnabled = value;
    for (auto& [_, logger] : loggers) logger.SetEnabled(value);
}

void LogManager::SetfilterLogType(LogLevel value) {
    HOOK(this, value);
    _filterLogType = value;
    for (auto& [_, logger] : loggers) logger.SetFilter(value);
}
