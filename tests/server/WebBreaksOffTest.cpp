// A web call that raises an error half-way must leave no trace, as a game operation does.
#include "server/Server.h"
#include "server/web/WebCall.h"

#include <gtest/gtest.h>
#include <httplib.h>

namespace server {
struct HalfDone {
    int value = 0;
    using Wire = Named<&HalfDone::value>;
};
WEB_CALL(API_HalfDone) {
    server.world.store.Change<HalfDone>().value = 1;
    throw std::runtime_error("half-way");
}
} // namespace server

TEST(WebBreaksOffTest, ACallThatBreaksOffHasDoneNothing) {
    server::Server server;
    ASSERT_EQ(server.Start({.port = 0}), "");
    httplib::Client client(server.WebAddress());
    auto reply = client.Post("/api/API_HalfDone", "", "application/x-www-form-urlencoded");
    ASSERT_TRUE(reply);
    EXPECT_EQ(reply->status, 500);
    server.With([](server::GameServer& game) { EXPECT_FALSE(game.world.store.Look<server::HalfDone>()); });
}
