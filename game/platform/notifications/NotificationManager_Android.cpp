#include "game/platform/notifications/NotificationManager_Android.h"

#include "engine/base/Strings.h"
#include "engine/service/LocalNotifications.h"

using engine::DateTime;
using engine::LocalNotifications;

CLASS(NotificationManager_Android, Base<NotificationManager>, Call<&NotificationManager_Android::CancelNotification>,
      Call<&NotificationManager_Android::CancelAllNotifications>);

static int NumberOf(const std::string& id) {
    int number = 0;
    if (!engine::TryParse(id, number)) throw std::invalid_argument("The id of a reminder is not a number: " + id);
    return number;
}

void NotificationManager_Android::DoScheduleLocalNotification(Text id, DateTime time, Text title, Text subtitle,
                                                              Text icon, double isRepeatDelay, const Data& data) {
    HOOK(this, id, time, title, subtitle, icon, isRepeatDelay, data);
    const double seconds = time.ToUtc().SecondsSince(DateTime::UtcNow());
    const bool repeats = isRepeatDelay > 0;
    if (!repeats && seconds < 0) return;
    LocalNotifications::Inst().Schedule({.id = NumberOf(id),
                                         .delay = repeats ? int64_t(seconds) * 1000 : int64_t(seconds * 1000),
                                         .interval = repeats ? int64_t(isRepeatDelay) : 0,
                                         .title = title,
                                         .message = subtitle});
}

void NotificationManager_Android::DoClearLocalNotification(Text id) {
    HOOK(this, id);
    CancelNotification(NumberOf(id));
}

void NotificationManager_Android::DoClearAllLocalNotifications() {
    HOOK(this);
    CancelAllNotifications();
}

void NotificationManager_Android::DoCheckForNotifications() { HOOK(this); }

void NotificationManager_Android::CancelNotification(int id) {
    HOOK(this, id);
    LocalNotifications::Inst().Cancel(id);
}

void NotificationManager_Android::CancelAllNotifications() {
    HOOK(this);
    LocalNotifications::Inst().ClearShown();
}
