// Receives the game server's datagrams. Until they are received the system keeps them, but often no more than 500:
// while the server is busy, a stranger's burst would fill that, and datagrams of players would be lost.
#pragma once
#include "engine/io/UdpSocket.h"

#include <condition_variable>
#include <list>
#include <map>
#include <mutex>
#include <optional>
#include <queue>
#include <string>
#include <thread>

namespace server {

class Inbox {
public:
    struct Datagram {
        std::string bytes;
        engine::UdpPeer from;
    };

    explicit Inbox(engine::UdpSocket& socket) : socket_(socket) {}
    ~Inbox() { Close(); }

    // Starts a thread that receives whatever arrives and keeps it for `Next`. Without it, `Next` itself receives.
    void StartThread();
    void Close(); // call it before closing the socket

    void Wait(int milliseconds);    // returns early if something has arrived
    std::optional<Datagram> Next(); // nothing if none has arrived; households take turns

private:
    std::optional<Datagram> Receive();
    void Keep(Datagram one);

    engine::UdpSocket& socket_;
    std::jthread thread_;
    std::mutex mutex_; // guards the rest
    std::condition_variable arrived_;
    std::map<std::string, std::list<Datagram>> kept_; // by the sender's household
    std::queue<std::string> turns_;                   // the households in `kept_`, the next one first
    size_t count_ = 0;                                // of all datagrams in `kept_`
};

} // namespace server
