// A few monkeys find nothing, a seed repeats, and a monkey does report each kind of fault that is planted for it.
#include "app/Monkey.h"
#include "app/Monkeys.h"
#include "engine/content/Memory.h"
#include "engine/object/Game.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "server/Goods.h"

#include <csignal>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <unistd.h>

namespace {

// Everything that the program prints.
std::string Play(int seed, int minutes, const std::string& environment = "") {
    const std::string command =
        Format("{0} ./program monkey 1500 {1} --monkeys 1 --minutes {2} 2>&1", environment, seed, minutes);
    FILE* pipe = popen(command.c_str(), "r");
    std::string text;
    for (int letter; (letter = std::fgetc(pipe)) != EOF;) text += char(letter);
    EXPECT_EQ(pclose(pipe), 0) << command << "\n" << text;
    return text;
}

struct FixedSeed : testing::TestWithParam<int> {};

TEST_P(FixedSeed, FindsNothingAndPrintsOnlyItsFigures) {
    const std::string text = Play(GetParam(), 4);
    EXPECT_NE(text.find(" in 4 minutes of game time"), text.npos) << text;
    EXPECT_EQ(std::ranges::count(text, '\n'), 4) << text;
}

// Seasoned, new and guided in the default edition; then seasoned and new in others.
INSTANTIATE_TEST_SUITE_P(Monkey, FixedSeed, testing::Values(1, 2, 4, 3, 6), testing::PrintToStringParamName());

TEST(Monkey, ASeedRepeatsInAnotherProcessAndTimeZone) { EXPECT_EQ(Play(5, 2, "TZ=UTC0"), Play(5, 2, "TZ=FAR-13")); }

struct Plant {
    const char* name;
    const char* finding; // a pattern
    void (*plant)(Monkey&);
    int minutes = 1;
};
void PrintTo(const Plant& plant, std::ostream* out) { *out << plant.name; }

void Die(int signal) {
    const rlimit noCore{};
    setrlimit(RLIMIT_CORE, &noCore);
    std::signal(signal, SIG_DFL); // not the sanitizers'
    std::raise(signal);
}

const Plant Plants[] = {
    {"Crash", "seed 1 crashes: Segmentation fault\nlast words",
     [](Monkey&) { std::fputs("last words", stderr), Die(SIGSEGV); }},
    {"Hang", "seed 1 hangs",
     [](Monkey&) {
         if (alarm(1) > 0) pause(); // its own alarm, brought forward
     }},
    {"Error", "an error in the log: planted", [](Monkey&) { engine::LogError("planted"); }},
    {"ErrorOfAMishapWithoutOne", "an error in the log: NET ERROR",
     [](Monkey&) { engine::LogError("NET ERROR Code: API_Login,responseCode: 0 ,error: Failed to connect"); }},
    {"ErrorOfDecliningWithoutASheet", "an error in the log: OnPurchaseProductFailed",
     [](Monkey&) { engine::LogError("OnPurchaseProductFailed Code: -99 message: Canel :"); }},
    {"Standstill", "for a minute no press has changed anything; open: .*HomePanel",
     [](Monkey&) { engine::Game::SetPhase(engine::Phase::Input, nullptr); }, 6},
    {"LevelInTheClient", "the goods differ: the player: .* of level 19 ",
     [](Monkey&) { DataCenter::Instance()->User->Level = 19; }},
    {"EnergyOnTheServer", "the goods differ: item 43000003: ",
     [](Monkey& monkey) {
         static double last = 0;
         if (monkey.Seconds() < last + 10) return;
         last = monkey.Seconds();
         monkey.Played().server.With([](server::GameServer& game) {
             server::Change(*game.world.Change(DataCenter::UserId()), server::EnergyId, 7);
         });
     }},
    {"Leak", "the memory grows",
     [](Monkey&) {
         static std::vector<std::string> kept;
         kept.emplace_back(20'000, 'x');
     },
     60},
};

struct PlantedFault : testing::TestWithParam<Plant> {};

TEST_P(PlantedFault, IsToldWithItsSeed) {
    if (GetParam().minutes == 60 && engine::MeasureMemory().allocated == 0)
        GTEST_SKIP() << "the sanitizers hide the heap";
    GTEST_FLAG_SET(death_test_style, "threadsafe"); // a fresh process, since the monkeys are forked
    const auto play = [] {
        dup2(STDERR_FILENO, STDOUT_FILENO);
        std::exit(RunMonkeys({"1500", "1", "--monkeys", "1", "--minutes", std::to_string(GetParam().minutes),
                              "--content", SOURCE_DIR "/content"},
                             GetParam().plant));
    };
    EXPECT_EXIT(play(), testing::ExitedWithCode(1), std::string(GetParam().finding) + ".*with seed 1 ");
}

INSTANTIATE_TEST_SUITE_P(Monkey, PlantedFault, testing::ValuesIn(Plants), testing::PrintToStringParamName());

} // namespace
