// For a thread that takes a lock again and again: a std::mutex goes to whoever is awake, which is always that thread.
// Here the others have their turn, since one of them is already next.
#pragma once
#include <mutex>

namespace server {

class FairLock {
public:
    void lock() {
        std::lock_guard next(next_);
        mutex_.lock();
    }
    bool try_lock() { return mutex_.try_lock(); }
    void unlock() { mutex_.unlock(); }

private:
    std::mutex next_, mutex_;
};

} // namespace server
