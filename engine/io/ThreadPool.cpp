#include "engine/io/ThreadPool.h"

#include "engine/base/Lockstep.h"
#include "engine/base/Log.h"
#include "engine/io/MainQueue.h"
#include "engine/io/WebRequest.h"
#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

namespace engine {

struct ThreadPool { // never destroyed: its threads may outlast the static objects
    std::mutex mutex;
    std::condition_variable wake;
    std::deque<std::shared_ptr<Job::State>> jobs;
    std::vector<std::thread> threads;
    int running = 0; // jobs being run
    bool ending = false;

    static ThreadPool& Inst() {
        static ThreadPool& pool = *new ThreadPool;
        return pool;
    }

    void Work() {
        std::unique_lock lock(mutex);
        for (;;) {
            wake.wait(lock, [&] { return ending || !jobs.empty(); });
            if (jobs.empty()) return;
            auto job = std::move(jobs.front());
            jobs.pop_front();
            ++running;
            lock.unlock();
            try {
                job->work();
            } catch (...) {
                job->failed = true;
                LogException("job");
            }
            job->work = nullptr;
            lock.lock();
            --running;
            job->done.store(true, std::memory_order_release);
        }
    }

    Job Add(std::function<void()> work) {
        Job job;
        job.state_ = std::make_shared<Job::State>();
        job.state_->work = std::move(work);
        std::lock_guard lock(mutex);
        jobs.push_back(job.state_);
        // Static, because hardware_concurrency reads a file.
        static const size_t most = std::clamp<size_t>(std::thread::hardware_concurrency(), 1, 8);
        if (threads.size() < std::min(most, jobs.size() + size_t(running))) threads.emplace_back([this] { Work(); });
        wake.notify_one();
        return job;
    }

    void End() {
        std::unique_lock lock(mutex);
        ending = true;
        while (!threads.empty()) { // the last jobs may have started others
            std::vector<std::thread> ended;
            ended.swap(threads);
            lock.unlock();
            wake.notify_all();
            for (auto& thread : ended) thread.join();
            lock.lock();
        }
        ending = false;
    }
};

Job RunJob(std::function<void()> work) {
    const Job job = ThreadPool::Inst().Add(std::move(work));
    while (Lockstep::On() && OnMainThread() && RunningJobs() > 0) std::this_thread::yield();
    return job;
}

int RunningJobs() {
    ThreadPool& pool = ThreadPool::Inst();
    std::lock_guard lock(pool.mutex);
    return int(pool.jobs.size()) + pool.running;
}

void EndThreads() {
    NeedMainThread();
    ThreadPool::Inst().End();
    EndTransfers();
}

} // namespace engine
