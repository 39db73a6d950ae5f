// One log per subject, so that a single one can be switched to full detail on a device. The switches are saved.
//
//   LogManager::UILogger().Log("GUIScreen", Format("{0} opens", name));
#pragma once
#include "game/framework/core/Singleton.h"

ENUMERATION(GameLogType, int, Default, AssetBundle, AssetLoader, Download, UI, AI, Network, Update);

class Logger {
public:
    explicit Logger(bool plain = false) : plain_(plain) {}

    void Log(std::string_view tag, std::string_view message) const {
        Write(engine::LogLevel::Information, tag, message);
    }
    void Log(std::string_view message) const { Log("", message); }
    void LogWarning(std::string_view tag, std::string_view message) const {
        Write(engine::LogLevel::Warning, tag, message);
    }
    void LogError(std::string_view tag, std::string_view message) const {
        Write(engine::LogLevel::Error, tag, message);
    }
    template <class... A>
    void LogFormat(engine::LogLevel level, std::string_view tag, std::string_view pattern, const A&... args) const {
        if (Passes(level)) Write(level, tag, Format(pattern, args...));
    }
    void LogException(const std::exception& error) const;

    bool Passes(engine::LogLevel level) const; // whether it would be written
    void SetEnabled(bool enabled);
    void SetFilter(engine::LogLevel lowest);

private:
    void Write(engine::LogLevel level, std::string_view tag, std::string_view message) const;

    bool plain_; // the platform's plain log: its switches apply to every plain line
    bool enabled_ = true;
    engine::LogLevel filter_ = engine::LogLevel::Information;
};

// Writes the log lines of one subject:
//
//   static constexpr LogLines Tell{LogManager::AssetLogger, "AssetLoader"};
//   Tell("unload: {0}", name);
struct LogLines {
    Logger& (*logger)();
    const char* tag;

    template <class... A> void operator()(std::string_view pattern, const A&... args) const {
        logger().LogFormat(engine::LogLevel::Information, tag, pattern, args...);
    }
};

class LogManager : public Singleton<LogManager> {
public:
    static constexpr const char* LOGGER_ENABLE_SAVE = "LOGGER_ENABLE_SAVE_"; // a preference's key, before the number

    LogManager();
    ~LogManager() override;

    static Logger& DefaultLogger() { return Instance().GetLogger(GameLogType::Default); }
    static Logger& AssetBundleLogger() { return Instance().GetLogger(GameLogType::AssetBundle); }
    static Logger& AssetLogger() { return Instance().GetLogger(GameLogType::AssetLoader); }
    static Logger& DownloadLogger() { return Instance().GetLogger(GameLogType::Download); }
    static Logger& UILogger() { return Instance().GetLogger(GameLogType::UI); }
    static Logger& AILogger() { return Instance().GetLogger(GameLogType::AI); }
    static Logger& NetworkLogger() { return Instance().GetLogger(GameLogType::Network); }
    static Logger& UpdateLogger() { return Instance().GetLogger(GameLogType::Update); }

    Logger& GetLogger(GameLogType type);
    // Despite its name, it switches the log on, at the level of its preference. True if everything is written.
    bool GetEnabled(GameLogType type);
    void SetEnabled(GameLogType type, bool value);                     // everything, or warnings and errors only
    void SetLogType(GameLogType type, engine::LogLevel filterLogType); // not saved

    // The switches of all logs created so far.
    bool logEnabled() const { return _logEnabled; }
    void SetlogEnabled(bool value);
    engine::LogLevel filterLogType() const { return _filterLogType; }
    void SetfilterLogType(engine::LogLevel value);

private:
    OrderedMap<GameLogType, Logger> loggers;
    bool _logEnabled = true;
    engine::LogLevel _filterLogType = engine::LogLevel::Information;
    bool plainEnabled; // the earlier state of the platform's log
    engine::LogLevel plainFilter;
};
