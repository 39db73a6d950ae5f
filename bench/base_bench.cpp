// Ordered maps against std::unordered_map. `ratio` is ours divided by theirs, from the best rounds of the same run.
#include "engine/base/OrderedMap.h"

#include <benchmark/benchmark.h>
#include <chrono>
#include <random>
#include <unordered_map>

using namespace engine;

namespace {

template <class Ours, class Theirs> void Compare(benchmark::State& state, Ours ours, Theirs theirs) {
    double best[2] = {1e9, 1e9};
    auto measure = [&](double& least, auto& work) {
        auto start = std::chrono::steady_clock::now();
        work();
        least = std::min(least, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    };
    for (auto _ : state) {
        measure(best[0], ours);
        measure(best[1], theirs);
    }
    state.counters["ratio"] = best[0] / best[1];
}

template <class K> std::vector<K> Keys(int64_t count) {
    std::mt19937 random(1);
    OrderedSet<K> keys;
    while (int64_t(keys.size()) < count)
        if constexpr (std::is_same_v<K, int>)
            keys.insert(int(random() % 90000000));
        else
            keys.insert("ui_effect_" + std::to_string(random()));
    return {keys.begin(), keys.end()};
}

template <class K> struct Maps {
    OrderedMap<K, int> ours;
    std::unordered_map<K, int> theirs;
    std::vector<K> keys, asked;

    explicit Maps(int64_t count) : keys(Keys<K>(count)), asked(keys) {
        for (auto& key : keys) ours[key] = theirs[key] = 1;
        std::shuffle(asked.begin(), asked.end(), std::mt19937(2));
    }
};

template <class K> void LookUp(benchmark::State& state) {
    Maps<K> maps(state.range(0));
    auto all = [&](auto& map) {
        return [&] {
            for (int round = 0; round < 200000 / int(maps.asked.size()) + 1; ++round)
                for (auto& key : maps.asked) benchmark::DoNotOptimize(map.find(key)->second);
        };
    };
    Compare(state, all(maps.ours), all(maps.theirs));
}

template <class K> void Walk(benchmark::State& state) {
    Maps<K> maps(state.range(0));
    auto all = [&](auto& map) {
        return [&] {
            for (int round = 0; round < 200000 / int(maps.asked.size()) + 1; ++round) {
                int sum = 0;
                for (auto& [key, value] : map) sum += value;
                benchmark::DoNotOptimize(sum);
            }
        };
    };
    Compare(state, all(maps.ours), all(maps.theirs));
}

template <class K> void Fill(benchmark::State& state) {
    auto keys = Keys<K>(state.range(0));
    auto all = [&](auto make) {
        return [&keys, make] {
            auto map = make();
            for (auto& key : keys) map[key] = 1;
            benchmark::DoNotOptimize(map.size());
        };
    };
    Compare(state, all([] { return OrderedMap<K, int>(); }), all([] { return std::unordered_map<K, int>(); }));
}

BENCHMARK(LookUp<int>)->Arg(10)->Arg(1000)->Arg(50000);
BENCHMARK(LookUp<std::string>)->Arg(10)->Arg(1000)->Arg(50000);
BENCHMARK(Walk<int>)->Arg(10)->Arg(1000)->Arg(50000);
BENCHMARK(Walk<std::string>)->Arg(10)->Arg(1000)->Arg(50000);
BENCHMARK(Fill<int>)->Arg(10)->Arg(1000)->Arg(50000);

} // namespace
