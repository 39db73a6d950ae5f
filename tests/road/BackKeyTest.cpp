// The back key must not take away the only way on.
#include "app/Play.h"
#include "tests/road/Journey.h"

#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/net/CSBehaviour.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/wire/ErrorCode.h"
#include "game/platform/channels/GamePotSDK.h"

using Tolvan::W5::Common::ErrorCode;

struct BackKeyRoad : Journey {};

TEST_F(BackKeyRoad, LeavesTheMovieForTheGate) {
    client.pastOpening = false;
    Start();
    for (bool again : {false, true}) {
        SCOPED_TRACE(again);
        if (again) Tap("btn_openningVideo");
        Sees("VideoPlayerPanel");
        EXPECT_FALSE(OnlyWaits()); // although the loading picture is still behind the film at the first start
        Back();
        Sees("LoginGatePanel");
        EXPECT_FALSE(IsOpen("VideoPlayerPanel"));
    }
}

TEST_F(BackKeyRoad, KeepsTheMessageThatReconnects) {
    AtHome();
    Connection(Line::Cut);
    Tolvan::W5::Net::ProtocolGame_SendRequest::Ping(*CSBehaviour::Instance()->m_NetworkCenter);
    Until([&] { return Message() == Word(ErrorCode::NetworkTimeout); }, 60);
    Tol::inst().TipsText(words::PurchaseOnItsWay); // comes next
    Connection(Line::Open);
    Back();
    Tap("TipsTextPanel/btn_ok");
    Until([] { return !CSBehaviour::Instance()->isRequesting(); });
    EXPECT_EQ(Message(), Word(words::PurchaseOnItsWay));
}

TEST_F(BackKeyRoad, KeepsTheMessageThatTheAccountIsOpenElsewhere) {
    AtHome();
    Tol::inst().TipsCommandsError(int(server::Commands::CmdDupLogin));
    Back();
    EXPECT_EQ(Message(), Word(ErrorCode::DupLogin));
}

struct BackKeyAtTheEndRoad : Journey {
    void OnlyOkLeadsOn() {
        Until([&] { return !Message().empty(); });
        Connection(Line::Cut); // an endless wait must not cover the message
        Until([&] { return player.Visible("waitPanel/net_loading"); }, 90);
        Back();
        Tap("TipsTextPanel/btn_ok");
        Sees("LoginGatePanel");
    }
};

TEST_F(BackKeyAtTheEndRoad, NobodyPlaysOnWithADeletedAccount) {
    AtHome();
    GamePotSDK::Instance()->DeleteMember();
    OnlyOkLeadsOn();
}

TEST_F(BackKeyAtTheEndRoad, NobodyPlaysOnWhoWasSentAway) {
    AtHome();
    Tol::inst().Notify(NotifyConst::KickPush, {int(ErrorCode::ServerError)});
    OnlyOkLeadsOn();
}
