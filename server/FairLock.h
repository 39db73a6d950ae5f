#pragma once
#include <array>
#include <atomic>
#include <condition_variable>
#include <cstdint>
#include <mutex>

namespace server {

// Goes to all in the order in which they came. A std::mutex goes to whoever is awake, which is always a thread that
// takes it again and again, as the game's does.
class FairLock {
public:
    void lock() {
        std::unique_lock guard(mutex_);
        const uint64_t place = next_++;
        passed_.wait(guard, [&] { return place == served_; });
    }
    bool try_lock() {
        std::lock_guard guard(mutex_);
        if (next_ != served_) return false;
        ++next_;
        return true;
    }
    void unlock() {
        std::lock_guard guard(mutex_);
        ++served_;
        passed_.notify_all();
    }

private:
    std::mutex mutex_;
    std::condition_variable passed_;
    uint64_t next_ = 0, served_ = 0; // places in the queue
};

// The same lock for callers of whom hundreds may come at once. They wait in a few lanes, and only the first of each
// stands in the queue: the game's thread waits for no more of them.
class CallersLock {
public:
    explicit CallersLock(FairLock& lock) : lock_(lock) {}
    void lock() {
        std::lock_guard lane(lanes_[++callers_ % lanes_.size()]);
        lock_.lock();
    }
    void unlock() { lock_.unlock(); }

private:
    FairLock& lock_;
    std::array<std::mutex, 8> lanes_;
    std::atomic<size_t> callers_ = 0;
};

} // namespace server
