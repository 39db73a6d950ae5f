// Reminders that the device shows while the game is closed. The game calls the static functions; the platform's
// subclass does the work. The facade decides which reminders there are (`Tol::CheckAllLocalNotification`).
#pragma once
#include "engine/base/DateTime.h"
#include "game/framework/core/SingletonBehaviour.h"

class NotificationManager : public SingletonBehaviour<NotificationManager> {
public:
    using Text = const std::string&;
    using Data = OrderedMap<std::string, std::string>;
    static constexpr float CheckForNotificationsDuration = 5; // seconds
    static constexpr const char* SCHEDULE_LOCAL_NOTIFICATION = "SCHEDULE_LOCAL_NOTIFICATION";

    static Ref<NotificationManager> InitInstance();

    // Ids are integers as text, and the time is local. `isRepeatDelay` is the interval of a repeated one; 0 means once.
    static void ScheduleLocalNotification(Text id, engine::DateTime datetime, Text title, Text subtitle, Text icon,
                                          double isRepeatDelay, const Data& data = {});
    static void ClearLocalNotification(Text key);
    static void ClearAllLocalNotifications(); // those on display; pending ones stay
    static void Register(Text id);
    static void AppendDeviceData(const Data& data);

    void OnPause(bool paused) override;

    Signal<std::string> devicePushIdReceivedEvent, localNotificationReceivedEvent, remoteNotificationReceivedEvent;
    float m_checkForNotificationsEndTime = 0; // real seconds since the start

protected:
    virtual void DoScheduleLocalNotification(Text id, engine::DateTime time, Text title, Text subtitle, Text icon,
                                             double isRepeatDelay, const Data& data) = 0;
    virtual void DoClearLocalNotification(Text id) = 0;
    virtual void DoClearAllLocalNotifications() = 0;
    virtual void DoCheckForNotifications() = 0;
    virtual void DoRegister(Text id);
    virtual std::string DoGetRegistrationId();
    virtual void DoAppendDeviceData(const Data& data);
    virtual void DoOnAppPause(bool pause);

    void DevicePushIdReceived(Text id);
    void LocalNotificationReceived(Text text);
    void RemoteNotificationReceived(Text text);
};
