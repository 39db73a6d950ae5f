#include "app/Battles.h"

#include "app/Client.h"
#include "app/CommandLine.h"
#include "app/Workers.h"
#include "engine/base/Strings.h"
#include "engine/io/Files.h"
#include "game/config/DataManager.h"
#include "game/config/rows/MissionRows.h"
#include "game/devtools/battles/Happenings.h"
#include "game/devtools/battles/SampleBattles.h"

#include <cstdio>
#include <map>

namespace {

constexpr const char* Usage = R"(Usage: tolvan battles [--seeds N] [--jobs N] [--content DIR] [MISSION [SEED]]
Plays every mission, or the one named, with N seeds (150) in N processes (one per core).
With a mission and a seed it plays that battle and prints its log.)";

struct Wishes {
    int mission = 0, seed = 0, seeds = 150;
    int jobs = Workers::Cores();
    Options client;

    std::string Read(const std::vector<std::string>& arguments) {
        std::vector<std::string> others{"--headless"};
        CommandLine line(Usage);
        line.Number("--seeds", seeds);
        line.Number("--jobs", jobs);
        line.PassOn("--content", others);
        line.Numbers({&mission, &seed});
        if (std::string fault = line.Read(arguments); !fault.empty()) return fault;
        client.screen = "battlePanel"; // as for any single screen, nothing is kept on the device
        return Options::Read(others, client);
    }
    bool HasMission() const {
        std::string json;
        DataManager tables;
        engine::ReadFile(client.content + "/tables/MissionRecord.json", json);
        FileDataManager::InitDataManager("MissionRecord", json, tables);
        return bool(tables.TryGet<MissionData>(mission));
    }
};

// Ways to repeat a battle that must not change how it goes. Each runs in a new process, where the battles come in
// another order than the first time.
struct Variant {
    const char* name;
    void (*change)(Skirmish::Plan&);
};
constexpr Variant Variants[] = {
    {"in another process", [](Skirmish::Plan&) {}},
    {"with other dice for what is only seen", [](Skirmish::Plan& plan) { plan.effectSeed = 99; }},
    {"at 30 frames a second", [](Skirmish::Plan& plan) { plan.frame = 1 / 30.0f; }},
    {"at the second speed", [](Skirmish::Plan& plan) { plan.speedIndex = 1; }},
    {"at the third speed", [](Skirmish::Plan& plan) { plan.speedIndex = 2; }},
};
constexpr int RepeatEvery = 17; // each variant repeats one battle in this many

using Key = std::pair<int, int>; // mission and seed

// ---- a worker

void WithSkirmish(const Wishes& wishes, const std::function<void(Skirmish&)>& work) {
    engine::SetLogFilter(engine::LogLevel::Error);
    Client client(wishes.client);
    if (std::string fault = client.OpenGame(); !fault.empty()) throw std::runtime_error(fault);
    Skirmish skirmish([&](float dt) { client.Step(dt); });
    work(skirmish);
}

// The battles of a worker: every `stride`th from `first` on.
struct Lot {
    int first, stride;
    const Variant* variant;
};

void Work(const Wishes& wishes, Skirmish& skirmish, const Lot& lot, const Workers::Tell& tell) {
    const auto missions = wishes.mission ? std::vector{wishes.mission} : SampleBattles::Missions();
    std::vector<Key> battles;
    for (size_t i = size_t(lot.first); i < missions.size() * size_t(wishes.seeds); i += size_t(lot.stride))
        battles.emplace_back(missions[i % missions.size()], int(i / missions.size()) + 1);
    if (lot.variant) std::ranges::reverse(battles);

    std::set<std::string> happened;
    for (auto [mission, seed] : battles) {
        tell("begins", Format("{0} {1}", mission, seed));
        auto plan = SampleBattles::Plan(mission, uint64_t(seed));
        if (lot.variant) lot.variant->change(plan);
        const auto outcome = skirmish.Play(plan);
        for (auto& fault : outcome.faults) tell("fault", fault);
        for (auto& what : outcome.happened)
            if (happened.insert(what).second) tell("happened", what);
        tell("log", std::to_string(std::hash<std::string>()(engine::Join(outcome.log, "\n"))));
        tell("ends", outcome.gaveUp ? "given up" : outcome.won ? "won" : outcome.byRoundLimit ? "late" : "lost");
    }
    for (auto& what : happening::All()) tell("wanted", what);
}

// ---- the survey

struct Share {
    int part = 0, whole = 0;
    void Count(bool counts) {
        part += counts;
        ++whole;
    }
    std::string Text() const { return whole ? Format("{0}%", part * 100 / whole) : "-"; }
};

