// What a player has when the clock was put back: at the end of summer time, on a journey, after a wrong setting.
#include "game/config/rows/ShopRows.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/Doings.h"
#include "server/GameServer.h"
#include "server/Goods.h"
#include "server/Mail.h"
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

TEST_F(ClockBackTest, AMonthCardPaysThirtyDaysWhateverTheClockSays) {
    Table("Recharge", R"([{"id": 53, "type": 3, "frequency": 9, "item": "43000001*5"}])");
    Table("Item", R"([{"id": 43000001}])");
    const RechargeData& card = *server.world.tables.TryGet<RechargeData>(53);
    const struct {
        const char* clock;
        double (*error)(int visit); // in days
    } cases[] = {
        {"right", [](int) { return 0.0; }},
        {"once behind", [](int visit) { return visit == 5 ? -365.0 : 0; }},
        {"once ahead", [](int visit) { return visit == 5 ? 365.0 : 0; }},
        {"a little ahead", [](int visit) { return visit == 5 ? 20.0 : 0; }},
        {"behind at the purchase", [](int visit) { return visit == 0 ? -365.0 : 0; }},
        {"ahead at the purchase", [](int visit) { return visit == 0 ? 365.0 : 0; }},
        {"back and forth", [](int visit) { return visit % 2 ? 365.0 : -365.0; }},
        {"summer time", [](int visit) { return visit < 9 ? 13 / 24.0 : 12 / 24.0; }},
        {"around the world", [](int visit) { return visit % 2 ? 13 / 24.0 : -12 / 24.0; }},
    };
    for (auto& [clock, error] : cases) {
        server::Player& player = server.world.PlayerOf(clock);
        const auto days = [&, before = server::Owned(player, server::GoldId)] {
            return int(server::Owned(player, server::GoldId) - before) / 5;
        };
        const auto visit = [&](int number) {
            server.world.clock.Set(engine::DateTime::Of(2026, 10, 20, 11).AddSeconds((number + error(number)) * 86400));
            for (int ping = 0; ping < 2; ++ping) {
                OpInfo answer;
                server::PayMonthCards(server, player, answer);
            }
        };
        visit(0);
        EXPECT_EQ(server::Credit(server, player, card, clock), ErrorCode::OK);
        for (int number = 0; number < 100; ++number) {
            visit(number);
            const double left = player.state.Charges[53]->Timeout.SecondsSince(server.world.clock.Now()) / 86400;
            EXPECT_NEAR(std::max(0.0, left), 30 - days(), 1.5) << clock << " at visit " << number;
        }
        EXPECT_EQ(days(), 30) << clock;
    }
}

TEST_F(ClockBackTest, AMonthCardOfAnOlderFileGoesOn) {
    Table("Recharge", R"([{"id": 53, "type": 3, "frequency": 9, "item": "43000003*5"}])");
    const auto bought = engine::DateTime::Of(2026, 12, 1, 20);
    server::Player& player = server.world.PlayerOf("anna");
    const int lastPaid = int(bought.ticks / engine::DateTime::TicksPerDay) + 9;
    engine::ParseJson(R"({"CardDays": {"paidOn": {"53": )" + std::to_string(lastPaid) + "}}}",
                      [&](auto& kept) { ReadJson(kept, player.parts); });
    player.state.Charges[53] =
        engine::New<ProtoCharge>({.Id = 53, .Times = 1, .Timeout = bought.AddSeconds(30 * 86400.0)});
    int days = 10;
    for (int day = 9; day < 60; ++day) {
        server.world.clock.Set(bought.AddSeconds(day * 86400.0));
        OpInfo answer;
        server::PayMonthCards(server, player, answer);
        days += !answer.Items.empty();
    }
    EXPECT_EQ(days, 30);
}

TEST_F(ClockBackTest, AWrongClockCostsNeitherAnOfferNorALetter) {
    constexpr int sale = 59, days = 14;
    Table("Recharge", R"([{"id": 59, "type": 1, "frequency": 2, "time": "14"}])");
    Table("Giftcode", R"([{"id": 71, "distinguish": "LAMP", "channel": "7", "itemId": "43000003*5"}])");
    const struct {
        const char* clock;
        std::vector<int> error; // in days, visit for visit
    } cases[] = {
        {"right", {0}},
        {"a little behind at first", {-13, 0}},
        {"behind at first", {-15, 0}},
        {"behind for some days", {-365, -364, -363, 0}},
        {"ahead at first", {365, 0}},
        {"back and forth", {0, 365, 0, -365, 365, 0}},
        {"wrong in two ways", {0, -365, -30, 0}},
    };
    for (auto& [clock, error] : cases) {
        server::Player& player = server.world.PlayerOf(clock);
        OpInfo answer;
        const auto isOnSale = [&](int day) {
            server.world.clock.Set(engine::DateTime::Of(2026, 12, 28, 12).AddSeconds(day * 86400.0));
            for (int request = 0; request < 2; ++request) server::Doings(server, player, {});
            server::TellCharges(server, player, answer);
            return answer.Charges[sale]->Status == ObjectStatus::Default;
        };
        isOnSale(error[0]);
        EXPECT_EQ(server::Redeem(server.world, player, "LAMP", answer), ErrorCode::OK);
        for (int day : error) EXPECT_TRUE(isOnSale(day)) << clock << " by " << day;
        EXPECT_EQ(player.state.Mails.size(), 1u) << clock;
        int more = 0;
        while (more < 2 * days && isOnSale(more + 1)) ++more;
        EXPECT_NEAR(more, days, double(error.size())) << clock;
    }
}
