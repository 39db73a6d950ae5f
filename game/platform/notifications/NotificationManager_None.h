// For devices that can't show reminders.
#pragma once
#include "game/platform/notifications/NotificationManager.h"

class NotificationManager_None : public NotificationManager {
protected:
    void DoScheduleLocalNotification(Text id, engine::DateTime time, Text title, Text subtitle, Text icon,
                                     double isRepeatDelay, const Data& data) override {
        HOOK(this, id, time, title, subtitle, icon, isRepeatDelay, data);
    }
    void DoClearLocalNotification(Text id) override { HOOK(this, id); }
    void DoClearAllLocalNotifications() override { HOOK(this); }
    void DoCheckForNotifications() override { HOOK(this); }
};
