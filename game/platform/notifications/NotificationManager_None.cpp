#include "game/platform/notifications/NotificationManager_None.h"

CLASS(NotificationManager_None, Base<NotificationManager>);

void NotificationManager_None::DoScheduleLocalNotification(Text id, engine::DateTime time, Text title, Text subtitle,
                                                           Text icon, double isRepeatDelay, const Data& data) {
    HOOK(this, id, time, title, subtitle, icon, isRepeatDelay, data);
}

void NotificationManager_None::DoClearLocalNotification(Text id) { HOOK(this, id); }
void NotificationManager_None::DoClearAllLocalNotifications() { HOOK(this); }
void NotificationManager_None::DoCheckForNotifications() { HOOK(this); }
