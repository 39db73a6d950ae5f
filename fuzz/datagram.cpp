// What arrives at the client's and at the server's socket. The input is a row of datagrams, each after its length.
#include "engine/base/Log.h"
#include "engine/object/Game.h"
#include "game/net/NetworkCenter.h"
#include "game/net/transport/Bytes.h"
#include "server/GameServer.h"

using namespace Tolvan::W5;

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static engine::Game game;
    engine::SetLogEnabled(false);
    Net::NetworkCenter client("127.0.0.1", 1, "anna");
    client.InitSocket();
    client.Handshake1();
    server::GameServer server;
    engine::UdpPeer peer;
    std::string_view rest(reinterpret_cast<const char*>(data), size);
    while (rest.size() >= 2) {
        size_t length = Net::Get<uint16_t>(rest, 0) % (Net::MaxDatagram + 2);
        std::string_view datagram = rest.substr(2, length);
        rest.remove_prefix(2 + datagram.size());
        try {
            client.Receive(datagram);
        } catch (const std::exception&) {} // thrown for keys of zero; in a session, the loop catches and counts it
        client.UpdateKCP();
        server.Receive(datagram, peer);
    }
    server.Step(1000);
    return 0;
}
