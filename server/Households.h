// A household is everybody who shares an internet connection. One stranger can have many accounts, but seldom many
// connections, so the server shares out by household what it is short of.
#pragma once
#include <cstdint>
#include <list>
#include <map>
#include <string>
#include <tuple>
#include <utility>

namespace server {

std::string HouseholdOf(const std::string& address);

// A queue for each household, or for each player. The next turn goes to the one that has had the least, so nobody waits
// for all that another one wants. A whole school behind one address still gets all that nobody else wants.
template <class T> class Queues {
public:
    bool Empty() const { return size_ == 0; }
    void Add(const std::string& who, T one) {
        waiting_[{had_.try_emplace(who, least_).first->second, who}].push_back(std::move(one));
        ++size_;
    }
    T Next() {
        auto next = waiting_.begin();
        for (; next->second.empty(); next = waiting_.erase(next)) had_.erase(next->first.second);
        std::tie(least_, served_) = next->first;
        T one = std::move(next->second.front());
        next->second.pop_front();
        if (--size_ == 0) { // everybody starts equal again
            waiting_ = {{{least_, served_}, {}}};
            had_ = {{served_, least_}};
        }
        Charge(1);
        return one;
    }
    // Makes the last turn, which has counted as 1, count for this much more.
    void Charge(uint64_t more) {
        uint64_t& had = had_.at(served_);
        auto theirs = waiting_.extract(std::pair(had, served_));
        theirs.key().first = had += more;
        waiting_.insert(std::move(theirs));
    }

private:
    // The queues, by how much each has had and whose it is. An empty one stays until the others have had as much.
    std::map<std::pair<uint64_t, std::string>, std::list<T>> waiting_;
    std::map<std::string, uint64_t> had_; // how much each of these has had
    std::string served_;                  // who had the last turn
    uint64_t least_ = 0;
    size_t size_ = 0;
};

// Lets in `atOnce` members of a household at once, and after that one more every `every` milliseconds.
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
    std::map<std::string, uint64_t> free_; // by household: when all its places are free again
};

} // namespace server
