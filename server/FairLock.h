#pragma once
#include <condition_variable>
#include <cstdint>
#include <mutex>

namespace server {

// A mutex that threads get in the order in which they ask for it. A std::mutex goes to a thread that is awake, and so
// nearly always to the same one if that locks it again and again, as the game's thread does.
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

} // namespace server
