#include "app/Monkeys.h"

#include "app/CommandLine.h"
#include "app/Monkey.h"
#include "app/Workers.h"
#include "engine/base/Hash.h"
#include "engine/base/Strings.h"
#include "engine/content/Memory.h"
#include "engine/io/Codec.h"
#include "engine/io/Files.h"
#include "game/framework/utils/Utils.h"
#include "game/ui/stack/GUIScreenLoaderW5.h"

#include <chrono>
#include <cstdio>
#include <cstring>
#include <deque>
#include <filesystem>
#include <random>
#include <sys/wait.h>
#include <unistd.h>

namespace {

using Clock = std::chrono::steady_clock;

constexpr const char* Usage =
    R"(Usage: tolvan monkey SECONDS [SEED] [--jobs N] [--monkeys N] [--minutes N] [--deeds N] [--content DIR]
Plays at random for that long, in N processes (one per core), or until N monkeys have played. Each plays N minutes of
game time (10) and has the next seed, from SEED on; from 60 minutes on its memory is measured. A finding is printed
with the last N deeds (12).)";

constexpr unsigned HangsAfter = 120;                           // real seconds for one deed
constexpr int EarlyMinute = 10, LateMinute = 60, WayHome = 10; // minutes
constexpr double MostGrowth = 1.2;                             // of the heap, from the early minute to the late one

struct Wishes {
    int seconds = 0, seed = 0, minutes = 10, deeds = 12, monkeys = std::numeric_limits<int>::max();
    int jobs = Workers::Cores();
    Options client;
    Meddling meddling;

    std::string Read(const std::vector<std::string>& arguments) {
        std::vector<std::string> others{"--headless"};
        CommandLine line(Usage);
        line.Number("--jobs", jobs);
        line.Number("--monkeys", monkeys);
        line.Number("--minutes", minutes);
        line.Number("--deeds", deeds);
        line.PassOn("--content", others);
        line.Numbers({&seconds, &seed});
        if (std::string fault = line.Read(arguments); !fault.empty()) return fault;
        if (!seed) seed = int(std::random_device()() % 1'000'000) + 1;
        return seconds ? Options::Read(others, client) : "monkey needs the number of seconds to play";
    }
};

// A battle takes twice the memory of the gate, and the game keeps every picture that it has shown until the next battle
// begins. So memory is measured once after `minutes` and, to compare it, once more when the monkey next comes home and
// unused assets are released.
struct MemoryAfter {
    int minutes;
    std::optional<engine::MemoryUse> found, atHome;

    void Sample(double seconds) {
        if (seconds < minutes * 60.0 || atHome) return;
        if (!found) found = engine::MeasureMemory();
        if (!Client::IsOpen("HomePanel")) return;
        TolvanEngine::Utils::MemoryUtils::AssetCleanupMemory();
        engine::GiveBackFreeMemory();
        atHome = engine::MeasureMemory();
    }
    std::string Text() const {
        const auto both = [](const engine::MemoryUse& use) {
            return Format("{0} MB heap, {1} MB resident", use.allocated >> 20, use.resident >> 20);
        };
        return Format("after {0} minutes {1} (at home {2})", minutes, both(*found), atHome ? both(*atHome) : "never");
    }
};

// What belongs to one monkey's process.
struct Cage {
    int seed;
    std::string folder;
    std::FILE* log; // what the process has written to its error stream since its last deed began

    std::string LastWords() const {
        std::string words(12'000, '\0');
        words.resize(size_t(std::max<ssize_t>(0, pread(fileno(log), words.data(), words.size(), 0))));
        return words;
    }

    void Play(const Wishes& wishes, Clock::time_point end, const Workers::Tell& tell) const {
        dup2(fileno(log), STDERR_FILENO);
        engine::SetLogFilter(engine::LogLevel::Error);
        Options options = wishes.client;
        options.data = folder;
        try {
            Monkey monkey(options, seed, tell);
            monkey.restarts = wishes.minutes < LateMinute;
            MemoryAfter early{EarlyMinute}, late{std::max(LateMinute, wishes.minutes)};
            alarm(HangsAfter);
            monkey.Start();
            const auto plays = [&] {
                const int further = late.found && !late.atHome ? WayHome : 0;
                return monkey.Seconds() < (wishes.minutes + further) * 60.0 && Clock::now() < end;
            };
            while (plays()) {
                alarm(HangsAfter);
                if (ftruncate(STDERR_FILENO, 0) == 0) lseek(STDERR_FILENO, 0, SEEK_SET);
                if (wishes.meddling) wishes.meddling(monkey);
                monkey.Act();
                if (wishes.minutes >= LateMinute) {
                    early.Sample(monkey.Seconds());
                    late.Sample(monkey.Seconds());
                }
            }
            tell("played", std::to_string(int(monkey.Seconds())));
            if (late.found) tell("memory", early.Text() + "; " + late.Text());
            if (early.atHome && late.atHome)
                tell("heaps", Format("{0} {1}", early.atHome->allocated, late.atHome->allocated));
        } catch (const std::exception& error) { tell("finding", std::string("it can't go on: ") + error.what()); }
    }
};

// Says how a process failed, from the status that it left.
std::string HowItEnded(int status) {
    if (!WIFSIGNALED(status)) return "ends with a failure";
    const int signal = WTERMSIG(status);
    return signal == SIGALRM ? "hangs" : std::string("crashes: ") + strsignal(signal);
}

struct Tally {
    struct Finding {
        std::set<int> seeds;
        int seed = 0; // of the first monkey that found it; the deeds are its own
        std::deque<std::string> deeds;
    };
    std::map<std::string, Finding> findings;
    std::set<std::string> reached;
    std::map<int, std::string> memory;  // by seed
    double earlyHeap = 0, lateHeap = 0; // of all monkeys; 0 under the sanitizers, which keep a heap of their own
    int monkeys = 0, deeds = 0, seconds = 0;
    uint32_t digest = 0; // of all deeds; the order in which the monkeys end doesn't change it

