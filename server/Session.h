// One conversation with a client: its key, its current address, and the channel that carries its messages.
#pragma once
#include "engine/io/UdpSocket.h"
#include "game/net/transport/KCP.h"
#include "server/World.h"

#include <set>

namespace server {

class Session {
public:
    // Answers the client's hello. Throws if that has no keys.
    Session(engine::UdpSocket& socket, const engine::UdpPeer& from, std::string_view datagram, uint64_t conversation);

    static bool Fits(const std::string& record);        // whether it fits into one message
    bool Send(const std::string& record, uint64_t now); // false if it doesn't fit
    // Takes the next complete request; false if there is none yet. The record is empty if the server can't read it.
    bool Next(std::string& record);
    void Greet() { socket_.Send(welcome_, &peer); }

    const std::string hello; // the datagram that opened it
    Tolvan::W5::Core::KCP kcp;
    const engine::UdpPeer greeted; // who got the key; the sender of what comes later may be forged
    engine::UdpPeer peer;
    std::string token;
    Ptr<Player> player;               // null until the first request
    uint64_t place = 0;               // in the order of all hellos
    size_t buffered = 0;              // bytes, when they were last counted
    bool asks = false;                // waits for its household's turn
    bool lacksPush = false;           // a push was dropped because a commit failed
    uint64_t heard = 0;               // when the last datagram came
    std::optional<uint64_t> loggedIn; // when; empty once the player has been greeted
    std::set<int64_t> changed;        // acquaintances whose looks have changed, by number
    bool over = false;
    Commands reason = Commands::CmdNOP; // why it is over, for a client that goes on regardless; CmdNOP to say nothing

private:
    engine::UdpSocket& socket_;
    std::string welcome_, key_;
};

} // namespace server
