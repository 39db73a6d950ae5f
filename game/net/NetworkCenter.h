// One session with the game server. It opens the socket, agrees on a key, sends the queued requests one after the
// other, matches the answers, keeps the connection alive, and gives up after too many errors until it is woken up. It
// reports everything through one event, and throws nothing at its owner.
//
// The owner starts `Run` on itself. It handles at most one datagram and one message per frame.
#pragma once
#include "engine/base/Action.h"
#include "engine/base/Enumeration.h"
#include "engine/base/Value.h"
#include "engine/io/ThreadPool.h"
#include "engine/io/UdpSocket.h"
#include "game/net/Request.h"
#include "game/net/transport/Framing.h"

#include <array>
#include <deque>
#include <memory>

namespace Tolvan::W5::Core {
class KCP;
}

namespace Tolvan::W5::Net {

ENUMERATION(NCStatus, int, Connected = 0, Closed = 1, Response = 2, Log = 3, Error = 4, Timeout = 5);

struct NCError { // an error that was caught
    std::string text;
};
class NetworkCenter : public engine::Object, public std::enable_shared_from_this<NetworkCenter> {
public:
    NetworkCenter(std::string host, int port, std::string token);
    ~NetworkCenter() override;

    static constexpr int NCStateInit = 0;       // no usable socket: open one, at most once every 2 seconds
    static constexpr int NCStateHandshake1 = 1; // socket open: say hello, or continue the existing conversation
    static constexpr int NCStateHandshake2 = 2; // waiting for the server's half of the keys
    static constexpr int NCStateOK = 3;
    static constexpr int NCStateWait = 4;     // given up until `WakeUp`
    static constexpr int NCStateShutdown = 5; // closed by the server, which ends the loop

    static constexpr int ERROR_TIMEOUT = 16;  // errors before it gives up
    static constexpr double INIT_TIMEOUT = 2; // seconds between attempts
    static constexpr double HEARTBEAT = 60;   // seconds without an answer until one is sent

    // The last argument is what the report is about: a text, an NCError, the closing command, a received record, or a
    // finished request.
    engine::Signal<NCStatus, Commands, engine::Value> OnStatusChanged;
    // Merges every record from the server into the player's data, before anybody else sees it. If it throws, the
    // request counts as unanswered, and is sent again.
    engine::Action<Ptr<OpInfo>> Merge;

    Routine Run();
    void WakeUp();
    void ManualClose();
    void Reopen();          // lets a closed session run again, with its queue, conversation and key
    bool IsCached() const;  // busy: connecting, or a request waits
    bool OnlyPings() const; // only a heartbeat is under way, and it isn't late

    // Queues a request and returns it; null while another one with the same code is queued.
    Ptr<Request> Send(Ptr<OpInfo> record);

    std::string Host;
    int Port;
    int State = NCStateInit;
    int errTimes = 0;
    uint32_t AutoID; // the next serial number
    std::deque<Ptr<Request>> Queue;

    // The steps of the loop.
    void InitSocket();
    void Handshake1();
    void Handshake2(std::string_view datagram);
    void SendRequest();
    void Poll();
    void Receive(std::string_view datagram);
    void UpdateKCP();
    void HandleMessage(std::string_view message);
    void HandleResponse(Commands command, std::string_view payload);
    void Send(std::string_view datagram);

    bool EncryptUnSafe(std::string_view plain, std::string& message);
    bool DecryptUnSafe(std::string_view body, std::string& plain);
    bool Decompress(std::string& body);

private:
    void Report(NCStatus status, Commands command, engine::Value object = {});
    void Log(Commands command, std::string text) { Report(NCStatus::Log, command, std::move(text)); }
    void LogError(Commands command); // the exception being handled
    Routine FindHost();
    void ConnectionLost();
    void Close(Commands command);

    bool m_Running = true;
    DateTime CreateAt, initTime, lastReadTime{DateTime::MaxTicks};

    struct Keys { // of one hello
        uint64_t public1 = 0, private1 = 0, private2 = 0;
    };
    struct Line { // to one of the host's addresses
        std::string address;
        engine::UdpSocket socket;
        std::vector<Keys> hellos; // the keys of each hello that was sent there
    };
    std::vector<Line> lines; // the first one is in use; the others are open until the server has answered
    std::string heardFrom;   // the last address that sent something
    bool hasMoreAddresses = false;

    std::unique_ptr<Core::KCP> kcp;
    bool kcpHeard = false; // a message of this conversation was read, since the last `WakeUp`
    bool loggedIn = false; // a login has succeeded
    bool loginDue = false; // a later login was refused: the player's data may be out of date
    std::string Token, key;
    std::array<char, MaxDatagram> buffer{};
    std::string lastReply; // the server's half of the keys that was accepted last
    std::string netStream, objStream;

    struct Lookup { // finds the host's addresses for the next socket
        std::string host;
        std::vector<std::string> addresses;
        engine::Job job;
    };
    std::shared_ptr<Lookup> lookup;
};

} // namespace Tolvan::W5::Net
