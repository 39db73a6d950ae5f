// Segments of a conversation that the server has opened. The input is a row of datagrams, each after its length; their
// first 8 bytes are the conversation's.
#include "game/net/transport/Bytes.h"
#include "game/net/transport/Framing.h"
#include "server/Session.h"

#include <cstdlib>

using namespace Tolvan::W5;

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    engine::UdpSocket none;
    server::Session session(none, {}, Net::Hello{3, 5, "anna"}.Write(), 7);
    std::string_view rest(reinterpret_cast<const char*>(data), size);
    std::string datagram, record;
    for (uint32_t now = 0; rest.size() >= 2; now += 100) {
        size_t length = Net::Get<uint16_t>(rest, 0) % Net::MaxDatagram;
        datagram.clear();
        Net::Put(datagram, uint64_t(7));
        datagram += rest.substr(2, length);
        rest.remove_prefix(std::min(rest.size(), 2 + length));
        session.kcp.Update(now);
        session.kcp.Input(datagram);
        int next = session.kcp.PeekSize();
        if (next > 255 * 1400) std::abort();
        if (session.Next(record) != (next >= 0)) std::abort();
        session.Send("answer", now);
    }
    return 0;
}
