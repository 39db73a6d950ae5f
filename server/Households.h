// A household is all who share a line. One stranger can have many accounts, but seldom many lines, so what the server
// has little of goes by households.
#pragma once
#include <cstdint>
#include <deque>
#include <map>
#include <string>
#include <tuple>
#include <utility>

namespace server {

std::string HouseholdOf(const std::string& address);

// Those who wait for something. It goes to the household that has had the least of it, so nobody waits for all that
// another one wants, and a whole school behind one address still has all that no other wants.
template <class T> class Queues {
public:
    bool Empty() const { return waiting_.empty(); }
    void Add(const std::string& household, T one) {
        const auto had = had_.find(household);
        waiting_[{had == had_.end() ? least_ : had->second, household}].push_back(std::move(one));
    }
    T Next() {
        const auto next = waiting_.begin();
        std::tie(least_, served_) = next->first;
        T one = std::move(next->second.front());
        next->second.pop_front();
        if (next->second.empty()) waiting_.erase(next);
        std::erase_if(had_, [this](auto& entry) { return waiting_.empty() || entry.second <= least_; });
        Charge(1);
        return one;
    }
    // The last one counts as 1, and this adds to it.
    void Charge(uint64_t more) {
        uint64_t& had = had_.try_emplace(served_, least_).first->second;
        auto others = waiting_.extract(std::pair(had, served_));
        had += more;
        if (others.empty()) return;
        others.key().first = had;
        waiting_.insert(std::move(others));
    }

private:
    std::map<std::pair<uint64_t, std::string>, std::deque<T>> waiting_; // by what their household has had
    std::map<std::string, uint64_t> had_;                               // by those who have had more than the least
    std::string served_;                                                // the household that had the last turn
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
