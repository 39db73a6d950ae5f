// Turns at something that only a few may do at a time. Households have them one after the other.
#pragma once
#include "server/Households.h"

#include <condition_variable>
#include <mutex>

namespace server {

class Turns {
public:
    explicit Turns(size_t most) : free_(most) {}

    class Turn { // waits for one, and has it as long as it lives
    public:
        Turn(Turns& turns, const std::string& household) : turns_(turns) { turns_.Take(household); }
        Turn(const Turn&) = delete;
        ~Turn() { turns_.Leave(); }

    private:
        Turns& turns_;
    };

private:
    void Take(const std::string& household) {
        std::unique_lock lock(mutex_);
        Waiter one;
        waiting_.Add(household, &one);
        Give();
        one.called.wait(lock, [&] { return one.hasTurn; });
    }
    void Leave() {
        std::lock_guard lock(mutex_);
        ++free_;
        Give();
    }

    struct Waiter {
        std::condition_variable called;
        bool hasTurn = false;
    };

    void Give() {
        for (; free_ > 0 && !waiting_.Empty(); --free_) {
            Waiter& next = *waiting_.Next();
            next.hasTurn = true;
            next.called.notify_one();
        }
    }

    std::mutex mutex_;
    size_t free_;
    Queues<Waiter*> waiting_;
};

} // namespace server
