// The memory that all callers of the web server may hold together. When it runs out, the household that holds the most
// loses its oldest caller: so a stranger makes room for the others.
#pragma once
#include "engine/base/OrderedMap.h"
#include "server/Households.h"

#include <algorithm>
#include <functional>
#include <list>
#include <utility>

namespace server {

class Room {
    struct Household;

public:
    explicit Room(size_t bytes) : size_(bytes) {}

    class Place { // of one caller
    public:
        // `leave` is called when this caller has to make room for others.
        Place(Room& room, std::function<void()> leave) : room_(room), leave_(std::move(leave)) {}
        Place(const Place&) = delete;
        ~Place() { Release(); }

        // Replaces what it held before, and makes it the newest of its household. One that had to leave gets nothing
        // more: while it still cleans up, it would push out the next caller, and that one the next.
        void Take(size_t bytes, const std::string& address) {
            Release();
            if (!leave_) return;
            name_ = HouseholdOf(address);
            Household& household = room_.households_[name_];
            self_ = household.places.insert(household.places.end(), this);
            household_ = &household; // only now, since memory may have run out before
            bytes_ = bytes;
            household_->held += bytes;
            room_.held_ += bytes;
            room_.MakeRoom();
        }

    private:
        friend Room;
        void Release() {
            if (!household_) return;
            room_.held_ -= bytes_;
            household_->held -= bytes_;
            household_->places.erase(self_);
            if (household_->places.empty()) room_.households_.erase(name_);
            household_ = nullptr;
        }

        Room& room_;
        std::function<void()> leave_; // empty once it had to leave
        std::string name_;            // of the household
        Household* household_ = nullptr;
        std::list<Place*>::iterator self_;
        size_t bytes_ = 0;
    };

private:
    struct Household {
        size_t held = 0;
        std::list<Place*> places; // oldest first
    };
    void MakeRoom() {
        while (held_ > size_) { // of several that hold equally much, the first
            const auto most = std::ranges::max_element(households_, {}, [](auto& one) { return one.second.held; });
            Place& first = *most->second.places.front();
            first.Release();
            std::exchange(first.leave_, nullptr)();
        }
    }

    const size_t size_;
    size_t held_ = 0;
    engine::OrderedMap<std::string, Household> households_;
};

} // namespace server
