// A game server that the test steps, together with its clients.
#pragma once
#include "engine/base/Log.h"
#include "server/GameServer.h"
#include "tests/server/TestClient.h"

#include <gtest/gtest.h>

struct GameServerTest : testing::Test {
    server::GameServer game;
    uint32_t now = 0;
    engine::LogCapture log;

    GameServerTest() { game.world.pastOpening = true; }
    void SetUp() override { ASSERT_EQ(game.Open({.port = 0}), ""); }

    template <class... Clients> void Run(uint32_t milliseconds, Clients&... clients) { // ten milliseconds a step
        for (uint32_t end = now + milliseconds; now < end; now += 10) {
            (clients.Step(now), ...);
            game.Step(now);
        }
    }
};
