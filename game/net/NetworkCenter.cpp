#include "game/net/NetworkCenter.h"

#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/io/Codec.h"
#include "engine/io/ThreadPool.h"
#include "engine/script/Hook.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/transport/DH64.h"
#include "game/net/transport/KCP.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/WireCodec.h"

#include <algorithm>

namespace Tolvan::W5::Net {
using Common::DH64, Common::OperationCode;
using enum Commands;
using enum NCStatus;

// The first byte of a message: the low six bits are its command.
static constexpr uint8_t RequestFlags = uint8_t(CmdRequest) | uint8_t(CmdEncrypt);
static constexpr uint8_t CommandBits = 63;

static uint32_t Milliseconds() {
    return uint32_t((Now().ticks - DateTime::UnixEpoch + 5000) / DateTime::TicksPerMillisecond);
}

// Serial numbers continue from one session to the next within a month, so that the server can tell them apart.
static uint32_t FirstSerialNumber(DateTime now) {
    int64_t sinceMonthBegan = now.ticks - DateTime::Of(now.Year(), now.Month(), 1).ticks;
    return uint32_t(sinceMonthBegan / DateTime::TicksPerMillisecond);
}

NetworkCenter::NetworkCenter(std::string host, int port, std::string token)
    : Host(std::move(host)), Port(port), AutoID(FirstSerialNumber(DateTime::Now())), CreateAt(DateTime::Now()),
      Token(std::move(token)) {}

NetworkCenter::~NetworkCenter() = default;

// ---- the loop

Routine NetworkCenter::Run() {
    HOOK_ROUTINE(this);
    auto alive = weak_from_this().lock(); // a listener may replace the session during this pass
    while (m_Running) {
        if (State == NCStateWait) {
            co_await engine::RealSeconds(0.25f);
            continue;
        }
        if (errTimes >= ERROR_TIMEOUT) {
            State = NCStateWait;
            Report(Timeout, CmdNOP);
            continue;
        }
        if (State == NCStateInit) {
            if (Now().SecondsSince(initTime) < INIT_TIMEOUT) {
                co_await engine::RealSeconds(0.25f);
                continue;
            }
            initTime = Now();
            co_await FindHost();
            if (!m_Running) break;
            if (State == NCStateInit) InitSocket();
        }
        if (State == NCStateShutdown) break;
        if (State == NCStateOK) {
            if (Now().SecondsSince(lastReadTime) >= HEARTBEAT) {
                if (loginDue)
                    ProtocolGame_SendRequest::Login(*this);
                else
                    ProtocolGame_SendRequest::Ping(*this);
                lastReadTime = Now();
            }
            SendRequest();
        }
        if (State == NCStateHandshake2 && Now().SecondsSince(initTime) > INIT_TIMEOUT) {
            // Connecting succeeds even if nobody listens at the address, so the next one is tried after a silence.
            std::ranges::rotate(lines, lines.begin() + 1);
            State = NCStateHandshake1;
            ++errTimes;
            continue;
        }
        if (State == NCStateHandshake1) {
            if (kcp) {
                State = NCStateOK;
            } else {
                initTime = Now();
                Handshake1();
            }
        }
        Poll();
        UpdateKCP();
        co_await engine::NextFrame();
    }
    lines.clear();
}

void NetworkCenter::WakeUp() {
    HOOK(this);
    State = NCStateInit;
    errTimes = 0;
    // If nothing has been heard in this conversation since the last `WakeUp`, its key is that of an older hello, or the
    // server has silently forgotten it. If the host has several addresses, a hello finds the one that answers now.
    if (!std::exchange(kcpHeard, false) || hasMoreAddresses) kcp = nullptr;
    initTime = lastReadTime = {};
    for (auto& request : Queue) request->Reset();
    Log(CmdNOP, "WakeUp!");
}

void NetworkCenter::ManualClose() {
    HOOK(this);
    lines.clear();
    m_Running = false;
    Report(Closed, CmdNOP);
}

void NetworkCenter::Reopen() {
    HOOK(this);
    m_Running = true;
    State = NCStateInit;
}

bool NetworkCenter::IsCached() const {
    HOOK_RETURN(this);
    return m_Running && State != NCStateShutdown && (State != NCStateOK || !Queue.empty());
}

// False from `WakeUp` until the server is heard again: the player waits for that, even if only a heartbeat is queued.
bool NetworkCenter::OnlyPings() const {
    HOOK_RETURN(this);
    if (State != NCStateOK || !kcpHeard || Queue.size() != 1) return false;
    const Request& only = *Queue.front();
    return only.Req->OpCode == OperationCode::Ping && Now().SecondsSince(only.CreateAt) < only.Timeout;
}

void NetworkCenter::Report(NCStatus status, Commands command, engine::Value object) {
    try {
        OnStatusChanged(status, command, std::move(object));
    } catch (...) { engine::LogException("NetworkCenter.OnStatusChanged"); }
}

void NetworkCenter::LogError(Commands command) {
    HOOK(this, command);
    try {
        throw;
    } catch (const std::exception& error) {
        Report(NCStatus::Log, command, engine::Value::Of(NCError{error.what()}));
    } catch (...) { Report(NCStatus::Log, command, engine::Value::Of(NCError{"unknown error"})); }
}

// Called when the socket has become useless. Lets the loop open a new one, unless the session has given up or was
// closed, or has another address to try first.
void NetworkCenter::ConnectionLost() {
    const bool asksElsewhere = State == NCStateHandshake2 && lines.size() > 1;
    if (State != NCStateWait && State != NCStateShutdown && !asksElsewhere) State = NCStateInit;
}

void NetworkCenter::Close(Commands command) {
    HOOK(this, command);
    State = NCStateShutdown;
    Report(Closed, command, command);
}

// ---- socket and handshake

// A silent name server blocks its caller for many seconds, so it isn't asked on this thread. A session that is opened
// again meanwhile waits for the same answer: several lookups would take all threads from the loading.
Routine NetworkCenter::FindHost() {
    if (engine::UdpSocket::IsAddress(Host)) co_return;
    if (!lookup || lookup->host != Host) {
        lookup = std::make_shared<Lookup>(Host);
        lookup->job = engine::RunJob([found = lookup] { found->addresses = engine::UdpSocket::Resolve(found->host); });
    }
    co_await engine::Until([asked = lookup] { return asked->job.Done(); });
}

void NetworkCenter::InitSocket() {
    HOOK(this);
    lines.clear();
    bool literal = engine::UdpSocket::IsAddress(Host);
    const auto found = std::exchange(lookup, nullptr);
    for (auto& address : literal ? std::vector{Host} : found ? found->addresses : engine::UdpSocket::Resolve(Host)) {
        Line line{.address = address};
        if (int error = line.socket.Connect(address, Port))
            Log(CmdNOP, engine::UdpSocket::ErrorName(error));
        else
            lines.push_back(std::move(line));
    }
    if (lines.empty()) return Log(CmdNOP, engine::Format("Permission Denied or Host Error ( {0} )", Host));
    hasMoreAddresses = lines.size() > 1;
    if (auto known = std::ranges::find(lines, heardFrom, &Line::address); known != lines.end())
        std::iter_swap(lines.begin(), known);
    if (!literal) engine::LogInfo("{0}", lines.front().address);
    State = NCStateHandshake1;
}

void NetworkCenter::Handshake1() {
    HOOK(this);
    if (lines.empty()) return ConnectionLost();
    Hello hello{.token = Token};
    Keys& keys = lines.front().hellos.emplace_back();
    DH64::KeyPair(keys.private1, hello.public1);
    DH64::KeyPair(keys.private2, hello.public2);
    keys.public1 = hello.public1;
    State = NCStateHandshake2;
    Send(hello.Write());
}

// Datagrams can be duplicated and delayed. A repeated reply, or one to another hello, must not end a conversation that
// works.
void NetworkCenter::Handshake2(std::string_view datagram) {
    HOOK(this, datagram);
    Welcome welcome;
    if (!welcome.Read(datagram) || lines.empty() || lines.front().hellos.empty()) return;
    const auto& hellos = lines.front().hellos;
    const auto named = std::ranges::find_if(hellos, [&](const Keys& its) { return welcome.Answers(its.public1); });
    const bool isNamed = named != hellos.end();
    if (kcp && (kcpHeard || isNamed || datagram.substr(0, Welcome::Size) == lastReply)) return;

    const Keys& keys = isNamed ? *named : hellos.back();
    key = SessionKey(DH64::Secret(keys.private1, welcome.public1), DH64::Secret(keys.private2, welcome.public2));
    kcp = std::make_unique<Core::KCP>(welcome.conversation, [this](std::string_view d) { Send(d); });
    kcp->NoDelay(1, 200, 2, 1);
    kcp->WndSize(32, 256);
    kcp->LimitDatagrams(SafeDatagram);
    kcpHeard = false;
    lastReply = datagram.substr(0, Welcome::Size);
    lines.resize(1);
    State = NCStateOK;
    Report(Connected, CmdHandshake1);
    ProtocolGame_SendRequest::Login(*this);
}

void NetworkCenter::Send(std::string_view datagram) {
    HOOK(this, datagram);
    if (lines.empty()) return ConnectionLost();
    if (datagram.empty()) return;
    if (int error = lines.front().socket.Send(datagram)) {
        ConnectionLost();
        ++errTimes;
        Log(CmdNOP, engine::UdpSocket::ErrorName(error));
    }
}

void NetworkCenter::Poll() {
    HOOK(this);
    try {
        if (lines.empty()) throw std::runtime_error("The session has no socket.");
        // An answer may come when the next address is already being tried.
        const auto line = std::ranges::find_if(lines, [](const Line& one) { return one.socket.Readable(); });
        if (line == lines.end()) return;
        std::iter_swap(lines.begin(), line);
        int error = 0;
        int size = lines.front().socket.Receive(buffer.data(), buffer.size(), error);
        if (error) {
            ConnectionLost();
            ++errTimes;
            Log(CmdNOP, "recv error!" + engine::UdpSocket::ErrorName(error));
        }
        if (size <= 0) return;
        heardFrom = lines.front().address;
        Receive({buffer.data(), size_t(size)});
    } catch (...) {
        ++errTimes;
        LogError(CmdNOP);
    }
}

void NetworkCenter::Receive(std::string_view datagram) {
    HOOK(this, datagram);
    if (!IsControl(datagram)) {
        if (kcp) kcp->Input(datagram);
        return;
    }
    uint8_t command = uint8_t(datagram[8]);
    if (!engine::IsListed<Commands>(command)) {
        Log(CmdError, engine::Format("ERROR Commands: {0}", command));
    } else if (Commands(command) == CmdHandshake1) {
        Handshake2(datagram);
    } else if (Commands(command) == CmdRe0) {
        State = NCStateInit;
        kcp = nullptr;
    } else {
        Close(Commands(command));
    }
}

// ---- messages

void NetworkCenter::UpdateKCP() {
    HOOK(this);
    if (!kcp) return;
    kcp->Update(Milliseconds());
    if (kcp->PeekSize() < 0) return;
    netStream.clear();
    if (kcp->Recv(netStream) > 0) HandleMessage(netStream);
}

void NetworkCenter::HandleMessage(std::string_view message) {
    HOOK(this, message);
    uint8_t flags = uint8_t(message[0]);
    message.remove_prefix(1);
    objStream.clear();
    if (!(flags & uint8_t(CmdEncrypt)))
        objStream = message;
    else if (!DecryptUnSafe(message, objStream))
        return Log(Commands(flags), "数据解密失败!");
    if (flags & uint8_t(CmdCompress) && !Decompress(objStream)) return Log(Commands(flags), "数据解压失败!");

    Commands command = Commands(flags & CommandBits);
    try {
        switch (command) {
        case CmdPush: HandleResponse(command, objStream); break;
        case CmdError:
        case CmdServerError:
        case CmdUnSupportedOP: Log(command, std::string(engine::NameOfValue(command))); break;
        case CmdRe0: // a new socket, but the same conversation and key
            State = NCStateInit;
            Log(command, std::string(engine::NameOfValue(command)));
            break;
        default: Close(command);
        }
        kcpHeard = true;
    } catch (...) { LogError(Commands(flags)); }
}

bool NetworkCenter::EncryptUnSafe(std::string_view plain, std::string& message) {
    HOOK_RETURN(this, plain, engine::hook::Out(message));
    if (Encrypt(key, plain, message)) return true;
    Report(NCStatus::Log, CmdEncrypt, engine::Value::Of(NCError{"The session has no key to encrypt with."}));
    return false;
}

bool NetworkCenter::DecryptUnSafe(std::string_view body, std::string& plain) {
    HOOK_RETURN(this, body, engine::hook::Out(plain));
    if (Decrypt(key, body, plain)) return true;
    Report(NCStatus::Log, CmdEncrypt,
           engine::Value::Of(NCError{"The message was not encrypted with this session's key."}));
    return false;
}

bool NetworkCenter::Decompress(std::string& body) {
    HOOK_RETURN(this, engine::hook::Out(body));
    std::string plain;
    if (engine::GzipDecompress(body, MaxMessage, plain)) {
        body.swap(plain);
        return true;
    }
    Report(NCStatus::Log, CmdCompress,
           engine::Value::Of(NCError{"The message is not valid gzip data, or is too long."}));
    return false;
}

// ---- requests

Ptr<Request> NetworkCenter::Send(Ptr<OpInfo> record) {
    HOOK_RETURN(this, record);
    if (!record) return {};
    if (std::ranges::any_of(Queue, [&](auto& queued) { return queued->Req->OpCode == record->OpCode; })) {
        Log(CmdNOP, "Dup Request: " + record->ToString());
        return {};
    }
    if (AutoID == 0) ++AutoID; // the server's own messages have 0
    record->SerialNumber = AutoID++;
    record->Time = CreateAt;
    return Queue.emplace_back(std::make_shared<Request>(Commands(RequestFlags), std::move(record)));
}

void NetworkCenter::SendRequest() {
    HOOK(this);
    while (Queue.size() > 1 && Queue.front()->Req->OpCode == OperationCode::Ping) Queue.pop_front();
    if (Queue.empty()) return;
    Ptr<Request> head = Queue.front();
    if (!head->IsTimeout()) return;
    if (head->IsRetryTimeout()) {
        State = NCStateWait;
        Log(CmdNOP, "LAZY: " + head->ToString());
        Report(Timeout, CmdNOP);
        return;
    }
    head->SetSendTime();
    netStream.assign(1, char(head->RequestCommand));
    try {
        if (!EncryptUnSafe(Encode(*head->Req), netStream)) return Log(CmdEncrypt, "加密失败！");
    } catch (...) { return LogError(CmdEncrypt); } // a record that can't be encoded, for example from a script
    if (kcp) kcp->Send(netStream);
}

void NetworkCenter::HandleResponse(Commands command, std::string_view payload) {
    HOOK(this, command, payload);
    auto record = engine::New<OpInfo>();
    Common::Decode(payload, *record);
    kcpHeard = true;
    Report(NCStatus::Log, command, record);
    if (record->SerialNumber == 0) return Merge(record);
    if (Queue.empty() || Queue.front()->Id != record->SerialNumber) return;
    Ptr<Request> request = Queue.front();
    Merge(record);
    request->SetResponse(command, record);
    std::erase(Queue, request);
    lastReadTime = Now();
    if (request->Req->OpCode == OperationCode::Login) {
        const bool isRefused = record->ReturnCode != 0;
        if (std::exchange(loginDue, loggedIn && isRefused) && isRefused) return; // the player knows of it already
        loggedIn |= !isRefused;
    }
    Report(Response, CmdNOP, request);
}

} // namespace Tolvan::W5::Net
