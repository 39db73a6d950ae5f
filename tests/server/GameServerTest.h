// A game server that the test steps, together with its clients.
#pragma once
#include "engine/base/Log.h"
#include "server/FairLock.h"
#include "server/GameServer.h"
#include "tests/server/TestClient.h"

#include <atomic>
#include <functional>
#include <gtest/gtest.h>
#include <thread>

struct GameServerTest : testing::Test {
    server::GameServer game;
    uint64_t now = 0; // milliseconds
    engine::LogCapture log;

    GameServerTest() { game.world.pastOpening = true; }
    void SetUp() override { ASSERT_EQ(game.Open({.port = 0}), ""); }

    template <class... Clients> void Run(uint32_t milliseconds, Clients&... clients) { // ten milliseconds per step
        for (const uint64_t end = now + milliseconds; now < end; now += 10) {
            (clients.Step(uint32_t(now)), ...);
            game.Step(now);
        }
    }
    // Expects that other threads nearly always find the lock free while one does the work.
    static void ExpectFree(server::FairLock& lock, const std::function<void()>& work) {
        std::atomic<bool> done = false;
        std::jthread worker([&] { work(), done = true; });
        int free = 0, taken = 0;
        for (; !done; std::this_thread::sleep_for(std::chrono::milliseconds(1)))
            if (lock.try_lock())
                lock.unlock(), ++free;
            else
                ++taken;
        EXPECT_GT(free, taken * 4);
    }
};
