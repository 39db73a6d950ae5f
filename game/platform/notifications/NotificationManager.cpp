#include "game/platform/notifications/NotificationManager.h"

#include "engine/io/Device.h"
#include "engine/object/Time.h"
#include "game/platform/notifications/NotificationManager_Android.h"
#include "game/platform/notifications/NotificationManager_None.h"

CLASS(NotificationManager, Base<Component>,
      KEEPS(NotificationManager, localNotificationReceivedEvent, remoteNotificationReceivedEvent,
            m_checkForNotificationsEndTime),
      Call<&NotificationManager::ClearLocalNotification>, Call<&NotificationManager::ClearAllLocalNotifications>,
      Call<&NotificationManager::Register>);
CLASS(NotificationManager_None, Base<NotificationManager>);

static void Log(const std::string& text) { engine::LogInfo("[NotificationManager] {0}", text); }

static bool ThereFor(const char* operation) {
    if (!NotificationManager::hasInstance()) engine::LogError("[NotificationManager] No instance for {0}", operation);
    return NotificationManager::hasInstance();
}

Ref<NotificationManager> NotificationManager::InitInstance() {
    HOOK_RETURN();
    SceneObject& object = SceneObject::Make("NotificationManager");
    if (engine::ThisDevice().platform == engine::Platform::Android) return &object.Add<NotificationManager_Android>();
    return &object.Add<NotificationManager_None>();
}

void NotificationManager::ScheduleLocalNotification(Text id, engine::DateTime datetime, Text title, Text subtitle,
                                                    Text icon, double isRepeatDelay, const Data& data) {
    HOOK(id, datetime, title, subtitle, icon, isRepeatDelay, data);
    if (!ThereFor("ScheduleLocalNotification")) return;
    Log(Format("设置推送 id :{0} datetime: {1} , isRepeatDelay: {2} ", id, datetime.Text(), isRepeatDelay));
    Instance()->DoScheduleLocalNotification(id, datetime, title, subtitle, icon, isRepeatDelay, data);
}

void NotificationManager::ClearLocalNotification(Text key) {
    HOOK(key);
    if (!ThereFor("ClearLocalNotification")) return;
    Log("ClearLocalNotification: " + key);
    Instance()->DoClearLocalNotification(key);
}

void NotificationManager::ClearAllLocalNotifications() {
    HOOK();
    if (!ThereFor("ClearAllLocalNotifications")) return;
    Log("ClearAllLocalNotifications");
    Instance()->DoClearAllLocalNotifications();
}

void NotificationManager::Register(Text id) {
    HOOK(id);
    if (!ThereFor("Register")) return;
    Log("Register: " + id);
    Instance()->DoRegister(id);
}

void NotificationManager::AppendDeviceData(const Data& data) {
    HOOK(data);
    if (hasInstance()) Instance()->DoAppendDeviceData(data);
}

void NotificationManager::OnPause(bool paused) {
    HOOK(this, paused);
    Log(paused ? "True" : "False");
    DoOnAppPause(paused);
}

void NotificationManager::DoOnAppPause(bool pause) {
    HOOK(this, pause);
    Log(pause ? "DoOnAppPause True" : "DoOnAppPause False");
    if (pause) m_checkForNotificationsEndTime = float(engine::Time::RealNow()) + CheckForNotificationsDuration;
}

// ---- push messages, for a platform that has them

void NotificationManager::DoRegister(Text id) { HOOK(this, id); }
void NotificationManager::DoAppendDeviceData(const Data& data) { HOOK(this, data); }

std::string NotificationManager::DoGetRegistrationId() {
    HOOK_RETURN(this);
    return "";
}

void NotificationManager::DevicePushIdReceived(Text id) {
    HOOK(this, id);
    devicePushIdReceivedEvent(id);
}

void NotificationManager::LocalNotificationReceived(Text text) {
    HOOK(this, text);
    localNotificationReceivedEvent(text);
}

void NotificationManager::RemoteNotificationReceived(Text text) {
    HOOK(this, text);
    remoteNotificationReceivedEvent(text);
}
