// What a phone is told to remind the player of.
#include "engine/io/Device.h"
#include "engine/service/StandIns.h"
#include "game/config/rows/ActorRows.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/platform/notifications/NotificationManager.h"
#include "tests/game/ui/GameScreens.h"

using engine::DateTime;

namespace {

struct OnAPhone {
    OnAPhone() { engine::ThisDevice().platform = engine::Platform::Android; }
    ~OnAPhone() {
        engine::ThisDevice().platform = engine::Platform::Linux;
        Switches(true, true);
    }
    static void Switches(bool energy, bool activity) {
        GamePlayerInfomation::SetNotification_Energy_Enable(energy);
        GamePlayerInfomation::SetNotification_Activity_Enable(activity);
    }
};

struct Reminders : OnAPhone, GameScreens {
    std::map<int, engine::LocalNotification>& pending = engine::StandInNotifications::Inst().pending;

    std::vector<int> Planned(bool energy, bool activity) {
        Switches(energy, activity);
        Tol::CheckAllLocalNotification();
        std::vector<int> ids;
        for (auto& [id, reminder] : pending) ids.push_back(id);
        return ids;
    }
};

TEST_F(Reminders, EachKindIsPlannedAndFollowsItsOwnSwitch) {
    const int today = DateTime::Now().DayOfWeek();
    std::string rows;
    int id = 0;
    for (const std::string& columns : std::vector<std::string>{
             R"("type": 2)", R"("time": "2999-01-01 10:00")", R"("time": "2001-01-01 10:00")", R"("time": "soon")",
             R"("type": 1, "time": "00:00:00")", // its time has passed
             Format(R"("type": 3, "time": "00:00:00", "week": "{0}|x|{0}")", today)})
        rows += (id ? ",{" : "[{") + columns +
                R"(, "state": 1, "nameId": 81930001, "describeId": 81940001, "versionOpen": "2002", "id": )" +
                std::to_string(id + 1) + "}",
            ++id;
    Rows<NotificationData>(rows + "]");
    Rows<LeveleffectData>(R"([{"id": 48000001, "maxSpirit": 3}])");
    Rows<SysconfData>(R"([{"id": 94000001, "key": "EnergyRecoverSeconds", "value": "360", "versionOpen": "2002"}])");
    DataCenter::Instance()->User->Level = 1;

    EXPECT_EQ(Planned(true, true), (std::vector{1, 2, 60 + today}));
    EXPECT_NEAR(double(pending[1].delay), 1080'000, 20'000);
    EXPECT_EQ(pending[1].title, tol.Word(81930001));
    EXPECT_GT(pending[60 + today].delay, 5 * 86400'000);
    EXPECT_EQ(Planned(true, false), std::vector{1});
    EXPECT_EQ(Planned(false, true), (std::vector{2, 60 + today}));
}

TEST_F(Reminders, OneThatRepeatsDropsItsFractions) {
    NotificationManager::ScheduleLocalNotification("305", DateTime::Now().AddSeconds(-30.1), "", "", "", 2.5);
    EXPECT_EQ(pending[305].delay % 1000, 0);
    EXPECT_EQ(pending[305].interval, 2);
    NotificationManager::ClearAllLocalNotifications();
    EXPECT_EQ(pending.size(), 1u);
    EXPECT_THROW(NotificationManager::ClearLocalNotification("x"), std::invalid_argument);
}

} // namespace
