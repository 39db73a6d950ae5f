// The stand-in game server: talks to many clients over one UDP socket and answers their requests from the players'
// records. It does nothing between two steps. Its owner steps it, on a thread (`Server`) or in a test's own loop.
//
// A hello opens a conversation under a new number and names the player by its token. From then on that number alone
// identifies the client, whatever address it comes from.
//
// Nothing is sent before it is saved: the answers and pushes of a step wait for the step's one commit.
#pragma once
#include "server/HostLog.h"
#include "server/Households.h"
#include "server/Inbox.h"
#include "server/ServerOptions.h"
#include "server/Session.h"
#include "server/World.h"

#include <functional>
#include <memory>
#include <unordered_map>
#include <unordered_set>

namespace server {

class GameServer {
public:
    // Opens the socket and reads the players. Returns an empty text, or what went wrong.
    std::string Open(const ServerOptions& options);
    void Close(); // keeps the players
    int Port() const { return socket_.Port(); }

    // Starts a thread that receives whatever arrives, so that nothing is lost during a step.
    void StartInbox() { inbox_.StartThread(); }
    // Waits until something arrives or the next step is due. Other threads may have the server meanwhile.
    void Wait();
    // Takes what has arrived, answers it and sends what is due. The clock counts milliseconds from any origin.
    void Step(uint64_t now);
    void Receive(std::string_view datagram, const engine::UdpPeer& from); // one datagram, from wherever it comes

    // Does a piece of work completely or not at all: if it throws, nothing has changed and nobody hears of it.
    void Do(const std::function<void()>& work);
    // Saves what has changed and sends what waited for that. False when it cannot: then nothing has changed, the
    // requests are refused and the pushes dropped. Every step ends with it.
    bool Commit();
    // The word with which requests are refused if `Commit` fails. On the player's own machine it names a full disk.
    int WhyNotSaved() const;
    bool IsOwn() const { return own_; } // whether it runs inside the client of its only player

    // Sends a player news without a request, with the next commit. What isn't acknowledged is sent again at the start
    // of the player's next conversation.
    void Push(const Player& player, OpInfo record);
    // Tells the player's friends how the player looks now. Each friend hears of all such changes at most once a second,
    // so that they hold up nobody's answers.
    void LooksDifferent(const Player& player);
    // Ends a player's conversations with the next commit; the client shows the reason.
    void Dismiss(const Player& player, Commands reason);

    // The player that a login leads to, made if there is none; null if that address has made too many. A new one counts
    // as passing by until it does more than log in.
    Player* LetIn(const std::string& key, const std::string& address);
    bool TakesNewcomers(const std::string& address); // whether that address may make a new player now
    // Notes a wrong secret for an account that knows neither this address nor the device. After many of them no such
    // secret is checked, or one stranger could try a common password on all accounts.
    void NoteGuess(const std::string& address) { guesses_.Pass(HouseholdOf(address), now_); }
    bool TakesGuesses(const std::string& address) const;

    size_t Sessions() const;                      // how many are open
    size_t Buffered() const { return buffered_; } // bytes that all conversations hold, in both directions
    World world;

    struct Limits {
        size_t sessions = 20'000;
        size_t request = 64 << 10;  // bytes of one conversation that wait for an answer
        size_t buffered = 48 << 20; // bytes of all conversations
        size_t newcomers = 300;     // players that one address may make at once, such as a school; then one a second
        size_t settlers = 10'000;   // players that it may make in all at that pace; then one a minute
        size_t guesses = 300;       // wrong secrets from one address at once, such as a school; then one a minute
    } limits;

private:
    struct Letter { // an answer or a push that waits for the commit
        uint64_t conversation = 0;
        std::string record;
        uint32_t serial = 0; // 0 for a push
        Tolvan::W5::Common::OperationCode code{};
        Commands ends = Commands::CmdNOP; // why it ends the conversation, if it does so in place of a record
    };

    void Greet(std::string_view datagram, const engine::UdpPeer& from);
    void Queue(Session& session);
    void AnswerInTurns();
    void HandleRequest(Session& session, const std::string& bytes);
    std::string AnswerTo(Player& player, const OpInfo& request);
    std::string Encoded(OpInfo& answer, uint32_t serial, Tolvan::W5::Common::OperationCode code, int returnCode) const;
    void LogIn(Session& session, const Ptr<Player>& player);
    void TellUntold(const Session& session);
    void NoteWhatIsTold(const Session& session);
    Session* Playing(const Player& player) const; // the player's open conversation; null if there is none
    void Mind(Session& session);
    void MakeRoom();
    void Forget(Session& session);
    void SeeOff(const std::string& key);
    void End(Session& session, Commands reason = Commands::CmdNOP);
    void Flush();
    void Tend();
    void Control(const engine::UdpPeer& to, Commands command);

    engine::UdpSocket socket_;
    Inbox inbox_{socket_};
    std::unordered_map<uint64_t, std::unique_ptr<Session>> sessions_; // by conversation
    std::unordered_map<uint64_t, Session*> greeted_;                  // by the first public value of their hello
    std::map<uint64_t, Session*> silent_;                             // those without a request yet, by their place
    std::unordered_set<Session*> busy_;                               // those that may have something to send
    // The sessions of each player who is here or was lately, by the player's key; the newest last.
    std::unordered_map<std::string, std::vector<Session*>> playing_;
    std::map<std::string, uint64_t> expected_;       // by key: when players who pass by have logged in
    Queues<std::string> asking_;                     // households, once for each conversation with a request
    std::map<std::string, Queues<uint64_t>> theirs_; // of each household: its conversations with a request, by player
    std::vector<Letter> letters_;
    size_t lettersDone_ = 0; // how many letters are from earlier pieces of work
    // For each household that has used up its `limits`:
    Gate newcomers_{1000};  // a new player each second
    Gate settlers_{60'000}; // but in the long run only one each minute
    Gate guesses_{60'000};  // a wrong password each minute
    HostLog log_;
    uint64_t now_ = 0, flushed_ = 0, tended_ = 0;
    int pause_ = 0; // milliseconds that `Wait` may take
    uint64_t hellos_ = 0;
    size_t buffered_ = 0;
    bool own_ = false; // see ServerOptions
};

} // namespace server
