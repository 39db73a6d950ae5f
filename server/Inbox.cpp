#include "server/Inbox.h"

#include "game/net/transport/Framing.h"
#include "server/Households.h"

#include <chrono>

namespace server {

// The most datagrams that wait for the server. A household that sends too many loses only its own, unless several do so
// together.
static constexpr size_t MostOfHousehold = 2000, MostOfAll = 12'000; // some 20 MB

void Inbox::StartThread() {
    thread_ = std::jthread([this](const std::stop_token& stop) {
        while (!stop.stop_requested())
            if (std::optional<Datagram> one = Receive())
                Keep(std::move(*one));
            else
                socket_.Readable(-1);
    });
}

void Inbox::Close() {
    if (!thread_.joinable()) return;
    thread_.request_stop();
    socket_.StopWaiting();
    thread_.join();
    kept_.clear();
    keptOf_.clear();
}

void Inbox::Wait(int milliseconds) {
    if (!thread_.joinable()) {
        socket_.Readable(milliseconds);
        return;
    }
    std::unique_lock lock(mutex_);
    arrived_.wait_for(lock, std::chrono::milliseconds(milliseconds), [this] { return !kept_.empty(); });
}

std::optional<Inbox::Datagram> Inbox::Next() {
    if (!thread_.joinable()) return Receive();
    std::lock_guard lock(mutex_);
    if (kept_.empty()) return {};
    Datagram next = std::move(kept_.front());
    kept_.pop_front();
    const auto theirs = keptOf_.find(next.household);
    if (--theirs->second == 0) keptOf_.erase(theirs);
    return next;
}

std::optional<Inbox::Datagram> Inbox::Receive() {
    char buffer[Tolvan::W5::Net::MaxDatagram + 1];
    int error = 0;
    Datagram one;
    const int size = socket_.Receive(buffer, sizeof buffer, error, &one.from);
    if (one.from.size == 0) return {}; // an empty datagram has a sender too
    one.bytes.assign(buffer, size_t(size));
    return one;
}

void Inbox::Keep(Datagram one) {
    one.household = HouseholdOf(one.from.Host());
    std::lock_guard lock(mutex_);
    if (kept_.size() >= MostOfAll) return;
    size_t& theirs = keptOf_[one.household];
    if (theirs >= MostOfHousehold) return;
    ++theirs;
    kept_.push_back(std::move(one));
    arrived_.notify_one();
}

} // namespace server