    void Read(const Cage& cage, const std::vector<Workers::Line>& report, int status, int lastDeeds) {
        std::deque<std::string> last;
        const auto found = [&](const std::string& what) {
            findings.try_emplace(what, Finding{{}, cage.seed, last}).first->second.seeds.insert(cage.seed);
        };
        for (auto& [word, text] : report) {
            if (word == "does") {
                ++deeds;
                last.emplace_back(text);
                digest += uint32_t(engine::HashBytes(text.data(), text.size()));
            }
            if (std::ssize(last) > lastDeeds) last.pop_front();
            if (word == "reached") reached.insert(text);
            if (word == "played") seconds += engine::ToInt(text);
            if (word == "memory") memory[cage.seed] = text;
            if (double early, late; word == "heaps" && std::sscanf(text.c_str(), "%lf %lf", &early, &late) == 2) {
                earlyHeap += early;
                lateHeap += late;
            }
            if (word == "finding") found(text);
        }
        ++monkeys;
        if (status != 0) found(Format("seed {0} {1}\n{2}", cage.seed, HowItEnded(status), cage.LastWords()));
    }

    // A single monkey's heap varies by a third with the screens that it saw last, so all are added up.
    void JudgeMemory() {
        if (lateHeap <= earlyHeap * MostGrowth) return;
        Finding& finding = findings["the memory grows"];
        for (auto& [seed, figures] : memory) finding.seeds.insert(seed);
        finding.seed = *finding.seeds.begin();
    }

    void Print() const {
        for (auto& [what, finding] : findings) {
            std::printf("\n%s\n  with seed %d and %zu more, after:\n", what.c_str(), finding.seed,
                        finding.seeds.size() - 1);
            for (auto& deed : finding.deeds) std::printf("    %s\n", deed.c_str());
        }
        for (auto& [seed, figures] : memory) std::printf("\nmemory of seed %d: %s", seed, figures.c_str());
        if (earlyHeap > 0)
            std::printf("\ntaken together, the heap at home is %.2f times as large", lateHeap / earlyHeap);
        const auto screens = TolvanEngine::GUIScreenLoaderW5::AssetNames();
        std::vector<std::string> missed;
        for (const char* screen : screens)
            if (!reached.contains(screen)) missed.emplace_back(screen);
        std::printf("\nnever reached: %s\n", engine::Join(missed, " ").c_str());
        std::printf("%d monkeys, %d deeds (digest %08x) in %d minutes of game time, %zu of %zu screens, %zu findings\n",
                    monkeys, deeds, digest, seconds / 60, screens.size() - missed.size(), screens.size(),
                    findings.size());
    }
};

Tally Run(const Wishes& wishes) {
    const auto end = Clock::now() + std::chrono::seconds(wishes.seconds);
    Workers workers(wishes.jobs);
    Tally tally;
    for (int played = 0; played < wishes.monkeys && Clock::now() < end; ++played) {
        const std::string name = "tolvan-monkey-" + engine::Hex(engine::SecureRandom(12));
        const Cage cage{wishes.seed + played, std::filesystem::temp_directory_path() / name, std::tmpfile()};
        if (!cage.log) throw std::runtime_error("can't write a log");
        workers.Start([&, cage](const Workers::Tell& tell) { cage.Play(wishes, end, tell); },
                      [&, cage](auto& report, int status) {
                          tally.Read(cage, report, status, wishes.deeds);
                          std::fclose(cage.log);
                          engine::DeleteFolder(cage.folder);
                      });
    }
    workers.Finish();
    tally.JudgeMemory();
    return tally;
}

} // namespace

int RunMonkeys(const std::vector<std::string>& arguments, const Meddling& meddling) try {
    Wishes wishes{.meddling = meddling};
    if (std::string fault = wishes.Read(arguments); !fault.empty()) throw std::runtime_error(fault + " (see --help)");
    std::printf("Seeds from %d on.\n", wishes.seed);
    const Tally tally = Run(wishes);
    tally.Print();
    return tally.findings.empty() ? 0 : 1;
} catch (const std::exception& error) {
    std::fprintf(stderr, "tolvan: %s\n", error.what());
    return 2;
}
