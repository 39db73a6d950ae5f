#include "app/CheckedIn.h"

#include "engine/io/Preferences.h"
#include "game/data/DataCenter.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/facade/NotifyConst.h"
#include "game/facade/Tol.h"

static bool countsAsCheckedIn = false;

void CountAsCheckedIn(bool on) { countsAsCheckedIn = on; }

void WatchTheLobby() {
    Tol::inst().AddNotifyListener(NotifyConst::HOMEPANELSTATE, [](const Value::List& opens) {
        if (!countsAsCheckedIn || !opens.at(0).To<bool>()) return;
        engine::Preferences::SetText(GamePlayerInfomation::kDAYS_CHECKIN + std::to_string(DataCenter::UserId()),
                                     DataCenter::Instance()->LocalServerTime.Text());
    });
}