struct Survey {
    std::map<Key, std::string> logs;
    std::map<std::string, std::vector<Key>> faults;
    std::set<std::string> wanted, happened;
    struct Wins {
        Share atLevel, late, veterans, random;
    };
    std::map<int, Wins> wins;
    int played = 0;

    void Read(const std::vector<Workers::Line>& report, const Variant* variant, bool finished) {
        Key battle;
        for (auto& [word, rest] : report) {
            if (word == "begins") std::sscanf(rest.c_str(), "%d %d", &battle.first, &battle.second);
            if (word == "fault") faults[variant ? rest + " (" + variant->name + ")" : rest].push_back(battle);
            if (word == "happened") happened.insert(rest);
            if (word == "wanted") wanted.insert(rest);
            if (word == "log" && logs.emplace(battle, rest).first->second != rest)
                faults[std::string("it goes differently ") + variant->name].push_back(battle);
            if (word == "ends") ++played;
            if (word == "ends" && !variant && rest != "given up") Count(battle, rest);
        }
        if (!finished) faults["its process has died"].push_back(battle);
    }

    void Count(Key battle, const std::string& end) {
        Wins& shares = wins[battle.first];
        const auto kind = SampleBattles::KindOf(uint64_t(battle.second));
        if (kind <= SampleBattles::AlsoAtLevel) {
            shares.atLevel.Count(end == "won");
            shares.late.Count(end == "late");
        }
        if (kind == SampleBattles::Veterans) shares.veterans.Count(end == "won");
        if (kind == SampleBattles::RandomAgainstComputer) shares.random.Count(end == "won");
    }

    // Whether all is well. What never happened counts only when all missions were played often enough.
    bool Print(bool complete) const {
        std::puts("mission    won at its level  out of rounds  won by veterans  won at random");
        for (auto& [mission, shares] : wins)
            std::printf("%-9d %17s %14s %16s %14s\n", mission, shares.atLevel.Text().c_str(),
                        shares.late.Text().c_str(), shares.veterans.Text().c_str(), shares.random.Text().c_str());
        int missing = 0;
        for (auto& what : wanted)
            if (!happened.contains(what)) {
                ++missing;
                std::printf("never happened: %s\n", what.c_str());
            }
        for (auto& [fault, battles] : faults)
            std::printf("%d %d and %zu more: %s\n", battles[0].first, battles[0].second, battles.size() - 1,
                        fault.c_str());
        std::printf("%d battles, %zu kinds of fault", played, faults.size());
        if (!wanted.empty()) std::printf(", %d of %zu things never happened", missing, wanted.size());
        std::puts("");
        return faults.empty() && !(complete && missing);
    }
};

bool RunSurvey(const Wishes& wishes) {
    std::vector<Lot> lots;
    for (int job = 0; job < wishes.jobs; ++job) lots.push_back({job, wishes.jobs, nullptr});
    for (auto& variant : Variants) lots.push_back({int(&variant - Variants), RepeatEvery, &variant});
    Survey survey;
    Workers workers(wishes.jobs);
    for (const Lot& lot : lots)
        workers.Start(
            [&](const Workers::Tell& tell) {
                WithSkirmish(wishes, [&](Skirmish& skirmish) { Work(wishes, skirmish, lot, tell); });
            },
            [&](auto& report, int status) { survey.Read(report, lot.variant, status == 0); });
    workers.Finish();
    if (wishes.mission) survey.wanted.clear(); // events that happen only in other missions aren't missed
    return survey.Print(!wishes.mission && wishes.seeds >= Wishes().seeds);
}

bool Repeat(const Wishes& wishes) {
    Skirmish::Outcome outcome;
    WithSkirmish(wishes, [&](Skirmish& skirmish) {
        outcome = skirmish.Play(SampleBattles::Plan(wishes.mission, uint64_t(wishes.seed)));
    });
    for (auto& line : outcome.log) std::puts(line.c_str());
    for (auto& fault : outcome.faults) std::printf("fault: %s\n", fault.c_str());
    return outcome.faults.empty();
}

} // namespace

int PlayBattles(const std::vector<std::string>& arguments) try {
    Wishes wishes;
    if (std::string fault = wishes.Read(arguments); !fault.empty()) throw std::runtime_error(fault + " (see --help)");
    if (wishes.mission && !wishes.HasMission())
        throw std::runtime_error(Format("there is no mission {0}", wishes.mission));
    return (wishes.seed ? Repeat(wishes) : RunSurvey(wishes)) ? 0 : 1;
} catch (const std::exception& error) {
    std::fprintf(stderr, "tolvan: %s\n", error.what());
    return 2;
}
