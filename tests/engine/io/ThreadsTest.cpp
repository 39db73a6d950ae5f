#include "engine/base/Log.h"
#include "engine/io/Files.h"
#include "engine/io/MainQueue.h"
#include "engine/io/ThreadPool.h"
#include "engine/object/Game.h"
#include <chrono>
#include <gtest/gtest.h>
#include <stdexcept>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

using namespace engine;

static size_t Threads() {
    std::this_thread::sleep_for(std::chrono::milliseconds(20)); // the system lists a thread a moment longer
    return ListFolders("/proc/self/task").size();
}

static void WaitFor(const Job& job) {
    while (!job.Done()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

TEST(MainQueue, RunsInOrderAndWhatIsAddedMeanwhileNextTime) {
    LogCapture log;
    std::string order;
    std::thread([&] {
        EXPECT_FALSE(OnMainThread());
        RunOnMain([&] { order += 'a', RunOnMain([&] { order += 'd'; }); });
        RunOnMain([&] { throw std::runtime_error("broken"); });
        RunOnMain([&] { order += OnMainThread() ? 'b' : '?'; });
    }).join();
    EXPECT_EQ(order, "");
    RunQueued();
    EXPECT_EQ(order, "ab");
    EXPECT_TRUE(log.Contains("broken"));
    RunQueued();
    EXPECT_EQ(order, "abd");
}

TEST(MainQueue, AFrameRunsIt) {
    Game game;
    bool ran = false;
    RunOnMain([&] { ran = true; });
    game.Step(0.1f);
    EXPECT_TRUE(ran);
}

TEST(ThreadPool, JobsAnswerAndTheirThreadsEnd) {
    LogCapture log;
    std::thread([] {}).join(); // with the first thread, the thread sanitizer starts one of its own
    EndThreads();
    size_t before = Threads();
    EXPECT_TRUE(Job().Done());

    std::vector<int> results(200);
    std::vector<Job> jobs;
    for (int& result : results) jobs.push_back(RunJob([&] { result = 1; }));
    Job bad = RunJob([] { throw std::runtime_error("no disk"); });
    for (auto& job : jobs) WaitFor(job);
    WaitFor(bad);
    EXPECT_EQ(std::count(results.begin(), results.end(), 1), 200);
    EXPECT_TRUE(bad.Failed() && !jobs[0].Failed());
    EXPECT_TRUE(log.Contains("no disk"));
    EXPECT_GT(Threads(), before);

    bool late = false;
    RunJob([&] { RunJob([&] { late = true; }); });
    EndThreads();
    EXPECT_TRUE(late);
    EXPECT_EQ(Threads(), before);
    EXPECT_EQ(RunningJobs(), 0);
}

TEST(ThreadPool, AForkedProcessHasItsOwn) {
    RunJob([] {});
    EndThreads();
    pid_t child = fork();
    if (!child) {
        alarm(20);
        Job job = RunJob([] {});
        WaitFor(job);
        EndThreads();
        _exit(7);
    }
    int status = 0;
    waitpid(child, &status, 0);
    EXPECT_TRUE(WIFEXITED(status) && WEXITSTATUS(status) == 7);
}
