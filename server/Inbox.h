// Receives the game server's datagrams. Until they are received the system keeps them, but often no more than 500:
// while the server is busy, a stranger's burst would fill that, and datagrams of players would be lost.
#pragma once
#include "engine/io/UdpSocket.h"

#include <condition_variable>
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
        std::string household; // of the sender; empty without the thread
    };

    explicit Inbox(engine::UdpSocket& socket) : socket_(socket) {}
    ~Inbox() { Close(); }

    // Starts a thread that receives whatever arrives and keeps it for `Next`. Without it, `Next` itself receives.
    void StartThread();
    void Close(); // call it before closing the socket

    void Wait(int milliseconds);    // returns early if something has arrived
    std::optional<Datagram> Next(); // in the order of arrival; nothing if none has arrived

private:
    std::optional<Datagram> Receive();
    void Keep(Datagram one);

    engine::UdpSocket& socket_;
    std::jthread thread_;
    std::mutex mutex_; // guards the next three
    std::condition_variable arrived_;
    std::deque<Datagram> kept_;
    std::unordered_map<std::string, size_t> keptOf_; // how many of each household
};

} // namespace server
