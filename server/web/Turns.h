// Turns at something that only a few may do at a time. Households have them one after the other, so nobody waits for
// all that another one asks, and a whole school behind one address still has every turn that no other wants.
#pragma once
#include <condition_variable>
#include <deque>
#include <list>
#include <mutex>
#include <string>

namespace server {

class Turns {
public:
    explicit Turns(size_t most) : free_(most) {}

    struct Turn { // as long as it lives
        Turn(Turns& turns, const std::string& household) : turns(turns) { turns.Take(household); }
        Turn(const Turn&) = delete;
        ~Turn() { turns.Leave(); }
        Turns& turns;
    };

    void Take(const std::string& household) { // waits for it
        std::unique_lock lock(mutex_);
        Waiter one;
        auto queue = queues_.begin();
        while (queue != queues_.end() && queue->household != household) ++queue;
        if (queue == queues_.end()) queue = queues_.insert(queue, {household, {}});
        queue->waiting.push_back(&one);
        Give();
        one.called.wait(lock, [&] { return one.hasTurn; });
    }
    void Leave() {
        std::lock_guard lock(mutex_);
        ++free_;
        Give();
    }

private:
    struct Waiter {
        std::condition_variable called;
        bool hasTurn = false;
    };
    struct Queue {
        std::string household;
        std::deque<Waiter*> waiting;
    };

    void Give() {
        for (; free_ > 0 && !queues_.empty(); --free_) {
            auto first = queues_.begin();
            first->waiting.front()->hasTurn = true;
            first->waiting.front()->called.notify_one();
            first->waiting.pop_front();
            if (first->waiting.empty())
                queues_.erase(first);
            else
                queues_.splice(queues_.end(), queues_, first);
        }
    }

    std::mutex mutex_;
    size_t free_;
    std::list<Queue> queues_; // of the households that wait, in the order of their next turns
};

} // namespace server
