// Whole battles without a picture: how much faster than real time they run, by their processor time, and whether a long
// evening of them leaves anything behind.
#include "bench/OwnTime.h"
#include "engine/io/Files.h"
#include "engine/object/Game.h"
#include "game/devtools/battles/SampleBattles.h"

#include <benchmark/benchmark.h>
#include <malloc.h>

namespace {

struct Evening {
    Evening() {
        engine::SetLogEnabled(false);
        engine::SetFolders({.builtIn = "content"});
        game.emplace();
        skirmish.emplace([this](float dt) { game->Step(dt); });
    }
    ~Evening() {
        skirmish.reset();
        game.reset();
        engine::SetFolders({});
        engine::SetLogEnabled(true);
    }

    // Plays the next of the first ten missions. Returns how many seconds it would take to watch.
    float PlayNext() {
        auto plan = SampleBattles::Plan(SampleBattles::Missions().at(played % 10), played + 1);
        plan.watched = false;
        ++played;
        return skirmish->Play(plan).seconds;
    }

    std::optional<engine::Game> game;
    std::optional<Skirmish> skirmish;
    size_t played = 0;
};

void BattleSpeed(benchmark::State& state) {
    Evening evening;
    double watched = 0;
    const double start = OwnTime();
    for (auto _ : state) watched += evening.PlayNext();
    constexpr double limit = 500;
    const double times = watched / (OwnTime() - start);
    state.counters["times as fast"] = times;
    state.counters["at least"] = limit;
    if (times < limit) state.SetLabel("MISSED");
}
BENCHMARK(BattleSpeed)->Iterations(20)->Unit(benchmark::kMillisecond);

void HundredBattles(benchmark::State& state) {
    Evening evening;
    auto after = [&](size_t battles) {
        while (evening.played < battles) evening.PlayNext();
        evening.game->Run(5); // releases what nobody uses
        const auto heap = mallinfo2();
        return std::pair(double(heap.uordblks + heap.hblkhd), Skirmish::Leftovers());
    };
    for (auto _ : state) {
        const auto [tenth, leftAtTenth] = after(10);
        const auto [hundredth, leftAtHundredth] = after(100);
        constexpr double limit = 1.1;
        state.counters["ratio"] = hundredth / tenth;
        state.counters["limit"] = limit;
        const bool kept = hundredth <= tenth * limit && leftAtHundredth == leftAtTenth;
        state.SetLabel(kept ? leftAtTenth : "MISSED: " + leftAtTenth + ", then " + leftAtHundredth);
    }
}
BENCHMARK(HundredBattles)->Iterations(1)->Unit(benchmark::kMillisecond);

} // namespace
