#include "server/Inbox.h"

#include "game/net/transport/Framing.h"
#include "server/Households.h"

#include <sys/timerfd.h>
#include <unistd.h>
#include <utility>

namespace server {

// A household that sends more than the server can take loses only its own. Forged senders can fill the rest.
static constexpr size_t MostOfHousehold = 2000, MostOfAll = 12'000; // some 20 MB

// Most steps are shorter. Waking the thread for each datagram would cost as much as answering it.
static constexpr long LongStep = 500'000; // nanoseconds

void Inbox::Watch() {
    alarm_ = ::timerfd_create(CLOCK_MONOTONIC, TFD_CLOEXEC);
    if (alarm_ < 0) return;
    thread_ = std::jthread([this](const std::stop_token& stop) {
        for (uint64_t times; !stop.stop_requested();) {
            if (::read(alarm_, &times, sizeof times) < 0) continue; // a signal came
            State before = State::IsBusy;
            server_.compare_exchange_strong(before, State::IsBusyForLong);
            for (; server_ == State::IsBusyForLong; socket_.Readable(10))
                while (TakeIn()) {}
        }
    });
}

void Inbox::Close() {
    if (!thread_.joinable()) return;
    server_ = State::Waits;
    thread_.request_stop();
    SetAlarm(1);
    thread_ = {};
    ::close(std::exchange(alarm_, -1));
    held_ = 0;
    kept_.clear();
    keptOf_.clear();
    fetched_.clear();
}

void Inbox::Wait(int milliseconds) {
    if (held_ > 0) return;
    if (!thread_.joinable()) {
        socket_.Readable(milliseconds);
        return;
    }
    server_ = State::Waits; // and the thread takes nothing more
    if (held_ == 0) {
        SetAlarm(0);
        socket_.Readable(milliseconds);
    }
    server_ = State::IsBusy;
    SetAlarm(LongStep);
}

void Inbox::SetAlarm(long nanoseconds) { // 0 turns it off
    const itimerspec due{{}, {0, nanoseconds}};
    ::timerfd_settime(alarm_, 0, &due, nullptr);
}

std::optional<Inbox::Datagram> Inbox::Next() {
    if (held_ == 0) return Receive();
    if (fetched_.empty()) {
        std::lock_guard lock(mutex_);
        fetched_.swap(kept_);
        keptOf_.clear();
    }
    if (fetched_.empty()) return {};
    Datagram next = std::move(fetched_.front());
    fetched_.pop_front();
    --held_;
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

// Returns false if nothing has arrived, or if the server no longer is busy.
bool Inbox::TakeIn() {
    ++held_; // before checking the server's state; the server checks this after changing it
    std::optional<Datagram> one;
    if (server_ == State::IsBusyForLong) one = Receive();
    if (!one || !Keep(std::move(*one))) --held_;
    return one.has_value();
}

bool Inbox::Keep(Datagram one) {
    if (held_ > MostOfAll) return false;
    const std::string household = HouseholdOf(one.from.Host());
    std::lock_guard lock(mutex_);
    size_t& theirs = keptOf_[household];
    if (theirs >= MostOfHousehold) return false;
    ++theirs;
    kept_.push_back(std::move(one));
    return true;
}

} // namespace server
