#include "engine/io/MainQueue.h"

#include "engine/base/Log.h"
#include <atomic>
#include <mutex>
#include <stdexcept>
#include <thread>
#include <utility>
#include <vector>

namespace engine {

namespace {

struct Queue { // never destroyed: threads may add until the process ends
    std::mutex mutex;
    std::vector<std::function<void()>> actions;
    std::atomic<bool> filled = false; // saves idle frames the lock
};

Queue& Shared() {
    static Queue& queue = *new Queue;
    return queue;
}

const std::thread::id mainThread = std::this_thread::get_id();

} // namespace

bool OnMainThread() { return std::this_thread::get_id() == mainThread; }

void NeedMainThread() {
    if (!OnMainThread()) throw std::logic_error("only the main thread may do this");
}

void RunOnMain(std::function<void()> action) {
    Queue& queue = Shared();
    std::lock_guard lock(queue.mutex);
    queue.actions.push_back(std::move(action));
    queue.filled.store(true, std::memory_order_release);
}

bool HasQueued() { return Shared().filled.load(std::memory_order_acquire); }

void RunQueued() {
    NeedMainThread();
    Queue& queue = Shared();
    if (!queue.filled.load(std::memory_order_acquire)) return;
    std::vector<std::function<void()>> actions;
    {
        std::lock_guard lock(queue.mutex);
        actions.swap(queue.actions);
        queue.filled.store(false, std::memory_order_relaxed);
    }
    for (auto& action : actions) {
        try {
            action();
        } catch (...) { LogException("queued action"); }
        action = nullptr; // frees what it holds on the main thread, before the next one runs
    }
}

} // namespace engine
