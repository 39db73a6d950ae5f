// What a player has when the clock was put back: at the end of summer time, on a journey, after a wrong setting.
#include "game/config/rows/ShopRows.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/GameServer.h"
#include "server/Goods.h"
#include "server/Purchases.h"

#include <gtest/gtest.h>

using namespace Tolvan::W5::Common;
using server::EnergyId;

struct ClockBackTest : testing::Test {
    server::GameServer server;

    ClockBackTest() {
        Table("Sysconf", R"([{"id": 1, "key": "EnergyRecoverSeconds", "value": "300"}])");
        Table("Item", R"([{"id": 43000003}])");
        Table("Leveleffect", R"([{"id": 481, "level": 1, "maxSpirit": 40}])");
    }
    void Table(const std::string& name, const char* rows) {
        FileDataManager::InitDataManager(name + "Record", rows, server.world.tables);
    }
    int Ask(server::Player& player, OperationCode code, int told) {
        OpInfo answer;
        server::FindOperation(code)(server, player, {}, answer);
        return answer.DictI32[told];
    }
};

TEST_F(ClockBackTest, EnergyStillComes) {
    server.world.clock.Set(engine::DateTime::Of(2026, 10, 25, 2, 59));
    server::Player& player = server.world.PlayerOf("anna");
    server::Change(player, EnergyId, 10 - server::Owned(player, EnergyId));
    auto ping = [&](auto& player) { return Ask(player, OperationCode::Ping, VaryType::ReconverEnergy); };
    ping(player);
    server.world.clock.Set(engine::DateTime::Of(2026, 10, 25, 2, 0)); // a minute later it is two o'clock once more
    EXPECT_LE(ping(player), 300) << "seconds to the next point";
    for (int minute = 0; minute < 30; ++minute) server.world.clock.Advance(60), ping(player);
    EXPECT_EQ(server::Owned(player, EnergyId), 16); // one each five minutes
}

TEST_F(ClockBackTest, TheNextDayCanBeSignedInFor) {
    Table("Checkin", R"([{"id": 181, "days": 1}, {"id": 182, "days": 2}])");
    const auto today = engine::DateTime::Of(2026, 10, 25, 12);
    server.world.clock.Set(today.AddSeconds(365 * 86400.0));
    server::Player& player = server.world.PlayerOf("anna");
    auto signIn = [&] { return Ask(player, OperationCode::SignIn, VaryType::SignInDays); };
    EXPECT_EQ(signIn(), 1);

    server.world.clock.Set(today);
    Ask(player, OperationCode::Login, 0);
    EXPECT_EQ(signIn(), 1); // today's is done
    server.world.clock.Advance(86400);
    EXPECT_EQ(signIn(), 2);
}

TEST_F(ClockBackTest, AMonthCardPaysItsDaysAndNoMore) {
    Table("Recharge", R"([{"id": 53, "type": 3, "frequency": 9, "item": "43000003*5"}])");
    const auto today = engine::DateTime::Of(2026, 10, 25, 12);
    server.world.clock.Set(today.AddSeconds(365 * 86400.0));
    server::Player& player = server.world.PlayerOf("anna");
    EXPECT_EQ(server::Credit(server, player, *server.world.tables.TryGet<RechargeData>(53), "order"), ErrorCode::OK);

    server.world.clock.Set(today);
    int days = 1;
    for (int day = 0; day < 60; ++day, server.world.clock.Advance(86400)) {
        OpInfo answer;
        server::PayMonthCards(server, player, answer);
        days += !answer.Items.empty();
        EXPECT_TRUE(day > 0 || answer.Items.empty()); // today's is paid
    }
    EXPECT_EQ(days, 30);
}

TEST_F(ClockBackTest, AVisitOnAWrongDateCostsNeitherACardNorAnOffer) {
    Table("Recharge", R"([{"id": 53, "type": 3, "frequency": 9, "item": "43000003*5"},
                          {"id": 59, "type": 1, "frequency": 2, "time": "14"}])");
    const auto today = engine::DateTime::Of(2026, 12, 28, 12);
    server.world.clock.Set(today);
    server::Player& player = server.world.PlayerOf("anna");
    EXPECT_EQ(server::Credit(server, player, *server.world.tables.TryGet<RechargeData>(53), "order"), ErrorCode::OK);
    OpInfo answer;
    int days = 1;
    auto visit = [&](int day) {
        server.world.clock.Set(today.AddSeconds(day * 86400.0));
        answer = {};
        server::PayMonthCards(server, player, answer);
        server::TellCharges(server, player, answer);
        days += !answer.Items.empty();
    };
    for (int day : {0, -365, 365, 0}) visit(day);
    EXPECT_EQ(answer.Charges[59]->Status, ObjectStatus::Default);
    for (int day = 1; day < 60; ++day) visit(day);
    EXPECT_EQ(days, 30);
}
