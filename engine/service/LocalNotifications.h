// Reminders that the phone shows while the game is closed.
#pragma once
#include "engine/base/Color.h"

#include <cstdint>
#include <string>

namespace engine {

struct LocalNotification {
    int id = 0;                      // replaces a pending one with the same id
    int64_t delay = 0, interval = 0; // milliseconds; without an interval it appears once
    std::string title, message;
    Color32 color{255, 255, 255, 255}; // behind the icon
    bool sound = true, vibration = true, lights = true;
    std::string icon = "app_icon", soundName, channel = "default";
};

class LocalNotifications {
public:
    static LocalNotifications& Inst();
    virtual ~LocalNotifications() = default;
    virtual void Schedule(LocalNotification notification) = 0;
    virtual void Cancel(int id) = 0; // the pending one
    virtual void ClearShown() = 0;   // those on display; pending ones stay
};

} // namespace engine
