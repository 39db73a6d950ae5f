#include "server/Session.h"

#include "engine/io/Codec.h"
#include "game/net/transport/DH64.h"
#include "game/net/transport/Framing.h"

namespace server {
using namespace Tolvan::W5;
using Common::DH64;

static constexpr uint8_t Flag(Commands command) { return uint8_t(command); }
static constexpr uint8_t RequestFlags = Flag(Commands::CmdRequest) | Flag(Commands::CmdEncrypt);
static constexpr uint8_t AnswerFlags = Flag(Commands::CmdPush) | Flag(Commands::CmdEncrypt);
static constexpr size_t WorthPacking = 200;

// The client reads one datagram per frame, so it is sent no more than that.
static constexpr int FrameMilliseconds = 17;
static constexpr uint32_t MostSends = 5; // of data that isn't acknowledged
// Milliseconds. Lost data waits for up to three round trips, and after 8 seconds the client asks again anyway.
static constexpr int32_t LongestTrip = 2500;

Session::Session(engine::UdpSocket& socket, const engine::UdpPeer& from, std::string_view datagram,
                 uint64_t conversation)
    : hello(datagram), kcp(conversation, [this](std::string_view d) { socket_.Send(d, &peer); }), greeted(from),
      peer(from), socket_(socket) {
    kcp.NoDelay(1, FrameMilliseconds, 2, 1);
    kcp.WndSize(32, 256);
    kcp.LimitDatagrams(Net::SafeDatagram);
    kcp.Burst = 1;
    kcp.MostSends = MostSends;
    kcp.LongestTrip = LongestTrip;

    Net::Hello client;
    client.Read(datagram);
    token = client.token;
    Net::Welcome answer{.conversation = conversation};
    uint64_t private1, private2;
    DH64::KeyPair(private1, answer.public1);
    DH64::KeyPair(private2, answer.public2);
    key_ = Net::SessionKey(DH64::Secret(private1, client.public1), DH64::Secret(private2, client.public2));
    welcome_ = answer.Write();
}

bool Session::Fits(const std::string& record) {
    constexpr size_t around = 1024; // what packing and encryption may add
    constexpr size_t longest = 255 * (Net::SafeDatagram - Core::KCP::IKCP_OVERHEAD) - around;
    return record.size() <= longest || engine::GzipCompress(record).size() <= longest;
}

bool Session::Send(const std::string& record, uint64_t now) {
    bool pack = record.size() >= WorthPacking;
    std::string message(1, char(AnswerFlags | (pack ? Flag(Commands::CmdCompress) : 0)));
    Net::Encrypt(key_, pack ? engine::GzipCompress(record) : record, message);
    if (kcp.Send(message) != 0) return false;
    kcp.Update(uint32_t(now));
    kcp.Flush();
    return true;
}

bool Session::Next(std::string& record) {
    std::string message;
    record.clear();
    if (kcp.Recv(message) < 0) return false;
    if (!message.empty() && uint8_t(message[0]) == RequestFlags)
        Net::Decrypt(key_, std::string_view(message).substr(1), record);
    return true;
}

} // namespace server
