// The stand-in game server: talks to many clients over one UDP socket and answers their requests from the players'
// records. It keeps still between two steps; whoever owns it steps it, on a thread (`Server`) or in a test's own loop.
//
// A hello opens a conversation under a new random number and names the player by its token. From then on the number
// alone tells who speaks, whatever address it comes from.
#pragma once
#include "engine/io/UdpSocket.h"
#include "server/Options.h"
#include "server/Session.h"
#include "server/World.h"

#include <memory>
#include <set>
#include <unordered_map>

namespace server {

class GameServer {
public:
    // Opens the socket and reads the players: an empty text, or what went wrong.
    std::string Open(const Options& options);
    void Close(); // keeps the players
    int Port() const { return socket_.Port(); }

    // Waits until something arrives or the next step is due.
    void Wait() const;
    // Takes what has arrived, answers it and sends what is due. The clock counts milliseconds from any origin.
    void Step(uint32_t now);
    void Receive(std::string_view datagram, const engine::UdpPeer& from); // one datagram, from wherever it comes

    // Tells a player something by itself, on every conversation that is open.
    void Push(Player& player, OpInfo record);
    // Ends a player's conversations; the client shows the reason.
    void Dismiss(Player& player, Commands reason);

    size_t Sessions() const; // that are open
    World world;

private:
    void Greet(std::string_view datagram, const engine::UdpPeer& from);
    void HandleRequest(Session& session, const std::string& bytes);
    std::string AnswerTo(Player& player, const OpInfo& request);
    void LogIn(Session& session);
    void End(Session& session, Commands reason = Commands::CmdNOP);
    void Tend();
    void Control(const engine::UdpPeer& to, Commands command);
    void Complain(const engine::UdpPeer& about, std::string_view what);

    engine::UdpSocket socket_;
    std::unordered_map<uint64_t, std::unique_ptr<Session>> sessions_; // by conversation
    std::unordered_map<uint64_t, Session*> greeted_;                  // by the first public value of their hello
    std::set<engine::UdpPeer> complained_;                            // one log line a client
    std::set<Tolvan::W5::Common::OperationCode> failed_;              // and one an operation
    uint32_t now_ = 0, heard_ = 0, tended_ = 0, saved_ = 0;
};

} // namespace server
