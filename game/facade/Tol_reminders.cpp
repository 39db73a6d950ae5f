// Which reminders the device shows while the game is closed. They are planned anew each time the player leaves.
#include "engine/base/Strings.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/TextRows.h"
#include "game/data/DataCenter.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/data/UserInfo.h"
#include "game/facade/Tol.h"
#include "game/framework/utils/Utils.h"
#include "game/platform/notifications/NotificationManager.h"

using engine::DateTime;
using engine::LogInfo;

namespace {

enum Kind { OneDate, Daily, EnergyFull, Weekly };
constexpr int DaysAWeek = 7, SecondsADay = 86400;

int WeeklyId(const NotificationData& row, int day) { return row.id * 10 + day; }

void Plan(const NotificationData& row, int id, DateTime time) {
    Tol::LocalNotification(std::to_string(id), time, row.NameByWord(), row.DescribeByWord(), 0, "app_icon");
}

void Cancel(const NotificationData& row) {
    NotificationManager::ClearLocalNotification(std::to_string(row.id));
    if (row.type != Weekly) return;
    for (int day = 0; day < DaysAWeek; ++day)
        NotificationManager::ClearLocalNotification(std::to_string(WeeklyId(row, day)));
}

void PlanWeekdays(const NotificationData& row, DateTime today, DateTime now) {
    using TolvanEngine::Utils::DateTimeUtils;
    for (int number : BaseData::SplitToInt32HashSet(row.week, '|')) {
        const int day = (number % DaysAWeek + DaysAWeek) % DaysAWeek;
        DateTime next = DateTimeUtils::GetNextWeekday(today, day);
        if (next <= now) next = DateTimeUtils::GetNextWeekday(today.AddSeconds(SecondsADay), day);
        LogInfo("每周定时 : {0} ,week : {1} ,Time: {2} ,总秒数: {3}", row.NameByWord(), day, next.Text(),
                DaysAWeek * SecondsADay);
        Plan(row, WeeklyId(row, day), next);
    }
}

// Seconds until the player's energy is full; 0 or less when it is.
int SecondsUntilFull(const UserInfo& user) {
    std::string secondsAPoint;
    auto levels = Tol::inst().GetExcelDic<LeveleffectData>();
    if (!Tol::inst().GetSysconfValue("EnergyRecoverSeconds", secondsAPoint) || !levels) return 0;
    int level = 0;
    for (auto& [id, row] : *levels)
        if (++level == user.Level) return engine::ToInt(secondsAPoint) * (row->maxSpirit - user.Energy());
    return 0;
}

} // namespace

void Tol::CheckAllLocalNotification() {
    HOOK();
    if (!inst().dataManager.IsLoaded) return;
    NotificationManager::ClearAllLocalNotifications();
    CheckPauseLocalNotification();
    CheckOnceLocalNotification();
}

void Tol::CheckPauseLocalNotification() {
    HOOK();
    auto rows = inst().dataManager.TryGetAll<NotificationData>();
    const Ptr<UserInfo> user = DataCenter::hasInstance() ? DataCenter::Instance()->User : nullptr;
    if (!rows || !user) return;
    const DateTime now = DateTime::Now();
    for (auto& [id, row] : *rows) {
        if (row->type != EnergyFull || !VersionOpen(row->versionOpen)) continue;
        const int seconds = GamePlayerInfomation::Notification_Energy_Enable() ? SecondsUntilFull(*user) : 0;
        if (seconds <= 0) {
            Cancel(*row);
            continue;
        }
        const DateTime full = now.AddSeconds(seconds);
        LogInfo("恢复能量：time :,{0}  || Time : {1} ,  || 总秒数: (2)", now.Text(), full.Text(), seconds);
        Plan(*row, id, full);
    }
}

void Tol::CheckOnceLocalNotification() {
    HOOK();
    auto& tables = inst().dataManager;
    auto rows = tables.TryGetAll<NotificationData>();
    if (!rows) return;
    const DateTime now = DateTime::Now();
    for (auto& [id, row] : *rows) {
        if (!VersionOpen(row->versionOpen)) continue;
        if (!tables.TryGetBaseData(row->nameId) || !tables.TryGetBaseData(row->describeId)) continue;
        DateTime time = now;
        if (!row->time.empty() && !DateTime::Parse(row->time, time)) {
            engine::LogError("{0}time is error Format !{1}", id, row->time);
            continue;
        }
        LogInfo("Parse Time: {0}", time.Text());

        // The reminder of full energy has a switch of its own.
        const bool switchedOff = row->type != EnergyFull && !GamePlayerInfomation::Notification_Activity_Enable();
        const DateTime today = now.Date().AddSeconds(time.Hour() * 3600 + time.Minute() * 60 + time.Second());
        if (row->state == 0 || switchedOff) {
            Cancel(*row);
        } else if (row->time.empty()) {
            continue;
        } else if (row->type == OneDate) {
            if (time > now)
                Plan(*row, id, time);
            else
                Cancel(*row);
        } else if (row->type == Daily) {
            LogInfo("每日定时 : {0}", today.Text());
            Plan(*row, id, today);
        } else if (row->type == Weekly) {
            PlanWeekdays(*row, today, now);
        }
    }
}

void Tol::LocalNotification(const std::string& id, DateTime time, const std::string& title, const std::string& body,
                            double repeat, const std::string& icon) {
    HOOK(id, time, title, body, repeat, icon);
    LogInfo("LocalNotification id : {0}", id);
    NotificationManager::ScheduleLocalNotification(id, time, title, body, icon, repeat);
}
