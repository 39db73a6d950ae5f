// A journey through the campaign's screens, whose battles the computer plays.
#pragma once
#include "tests/road/BattleJourney.h"

#include "engine/object/Time.h"
#include "game/config/rows/MissionRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/ui/kit/WaitPanelMono.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "server/GameServer.h"
#include "server/Goods.h"

#include <set>

struct CampaignJourney : BattleJourney {
    enum { LampsOut = 20001000, Corridor = 20002000, Belfry = 20003000 };

    static DataCenter& Data() { return *DataCenter::Instance(); }
    static MissionData& Mission(int id) { return *Tol::inst().GetExcelData<MissionData>(id); }
    static void Weaken(int mission) { Mission(mission).monsterAttrPro = "0.2|0.2|1|1|1"; } // until the client restarts
    static std::string Cell(int id, const std::string& below = "") {
        return std::to_string(id) + (below.empty() ? "" : "/" + below);
    }

    void GoBack() { Tap("MenuPanel/btn_back"); }
    void ReadyFor(int mission) {
        BaseMono::OpenReadyPanel(Mission(mission));
        Rest();
        Sees("ReadyPanel");
    }
    // Presses the button, and waits for the battle that it begins.
    void SetOut(const Widget& button) {
        const Ref<BattleManager> before = Tol::inst().battleManager;
        Tap(button);
        Until([&] { return !before && Tol::inst().battleManager && IsOpen("battlePanel"); });
    }
    void GiveUp() {
        UntilTurn();
        Director().GiveUp();
        Until([this] { return IsOpen("BattleEndFailPanel") && player.Visible("btn_backHome"); });
    }
    // Taps whatever a victory asks to be tapped, up to its buttons. Returns the popups and pages that came.
    std::vector<std::string> Celebrate() {
        std::vector<std::string> seen;
        Until([] { return IsOpen("BattleEndWinPanel"); }, 600);
        for (int second = 0; second < 90 && !player.Reachable("btn_backHome"); ++second) {
            Wait(1);
            const std::string top = GUIScreenManager::CurrentScreen()->Name();
            const bool page = top == "BattleEndWinPanel";
            if (page && !player.Visible("BattleEndWinPanel/stl_str_80968043")) continue;
            seen.push_back(!page ? top : player.Visible("challengeShow") ? "stars" : "bars");
            Wait(1);
            if (shown_.insert(seen.back()).second) Shot(seen.back());
            player.TapAt({40, 300});
        }
        Wait(1);
        return seen;
    }
    void IsFreeOn(const std::string& screen) {
        Sees(screen);
        Rest();
        EXPECT_FALSE(Tol::inst().isInBattle());
        EXPECT_FALSE(dynamic_cast<WaitPanelMono&>(*GUIScreenManager::GetScreenFromName("waitPanel")).IsWaitActive());
        EXPECT_EQ(engine::Time::Scale(), 1);
        EXPECT_TRUE(player.Reachable("MenuPanel/btn_setting")) << player.Why();
    }

private:
    std::set<std::string> shown_;
};
