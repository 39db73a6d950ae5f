// Measures how many times as long one piece of work takes as another. Both take turns in one program, so the ratio
// holds on any machine. The output shows it beside the limit that we keep.
#pragma once
#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>

inline void Nothing() {}

// `after` cleans up after each run and isn't measured.
template <class A, class B, class C = void (*)()>
void Compare(benchmark::State& state, double limit, A yardstick, B ours, C after = Nothing) {
    using Clock = std::chrono::steady_clock;
    auto time = [&after](auto& work) {
        const auto start = Clock::now();
        work();
        const double seconds = std::chrono::duration<double>(Clock::now() - start).count();
        after();
        return seconds;
    };
    double shortest = 1e9, oursShortest = 1e9; // the least disturbed runs
    for (auto _ : state) {
        shortest = std::min(shortest, time(yardstick));
        const double seconds = time(ours);
        oursShortest = std::min(oursShortest, seconds);
        state.SetIterationTime(seconds);
    }
    state.counters["ratio"] = oursShortest / shortest;
    state.counters["limit"] = limit;
    if (oursShortest > shortest * limit) state.SetLabel("MISSED");
}
