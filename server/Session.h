// One conversation with a client: its key, its address of the moment, and the channel that carries its messages.
#pragma once
#include "engine/io/UdpSocket.h"
#include "game/net/transport/KCP.h"
#include "server/World.h"

#include <set>

namespace server {

class Session {
public:
    // Answers the client's hello. Raises an error when that has no keys.
    Session(engine::UdpSocket& socket, const engine::UdpPeer& from, std::string_view datagram, uint64_t conversation);

    static bool Fits(const std::string& record);        // into one message
    bool Send(const std::string& record, uint64_t now); // false when it doesn't fit
    // The next request that has arrived whole. Its record is empty when it is none that the server can read.
    bool Next(std::string& record);
    void Greet() { socket_.Send(welcome_, &peer); }

    const std::string hello; // the datagram that opened it
    Tolvan::W5::Core::KCP kcp;
    const engine::UdpPeer greeted; // who has heard the key; the sender of what comes later may be forged
    engine::UdpPeer peer;
    std::string token;
    Ptr<Player> player;               // none until the first request
    uint64_t place = 0;               // in the order of all hellos
    size_t buffered = 0;              // bytes, when they were last counted
    bool asks = false;                // waits for its household's turn
    bool lacksPush = false;           // one was dropped, since a commit failed
    uint64_t heard = 0;               // when the last datagram came
    std::optional<uint64_t> loggedIn; // when; until the player has been greeted
    std::set<int64_t> changed;        // those whom the player knows and who look different now, by number
    bool over = false;
    Commands reason = Commands::CmdNOP; // what a client that goes on all the same is told; CmdNOP tells it nothing

private:
    engine::UdpSocket& socket_;
    std::string welcome_, key_;
};

} // namespace server
