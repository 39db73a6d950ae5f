#include "app/CheckedIn.h"

#include "engine/io/Preferences.h"
#include "game/data/DataCenter.h"
#include "game/data/GamePlayerInfomation.h"

static bool countsAsCheckedIn = false;

void CountAsCheckedIn(bool on) { countsAsCheckedIn = on; }

void KeepCheckedIn() {
    if (!countsAsCheckedIn || !DataCenter::hasInstance()) return;
    const std::string key = GamePlayerInfomation::kDAYS_CHECKIN + std::to_string(DataCenter::UserId());
    const std::string today = DataCenter::Instance()->LocalServerTime.Date().Text();
    if (engine::Preferences::GetText(key) != today) engine::Preferences::SetText(key, today);
}
