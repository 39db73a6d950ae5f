#include "server/Inbox.h"

#include "game/net/transport/Framing.h"
#include "server/Households.h"

#include <chrono>

namespace server {

static constexpr size_t Most = 12'000; // datagrams that wait for the server: some 20 MB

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
    turns_ = {};
    count_ = 0;
}

void Inbox::Wait(int milliseconds) {
    if (!thread_.joinable()) {
        socket_.Readable(milliseconds);
        return;
    }
    std::unique_lock lock(mutex_);
    arrived_.wait_for(lock, std::chrono::milliseconds(milliseconds), [this] { return count_ > 0; });
}

std::optional<Inbox::Datagram> Inbox::Next() {
    if (!thread_.joinable()) return Receive();
    std::lock_guard lock(mutex_);
    if (count_ == 0) return {};
    const auto theirs = kept_.find(turns_.front());
    Datagram next = std::move(theirs->second.front());
    theirs->second.pop_front();
    if (theirs->second.empty())
        kept_.erase(theirs);
    else
        turns_.push(theirs->first);
    turns_.pop();
    --count_;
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
    const std::string household = HouseholdOf(one.from.Host());
    std::lock_guard lock(mutex_);
    if (count_ == Most) return;
    auto& theirs = kept_[household];
    // No household has more than there is still room for, so even several that send too many leave room for others.
    if (theirs.size() >= Most - count_) return;
    if (theirs.empty()) turns_.push(household);
    theirs.push_back(std::move(one));
    ++count_;
    arrived_.notify_one();
}

} // namespace server
