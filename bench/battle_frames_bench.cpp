// The frames of the last boss's fight, drawn and on auto play: after the opening the slowest may cost five times the
// median one, in processor time. The fight is played three times and each frame counts with its least disturbed run. In
// the first one the driver also compiles shaders, and in some others it needs more memory from the system.
#include "app/Client.h"
#include "bench/OwnTime.h"
#include "engine/picture/Display.h"
#include "game/battle/director/BattleManager.h"
#include "game/devtools/battles/Skirmish.h"
#include "game/facade/NotifyConst.h"
#include "game/facade/Tol.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <benchmark/benchmark.h>

namespace {

constexpr int ThirteenOClock = 21000250, Runs = 3;
constexpr double Limit = 5;

// Returns the seconds that each frame took, from the first turn against the boss on; empty without graphics. Each fight
// has a new game, so that it loads what a player's first one loads.
std::vector<double> Frames() {
    Options options;
    Options::Read({}, options);
    options.screen = "battlePanel";
    options.headless = options.offscreen = true;
    Client client(options);
    std::vector<double> frames;
    if (!client.OpenGame().empty()) return frames;

    bool opened = false;
    Skirmish skirmish([&](float dt) {
        const double start = ProcessorTime();
        client.Step(dt);
        glFinish(); // else the driver puts some frames off, and a later one pays for them
        if (opened) frames.push_back(ProcessorTime() - start);
    });
    Tol::inst().AddNotifyListener(NotifyConst::TURN_ROUND, [&](const Value::List&) {
        opened = skirmish.Director().isFinalWave();
        if (opened) engine::Display::SetPause(0); // the waves before it aren't drawn
    });
    skirmish.Begin(
        {.mission = ThirteenOClock, .team = Skirmish::FirstHeroes(20), .frame = 1 / 15.0f, .watched = false});
    skirmish.Until([] { return false; });
    return frames;
}

void SlowestBossFightFrame(benchmark::State& state) {
    engine::SetLogEnabled(false);
    for (auto _ : state) {
        std::vector<double> frames = Frames();
        for (int run = 1; run < Runs; ++run) {
            const auto again = Frames();
            for (size_t i = 0; i < std::min(frames.size(), again.size()); ++i)
                frames[i] = std::min(frames[i], again[i]);
        }
        if (frames.empty()) {
            state.SkipWithError("no graphics");
            break;
        }
        state.counters["at frame"] = double(std::ranges::max_element(frames) - frames.begin());
        std::ranges::sort(frames);
        const double median = frames[frames.size() / 2];
        state.SetIterationTime(frames.back());
        state.counters["median ms"] = median * 1000;
        state.counters["ratio"] = frames.back() / median;
        state.counters["limit"] = Limit;
        if (frames.back() > median * Limit) state.SetLabel("MISSED");
    }
    engine::SetLogEnabled(true);
}
BENCHMARK(SlowestBossFightFrame)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

} // namespace
