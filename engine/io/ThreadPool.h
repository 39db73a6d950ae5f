// Work off the main thread: reading and writing files, decoding. A job touches nothing of the scene or the game, only
// what it was given; whoever started it checks Done() once a frame.
#pragma once
#include <atomic>
#include <functional>
#include <memory>

namespace engine {

class Job {
public:
    Job() = default; // no job, which counts as done

    // True once all the job's effects are visible and everything it held is released.
    bool Done() const { return !state_ || state_->done.load(std::memory_order_acquire); }
    // Whether it ended with an error, which is in the log. Valid once it is done.
    bool Failed() const { return state_ && state_->failed; }

private:
    struct State {
        std::function<void()> work;
        bool failed = false;
        std::atomic<bool> done = false;
    };
    friend Job RunJob(std::function<void()> work);
    friend struct ThreadPool;
    std::shared_ptr<State> state_;
};

Job RunJob(std::function<void()> work);
int RunningJobs(); // queued ones included

// Finishes the queued jobs, aborts the web transfers and ends every thread, so that the process can fork or quit. The
// next job or transfer starts threads again. Only the main thread may call it.
void EndThreads();

} // namespace engine
