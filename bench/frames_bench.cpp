// What a frame of the real client costs at home, on the hero screen and in a boss fight: its draw calls, and its own
// time as a share of a sixtieth of a second. See docs/testing.md.
#include "bench/TimedGame.h"
#include "game/battle/director/BattleManager.h"
#include "game/config/rows/MissionRows.h"
#include "game/facade/Tol.h"

#include <benchmark/benchmark.h>

namespace {

constexpr double AimedShare = 0.1;

void Home(TimedGame& game) {
    game.Watch();
    game.hand.Wait(10);
}

void HeroScreen(TimedGame& game) {
    game.Tap("HomePanel/btn_hero");
    game.Rest();
    Home(game);
}

// The computer plays. This measures from the boss's wave to the end, for a minute at most.
void BossFight(TimedGame& game) {
    Tol& tol = Tol::inst();
    BaseMono::OpenReadyPanel(*tol.GetExcelData<MissionData>(TimedGame::LastBoss));
    game.Rest();
    game.Tap("btn_startbattle");
    game.Reach("btn_action");
    game.Tap("btn_auto");
    game.Until([&] { return tol.battleManager->isFinalWave(); }, "the boss", 600);
    game.Watch();
    game.hand.WaitUntil([] { return Client::IsOpen("BattleEndWinPanel") || Client::IsOpen("BattleEndFailPanel"); }, 60);
}

void FramesOf(benchmark::State& state, void (*play)(TimedGame&), int mostCalls) try {
    const auto pictures = TimedGame::DrawAhead();
    for (auto _ : state) {
        TimedGame game;
        game.ComeHome();
        play(game);

        auto& frames = game.frames;
        double sum = 0;
        for (auto& frame : frames) sum += frame.seconds;
        const double mean = sum / double(frames.size());
        state.SetIterationTime(mean);
        state.counters["frames"] = double(frames.size());
        std::ranges::sort(frames, {}, &TimedGame::Frame::seconds);
        state.counters["share mean"] = mean / TimedGame::FrameTime;
        state.counters["share median"] = frames[frames.size() / 2].seconds / TimedGame::FrameTime;
        state.counters["share 99%"] = frames[frames.size() * 99 / 100].seconds / TimedGame::FrameTime;
        state.counters["share most"] = frames.back().seconds / TimedGame::FrameTime;
        std::ranges::sort(frames, {}, &TimedGame::Frame::drawCalls);
        state.counters["calls median"] = frames[frames.size() / 2].drawCalls;
        state.counters["calls most"] = frames.back().drawCalls;
        if (frames.back().drawCalls > mostCalls || mean > AimedShare * TimedGame::FrameTime) state.SetLabel("MISSED");
    }
} catch (const std::runtime_error& fault) { state.SkipWithError(fault.what()); }

BENCHMARK_CAPTURE(FramesOf, Home, Home, 60)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(FramesOf, HeroScreen, HeroScreen, 60)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(FramesOf, BossFight, BossFight, 100)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

} // namespace
