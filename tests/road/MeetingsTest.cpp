// Some things appear by themselves while others still wait for an answer. Whichever two meet, players get on by
// pressing what they see: neither hides the other without a way out, nor takes away the only button that leads on.
#include "tests/road/CampaignJourney.h"

#include "engine/object/Time.h"
#include "engine/service/StandIns.h"
#include "game/config/rows/ShopRows.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/net/CSBehaviour.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/platform/channels/SDKManager.h"
#include "server/Goods.h"

using engine::Outcome, engine::ServiceScript;
using Tolvan::W5::Common::Commands, Tolvan::W5::Common::ProtoMsg;

namespace {

constexpr int SmallPack = 52000001;

struct Meetings;
struct Event {
    const char* name;
    void (*come)(Meetings&);
};
void PrintTo(const Event& event, std::ostream* out) { *out << event.name; }

struct Meetings : CampaignJourney {
    void IsDismissed(Commands why) {
        client.server.With([&](server::GameServer& game) { game.Dismiss(game.world.PlayerOf(token), why); });
    }
    void IsSentAway() {
        client.server.With([&](server::GameServer& game) {
            game.Push(game.world.PlayerOf(token), {.ReturnCode = server::ErrorCode::ServerError,
                                                   .Msgs = {engine::New<ProtoMsg>({.Type = ProtoMsg::PlainNotice})}});
        });
    }
    void LosesTheConnection() {
        Connection(Line::Cut);
        Tolvan::W5::Net::ProtocolGame_SendRequest::Ping(*CSBehaviour::Instance()->m_NetworkCenter);
        Wait(60);
    }
    void CannotLogOut() {
        IsDismissed(Commands::CmdReLogin);
        ServiceScript::Inst().logout = Outcome::Failure;
        player.WaitUntil([&] { return player.Tap("TipsTextPanel/btn_ok"); }, 5);
        Wait(1);
        ServiceScript::Inst().logout = Outcome::Success;
    }
    void Buys(Outcome outcome) {
        ServiceScript::Inst().sheets = false;
        ServiceScript::Inst().purchase = outcome;
        SDKManager::Instance()->Charge(std::to_string(SmallPack), Tol::inst().GetExcelData<RechargeData>(SmallPack));
    }

    // Goes to a screen that only opens with the server's answer, and home again.
    bool GetsOn() {
        constexpr const char* buttons[] = {"ServiceSheet/btn_yes", "TipsTextPanel/btn_cancel", "TipsTextPanel/btn_ok",
                                           "btn_touchtostart", "btn_google"};
        for (const double end = engine::Time::RealNow() + 120; engine::Time::RealNow() < end; Wait(0.5f)) {
            if (player.Tap("HomePanel/btn_shop") && player.WaitUntil([] { return IsOpen("ShopNewPanel"); }, 30))
                return player.WaitUntil([&] { return player.Tap("MenuPanel/btn_back"); }, 60) &&
                       player.WaitUntil([&] { return player.Reachable("HomePanel/btn_shop"); });
            if (std::ranges::none_of(buttons, [&](auto& button) { return player.Tap(button); })) player.TapAt({30, 30});
        }
        return false;
    }
};

const Event events[] = {
    {"LostConnection", [](Meetings& it) { it.LosesTheConnection(); }},
    {"ServerStartsAgain", [](Meetings& it) { it.RestartServer(); }},
    {"OtherDevice", [](Meetings& it) { it.IsDismissed(Commands::CmdDupLogin); }},
    {"Maintenance", [](Meetings& it) { it.IsDismissed(Commands::CmdMaintain); }},
    {"SentAway", [](Meetings& it) { it.IsSentAway(); }},
    {"RefusedLogout", [](Meetings& it) { it.CannotLogOut(); }},
    {"LoggedOut", [](Meetings&) { SDKManager::Instance()->LogOut(true); }},
    {"NewPages", [](Meetings&) { Tol::inst().Notify(NotifyConst::TIPS_ASSET_UPDATE); }},
    {"Goods", [](Meetings& it) { it.Buys(Outcome::Success); }},
    {"FailedPurchase", [](Meetings& it) { it.Buys(Outcome::Failure); }},
    {"Escape", [](Meetings& it) { it.Back(); }},
};

struct AnyTwo : Meetings, testing::WithParamInterface<Event> {};

TEST_P(AnyTwo, LeaveAWayOn) {
    ExpectError("OnPurchaseProductFailed");
    AtHome();
    for (const Event& other : events) {
        SCOPED_TRACE(other.name);
        GetParam().come(*this);
        Wait(2);
        other.come(*this);
        Wait(2);
        Connection(Line::Open);
        ASSERT_TRUE(GetsOn()) << Screens() << Message();
        EXPECT_EQ(DataCenter::Instance()->User->Crystals(), server::Owned(OnServer(), Tol::CrystalID));
    }
}

INSTANTIATE_TEST_SUITE_P(Meetings, AnyTwo, testing::ValuesIn(events), testing::PrintToStringParamName());

TEST_F(Meetings, TheSessionsEndIsReadBeforeTheBattleIsOpen) {
    AtHome();
    for (const float seconds : {0.0f, 0.1f, 0.2f, 0.4f, 0.8f}) {
        SCOPED_TRACE(seconds);
        ReadyFor(KettleMission);
        ASSERT_TRUE(player.Tap("btn_startbattle")) << player.Why();
        Wait(seconds);
        IsDismissed(Commands::CmdMaintain);
        ASSERT_TRUE(player.WaitUntil([&] { return player.Tap("TipsTextPanel/btn_ok"); }, 5)) << player.Why();
        ASSERT_TRUE(GetsOn()) << Screens() << Message();
    }
}

TEST_F(Meetings, WhatIsSaidWhileTheGameStartsAnewHasItsWords) {
    AtHome();
    Tol::GameRestart();
    for (; !IsOpen("LoginGatePanel"); Wait(0.5f)) // one that is missing is an error in the log
        Tol::inst().TipsText(words::PurchaseOnItsWay);
}

} // namespace
