// What a player has when the clock was put back: at the end of summer time, on a journey, after a wrong setting.
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/GameServer.h"
#include "server/Goods.h"

#include <gtest/gtest.h>

using namespace Tolvan::W5::Common;
using server::EnergyId;

TEST(ClockBackTest, EnergyStillComes) {
    server::GameServer server;
    auto table = [&](const char* name, const char* rows) {
        FileDataManager::InitDataManager(std::string(name) + "Record", rows, server.world.tables);
    };
    table("Sysconf", R"([{"id": 1, "key": "EnergyRecoverSeconds", "value": "300"}])");
    table("Item", R"([{"id": 43000003}])");
    table("Leveleffect", R"([{"id": 481, "level": 1, "maxSpirit": 40}])");
    auto ping = [&](server::Player& player) {
        OpInfo answer;
        server::FindOperation(OperationCode::Ping)(server, player, {}, answer);
        return answer.DictI32[VaryType::ReconverEnergy];
    };

    server.world.clock.Set(engine::DateTime::Of(2026, 10, 25, 2, 59));
    server::Player& player = server.world.PlayerOf("anna");
    server::Change(player, EnergyId, 10 - server::Owned(player, EnergyId));
    ping(player);
    server.world.clock.Set(engine::DateTime::Of(2026, 10, 25, 2, 0)); // a minute later it is two o'clock once more
    EXPECT_LE(ping(player), 300) << "seconds to the next point";
    for (int minute = 0; minute < 30; ++minute) server.world.clock.Advance(60), ping(player);
    EXPECT_EQ(server::Owned(player, EnergyId), 16); // one each five minutes
}
