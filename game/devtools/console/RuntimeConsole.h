// Keeps the last messages of the log, and can draw them. The game itself never does; `./run RuntimeConsole` shows it.
#pragma once
#include "game/framework/core/SingletonBehaviour.h"

ENUMERATION(LogType, int, Error, Assert, Warning, Log, Exception);

class RuntimeConsole : public SingletonBehaviour<RuntimeConsole> {
public:
    struct Log {
        LogType logType;
        std::string message, stackTrace;
        bool AsGUI(bool showLog, bool showWarning, bool showError) const; // true when it was clicked
    };

    void AddMessage(const std::string& message, const std::string& stackTrace, LogType logType);
    void DrawConsoleGUI(); // call it in a pass of immediate drawing

    void OnEnable() override;
    void OnDisable() override;

    int maxLogs = 100;     // 0 keeps all
    std::vector<Log> logs; // the oldest first
    int selectedLog = -1;
    Vector2 scroll, stackTraceScroll;
    bool showLog = true, showWarning = false, showError = true;
};
