// A household is all who share a line. One stranger can have many accounts, but seldom many lines, so what the server
// has little of goes by households.
#pragma once
#include <algorithm>
#include <cstdint>
#include <deque>
#include <map>
#include <string>

namespace server {

std::string HouseholdOf(const std::string& address);

// Those who wait for something. It goes to the household that has had the least of it, so nobody waits for all that
// another one wants, and a whole school behind one address still has all that no other wants.
template <class T> class Queues {
public:
    bool Empty() const { return waiting_.empty(); }
    void Add(const std::string& household, T one) { waiting_[household].push_back(std::move(one)); }
    T Next() {
        const auto next = std::ranges::min_element(waiting_, {}, [this](auto& entry) { return HadBy(entry.first); });
        served_ = next->first;
        least_ = HadBy(served_);
        T one = std::move(next->second.front());
        next->second.pop_front();
        if (next->second.empty()) waiting_.erase(next);
        std::erase_if(had_, [this](auto& entry) { return waiting_.empty() || entry.second <= least_; });
        Charge(1);
        return one;
    }
    // The last one counts as 1, and this adds to it.
    void Charge(uint64_t more) { had_.try_emplace(served_, least_).first->second += more; }

private:
    uint64_t HadBy(const std::string& household) const {
        const auto found = had_.find(household);
        return found == had_.end() ? least_ : found->second;
    }

    std::map<std::string, std::deque<T>> waiting_;
    std::map<std::string, uint64_t> had_; // by those who have had more than the least
    std::string served_;                  // the household that had the last turn
    uint64_t least_ = 0;
};

// Lets so many of a household in at once, and then one each time that some milliseconds have passed.
class Gate {
public:
    explicit Gate(uint64_t every) : every_(every) {}
    bool IsOpen(const std::string& household, size_t atOnce, uint64_t now) const {
        const auto found = free_.find(household);
        return found == free_.end() || found->second + every_ <= now + atOnce * every_;
    }
    void Pass(const std::string& household, uint64_t now) {
        std::erase_if(free_, [=](auto& entry) { return entry.second <= now; });
        free_.try_emplace(household, now).first->second += every_;
    }

private:
    uint64_t every_;
    std::map<std::string, uint64_t> free_; // when all its places are free again
};

} // namespace server
