#include "server/GameServer.h"

#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/io/Codec.h"
#include "game/net/transport/Bytes.h"
#include "game/net/transport/Framing.h"
#include "game/net/wire/Codec.h"
#include "server/Operation.h"

namespace server {
using namespace Tolvan::W5;

// Milliseconds.
static constexpr uint32_t TendEvery = 5, SaveEvery = 5'000;
static constexpr uint32_t ShortTimeout = 30'000; // of one that has asked for nothing yet, or is over
static constexpr uint32_t Timeout = 180'000;     // a client that lives sends something every minute

static constexpr size_t MaxSessions = 20'000, MaxComplaints = 10'000;
static constexpr int MaxWaiting = 256; // segments that a client has not taken; it gets no further answers until then

std::string GameServer::Open(const Options& options) {
    if (std::string fault = world.Load(options.state); !fault.empty()) return fault;
    world.LoadTables(options.content);
    if (int error = socket_.Bind(options.listen, options.port))
        return "cannot listen at " + options.listen + ":" + std::to_string(options.port) + ": " +
               engine::UdpSocket::ErrorName(error);
    return "";
}

void GameServer::Close() {
    if (!world.Save()) engine::LogError("The players could not be saved.");
    sessions_.clear();
    greeted_.clear();
    socket_.Close();
}

void GameServer::Wait() const { socket_.Readable(now_ - heard_ < 1000 ? TendEvery : 50); }

void GameServer::Step(uint32_t now) {
    now_ = now;
    char buffer[Net::MaxDatagram + 1];
    for (int i = 0; i < 1000; ++i) {
        engine::UdpPeer from;
        int error = 0;
        int size = socket_.Receive(buffer, sizeof buffer, error, &from);
        if (size == 0 && (error || !socket_.Readable())) break;
        heard_ = now;
        Receive({buffer, size_t(size)}, from);
    }
    if (now - tended_ >= TendEvery) Tend();
}

// ---- datagrams

void GameServer::Receive(std::string_view datagram, const engine::UdpPeer& from) {
    if (datagram.size() < 24 || datagram.size() > Net::MaxDatagram)
        return Complain(from, "a datagram of a wrong length");
    uint64_t conversation = Net::Get<uint64_t>(datagram, 0);
    if (conversation == 0) return Greet(datagram, from);

    auto found = sessions_.find(conversation);
    if (found == sessions_.end()) return Control(from, Commands::CmdRe0); // one that has ended: start over
    Session& session = *found->second;
    if (session.over) return session.reason == Commands::CmdNOP ? void() : Control(from, session.reason);
    session.kcp.Update(now_);
    if (datagram.size() < Core::KCP::IKCP_OVERHEAD || session.kcp.Input(datagram) != 0)
        return Complain(from, "a broken segment");
    session.peer = from;
    session.heard = now_;
    for (std::string request; !session.over && session.kcp.WaitSnd() < MaxWaiting && session.Next(request);)
        HandleRequest(session, request);
}

void GameServer::Greet(std::string_view datagram, const engine::UdpPeer& from) {
    Net::Hello hello;
    hello.Read(datagram);
    if (auto twin = greeted_.find(hello.public1); twin != greeted_.end()) { // it came twice
        if (!twin->second->over && twin->second->hello == datagram) twin->second->Greet();
        return;
    }
    if (Commands reason = world.Refusal(hello.token); reason != Commands::CmdNOP) return Control(from, reason);
    if (sessions_.size() >= MaxSessions) return;

    uint64_t conversation;
    do conversation = Net::Get<uint64_t>(engine::SecureRandom(8), 0);
    while (conversation == 0 || sessions_.contains(conversation));
    try {
        auto session = std::make_unique<Session>(socket_, from, datagram, conversation);
        session->heard = now_;
        session->Greet();
        greeted_[hello.public1] = session.get();
        sessions_[conversation] = std::move(session);
    } catch (const std::exception&) { Complain(from, "a hello without keys"); }
}

void GameServer::Control(const engine::UdpPeer& to, Commands command) {
    socket_.Send(Net::ControlDatagram(uint8_t(command)), &to);
}

void GameServer::Complain(const engine::UdpPeer& about, std::string_view what) {
    if (complained_.size() < MaxComplaints && complained_.insert(about).second)
        engine::LogWarning("{0} sent {1}. Nothing more is said about this client.", about.Text(), what);
}

// ---- requests

// Not the record's own text: a script may replace that, and scripts belong to the client's thread.
static std::string NameOf(const OpInfo& request) {
    return engine::Format("{0} {1}", engine::NameOfValue(request.OpCode), request.SerialNumber);
}

void GameServer::HandleRequest(Session& session, const std::string& bytes) {
    OpInfo request;
    try {
        Common::Decode(bytes, request);
    } catch (const std::exception&) { request = {}; }
    if (request.SerialNumber == 0) return Complain(session.peer, "a request that cannot be read");

    if (!session.player) LogIn(session);
    Player& player = *session.player;
    const std::string* remembered = player.Remembered(request.SerialNumber);
    std::string answer = remembered ? *remembered : AnswerTo(player, request);
    if (!session.Send(answer, now_) && failed_.insert(request.OpCode).second)
        engine::LogError("The answer to {0} is too long to send.", NameOf(request));
}

std::string GameServer::AnswerTo(Player& player, const OpInfo& request) {
    OpInfo answer;
    auto encoded = [&](int returnCode) {
        answer.SerialNumber = request.SerialNumber;
        answer.OpCode = request.OpCode;
        answer.ReturnCode = returnCode;
        answer.Time = engine::DateTime::Now();
        return Common::Encode(answer);
    };
    std::string bytes;
    try {
        Operation operation = FindOperation(request.OpCode);
        bytes = encoded(operation ? operation(*this, player, request, answer) : ErrorCode::UnSupported);
    } catch (...) {
        if (failed_.insert(request.OpCode).second) engine::LogException(NameOf(request));
        answer = {};
        bytes = encoded(ErrorCode::ServerError);
    }
    player.Remember(request.SerialNumber, bytes);
    world.changed = true;
    return bytes;
}

// The first request makes the conversation the player's only one.
void GameServer::LogIn(Session& session) {
    session.player = &world.PlayerOf(session.token);
    for (auto& [conversation, other] : sessions_) {
        if (other.get() == &session || other->token != session.token) continue;
        if (other->peer == session.peer)
            End(*other); // an older one of the same client
        else if (other->player)
            End(*other, Commands::CmdDupLogin);
    }
}

// It stays for a while, since datagrams get lost: whoever has not heard the reason hears it again.
void GameServer::End(Session& session, Commands reason) {
    if (session.over) return;
    session.over = true;
    session.reason = reason;
    session.heard = now_;
    if (reason != Commands::CmdNOP) Control(session.peer, reason);
}

void GameServer::Push(Player& player, OpInfo record) {
    record.SerialNumber = 0;
    record.OpCode = Common::OperationCode::NOP;
    record.Time = engine::DateTime::Now();
    std::string bytes = Common::Encode(record);
    for (auto& [conversation, session] : sessions_)
        if (session->player == &player && !session->over) session->Send(bytes, now_);
}

void GameServer::Dismiss(Player& player, Commands reason) {
    for (auto& [conversation, session] : sessions_)
        if (session->player == &player) End(*session, reason);
}

size_t GameServer::Sessions() const {
    return size_t(std::ranges::count_if(sessions_, [](auto& entry) { return !entry.second->over; }));
}

void GameServer::Tend() {
    tended_ = now_;
    std::erase_if(sessions_, [&](auto& entry) {
        Session& session = *entry.second;
        if (!session.over) session.kcp.Update(now_);
        if (now_ - session.heard < (session.player && !session.over ? Timeout : ShortTimeout)) return false;
        greeted_.erase(Net::Get<uint64_t>(session.hello, 8));
        return true;
    });
    if (now_ - saved_ < SaveEvery) return;
    saved_ = now_;
    if (!world.Save()) engine::LogError("The players could not be saved.");
}

} // namespace server
