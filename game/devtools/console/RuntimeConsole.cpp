#include "game/devtools/console/RuntimeConsole.h"

#include "engine/gui/Gui.h"
#include "engine/object/Game.h"

using engine::Gui;

CLASS(RuntimeConsole, Base<Component>,
      KEEPS(RuntimeConsole, selectedLog, scroll, stackTraceScroll, showLog, showWarning, showError),
      Member<&RuntimeConsole::maxLogs>, Call<&RuntimeConsole::DrawConsoleGUI>);

static LogType TypeOfLevel(engine::LogLevel level) {
    switch (level) {
    case engine::LogLevel::Information: return LogType::Log;
    case engine::LogLevel::Warning: return LogType::Warning;
    case engine::LogLevel::Exception: return LogType::Exception;
    case engine::LogLevel::Assertion: return LogType::Assert;
    default: return LogType::Error;
    }
}

void RuntimeConsole::OnEnable() {
    HOOK(this);
    engine::Game::LogWritten().Add({this, [this](std::string text, std::string stack, int level) {
                                        AddMessage(text, stack, TypeOfLevel(engine::LogLevel(level)));
                                    }});
}

void RuntimeConsole::OnDisable() {
    HOOK(this);
    engine::Game::LogWritten().RemoveOwner(this);
}

void RuntimeConsole::AddMessage(const std::string& message, const std::string& stackTrace, LogType logType) {
    HOOK(this, message, stackTrace, logType);
    if (!Enabled()) return;
    logs.push_back({logType, message, stackTrace});
    if (maxLogs >= 1 && int(logs.size()) > maxLogs) logs.erase(logs.begin());
}

void RuntimeConsole::DrawConsoleGUI() {
    HOOK(this);
    Gui::BeginRow();
    Gui::Label("LOGS");
    Gui::FlexibleSpace();
    showLog = Gui::Toggle(showLog, "Log");
    showWarning = Gui::Toggle(showWarning, "Warning");
    showError = Gui::Toggle(showError, "Error");
    if (Gui::Button("Clear")) {
        logs.clear();
        selectedLog = -1;
    }
    Gui::End();

    scroll = Gui::BeginScrollView(scroll);
    for (size_t i = 0; i < logs.size(); ++i)
        if (logs[i].AsGUI(showLog, showWarning, showError)) selectedLog = int(i);
    Gui::FlexibleSpace();
    Gui::End();

    if (selectedLog < 0 || selectedLog >= int(logs.size())) return;
    Gui::Label(std::string(73, '-'));
    stackTraceScroll = Gui::BeginScrollView(stackTraceScroll, 128);
    Gui::Label(logs[size_t(selectedLog)].stackTrace);
    Gui::End();
}

bool RuntimeConsole::Log::AsGUI(bool showLog, bool showWarning, bool showError) const {
    HOOK_RETURN(this, showLog, showWarning, showError);
    const bool plain = logType == LogType::Log, warning = logType == LogType::Warning;
    if (!(plain ? showLog : warning ? showWarning : showError)) return false;
    Gui::color = plain ? Color::White : warning ? Color(1, 0.92f, 0.016f, 1) : Color(1, 0, 0, 1);
    const bool clicked = Gui::Button("> " + message, {}, engine::GuiStyle::Label());
    Gui::color = Color::White;
    return clicked;
}
