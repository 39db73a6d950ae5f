// Hands reminders to the phone, which keeps the pending ones by their ids.
#pragma once
#include "game/platform/notifications/NotificationManager.h"

class NotificationManager_Android : public NotificationManager {
public:
    void CancelNotification(int id);
    void CancelAllNotifications(); // those on display

protected:
    void DoScheduleLocalNotification(Text id, engine::DateTime time, Text title, Text subtitle, Text icon,
                                     double isRepeatDelay, const Data& data) override;
    void DoClearLocalNotification(Text id) override;
    void DoClearAllLocalNotifications() override;
    void DoCheckForNotifications() override;
};
