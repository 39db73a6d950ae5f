// Receives the game server's datagrams. By default Linux keeps some 280 of them for a socket. A stranger's burst fills
// that in a moment, and the players' datagrams would be lost while the server is busy.
#pragma once
#include "engine/io/UdpSocket.h"

#include <atomic>
#include <deque>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <unordered_map>

namespace server {

class Inbox {
public:
    struct Datagram {
        std::string bytes;
        engine::UdpPeer from;
    };

    explicit Inbox(engine::UdpSocket& socket) : socket_(socket) {}
    ~Inbox() { Close(); }

    // Starts a thread that receives what arrives while the server is busy. Without it, that stays in the socket.
    void Watch();
    void Close(); // call it before closing the socket

    void Wait(int milliseconds);    // until something has arrived; between two calls the server counts as busy
    std::optional<Datagram> Next(); // nothing if all have been handed out

private:
    enum class State { Waits, IsBusy, IsBusyForLong };

    void SetAlarm(long nanoseconds);
    std::optional<Datagram> Receive();
    bool TakeIn();
    bool Keep(Datagram one);

    engine::UdpSocket& socket_;
    std::atomic<State> server_ = State::Waits;
    int alarm_ = -1;               // a timer that wakes the thread when the server has been busy for long
    std::atomic<size_t> held_ = 0; // datagrams in here, including one that the thread is just receiving
    std::mutex mutex_;
    std::deque<Datagram> kept_;
    std::unordered_map<std::string, size_t> keptOf_; // how many of each household
    std::deque<Datagram> fetched_; // taken by the server all at once, or the two threads would keep each other waiting
    std::jthread thread_;
};

} // namespace server
