// A web call that throws halfway must leave no trace, just like a game operation.
#include "game/net/wire/OperationCode.h"
#include "server/web/WebServer.h"
#include "tests/server/GameServerTest.h"

#include <httplib.h>

namespace server {
struct TestNote {
    int value = 0;
    using Wire = MEMBERS(TestNote, value);
};
WEB_CALL(API_HalfDone) {
    server.world.store.Change<TestNote>().value = 1;
    server.Push(server.world.PlayerOf("anna"), {.Int32_0 = 5});
    throw std::runtime_error("half-way");
}
} // namespace server

TEST_F(GameServerTest, AWebCallThatBreaksOffHasDoneNothing) {
    TestClient anna(game.Port(), "anna");
    Run(50, anna);
    anna.Ask(1, TestClient::OperationCode::Login);
    Run(300, anna);

    server::FairLock lock;
    server::WebServer web(game, lock);
    ASSERT_EQ(web.Open({}), "");
    auto reply = httplib::Client(web.Address()).Post("/api/API_HalfDone", "", "application/x-www-form-urlencoded");
    ASSERT_TRUE(reply);
    EXPECT_EQ(reply->status, 500);
    Run(300, anna);
    EXPECT_FALSE(game.world.store.Look<server::TestNote>());
    EXPECT_EQ(anna.heard.size(), 1u); // the answer to her login
}
