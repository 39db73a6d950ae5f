#include "app/Battles.h"

#include "app/Client.h"
#include "engine/base/Strings.h"
#include "game/devtools/battles/Happenings.h"
#include "game/devtools/battles/SampleBattles.h"

#include <cstdio>
#include <map>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace {

constexpr const char* Usage = R"(Usage: tolvan battles [--seeds N] [--jobs N] [--content DIR] [MISSION [SEED]]
Plays every mission, or the one named, with N seeds (150) in N processes (one a core).
With a mission and a seed it plays that battle and prints its log.
)";

struct Wishes {
    int mission = 0, seed = 0, seeds = 150;
    int jobs = int(std::max(1u, std::thread::hardware_concurrency()));
    Options client;

    std::string Read(const std::vector<std::string>& arguments) {
        std::vector<std::string> others{"--headless"};
        for (size_t i = 0; i < arguments.size(); ++i) {
            const std::string& word = arguments[i];
            if (word == "--content" && i + 1 < arguments.size()) {
                others.insert(others.end(), {word, arguments[++i]});
                continue;
            }
            int& number = word == "--seeds" ? seeds : word == "--jobs" ? jobs : mission ? seed : mission;
            if (&number == &seeds || &number == &jobs) ++i;
            if (i == arguments.size() || !engine::TryParse(arguments[i], number) || number < 1) return Usage;
        }
        client.screen = "battlePanel"; // as for any single screen, nothing is kept on the device
        return Options::Read(others, client);
    }
};

// Ways to play a battle once more that must not change it. Each has a new process, and meets the battles in another
// order than the first time.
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
constexpr int RepeatEvery = 17; // battle, for each variant

using Key = std::pair<int, int>; // mission and seed

// ---- a worker. It reports in lines, whose first word says what they are.

void WithSkirmish(const Wishes& wishes, const std::function<void(Skirmish&)>& work) {
    engine::SetLogFilter(engine::LogLevel::Error);
    Client client(wishes.client);
    if (std::string fault = client.OpenGame(); !fault.empty()) throw std::runtime_error(fault);
    Skirmish skirmish([&](float dt) { client.Step(dt); });
    work(skirmish);
}

void Work(const Wishes& wishes, Skirmish& skirmish, int first, int stride, const Variant* variant, std::FILE* report) {
    auto tell = [&](const std::string& line) {
        std::fprintf(report, "%s\n", engine::Replace(line, "\n", " ").c_str());
        std::fflush(report);
    };
    const auto missions = wishes.mission ? std::vector{wishes.mission} : SampleBattles::Missions();
    std::vector<Key> battles;
    for (size_t i = size_t(first); i < missions.size() * size_t(wishes.seeds); i += size_t(stride))
        battles.emplace_back(missions[i % missions.size()], int(i / missions.size()) + 1);
    if (variant) std::ranges::reverse(battles);

    std::set<std::string> happened;
    for (auto [mission, seed] : battles) {
        tell(Format("begins {0} {1}", mission, seed));
        auto plan = SampleBattles::Plan(mission, uint64_t(seed));
        if (variant) variant->change(plan);
        const auto outcome = skirmish.Play(plan);
        for (auto& fault : outcome.faults) tell("fault " + fault);
        for (auto& what : outcome.happened)
            if (happened.insert(what).second) tell("happened " + what);
        tell("log " + std::to_string(std::hash<std::string>()(engine::Join(outcome.log, "\n"))));
        tell(outcome.gaveUp         ? "ends given up"
             : outcome.won          ? "ends won"
             : outcome.byRoundLimit ? "ends late"
                                    : "ends lost");
    }
    for (auto& what : happening::All()) tell("wanted " + what);
}

// ---- the survey

struct Share {
    int part = 0, whole = 0;
    void Count(bool counts) { part += counts, ++whole; }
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

    void Read(std::FILE* report, const Variant* variant, bool finished) {
        std::rewind(report);
        Key battle;
        for (char buffer[8192]; std::fgets(buffer, sizeof buffer, report);) {
            const std::string line = engine::Trim(buffer), word = line.substr(0, line.find(' '));
            const std::string rest = line.substr(std::min(word.size() + 1, line.size()));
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
        if (kind <= SampleBattles::AlsoAtLevel) shares.atLevel.Count(end == "won"), shares.late.Count(end == "late");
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
            if (!happened.contains(what)) ++missing, std::printf("never happened: %s\n", what.c_str());
        for (auto& [fault, battles] : faults)
            std::printf("%d %d and %zu more: %s\n", battles[0].first, battles[0].second, battles.size() - 1,
                        fault.c_str());
        std::printf("%d battles, %zu kinds of fault, %d of %zu things never happened\n", played, faults.size(), missing,
                    wanted.size());
        return faults.empty() && !(complete && missing);
    }
};

struct Worker {
    int first, stride;
    const Variant* variant;
    pid_t process = -1;
    std::FILE* report = nullptr;

    void Start(const Wishes& wishes) {
        report = std::tmpfile();
        std::fflush(nullptr);
        if (!report || (process = fork()) < 0) throw std::runtime_error("can't start a process");
        if (process) return;
        WithSkirmish(wishes, [&](Skirmish& skirmish) { Work(wishes, skirmish, first, stride, variant, report); });
        std::exit(0);
    }
    void Join(Survey& survey) {
        int status = 0;
        waitpid(process, &status, 0);
        survey.Read(report, variant, WIFEXITED(status) && WEXITSTATUS(status) == 0);
        std::fclose(report);
    }
};

// This process runs no game, so that it has no threads when it forks.
bool RunSurvey(const Wishes& wishes) {
    std::vector<Worker> workers;
    for (int job = 0; job < wishes.jobs; ++job) workers.push_back({job, wishes.jobs, nullptr});
    for (auto& variant : Variants) workers.push_back({int(&variant - Variants), RepeatEvery, &variant});
    Survey survey;
    for (size_t i = 0, jobs = size_t(wishes.jobs); i < workers.size() + jobs; ++i) {
        if (i >= jobs) workers[i - jobs].Join(survey);
        if (i < workers.size()) workers[i].Start(wishes);
    }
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
    if (std::string fault = wishes.Read(arguments); !fault.empty()) throw std::runtime_error(fault);
    return (wishes.seed ? Repeat(wishes) : RunSurvey(wishes)) ? 0 : 1;
} catch (const std::exception& error) {
    std::fprintf(stderr, "tolvan: %s\n", error.what());
    return 2;
}
