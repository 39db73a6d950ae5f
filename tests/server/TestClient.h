// A minimal client: it speaks to the server from a test's own loop, and records what it hears.
#pragma once
#include "engine/io/Codec.h"
#include "engine/io/UdpSocket.h"
#include "game/net/transport/DH64.h"
#include "game/net/transport/Framing.h"
#include "game/net/transport/KCP.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/WireCodec.h"

#include <deque>
#include <memory>

class TestClient {
public:
    using OpInfo = Tolvan::W5::Common::OpInfo;
    using OperationCode = Tolvan::W5::Common::OperationCode;
    using KCP = Tolvan::W5::Core::KCP;
    using DH64 = Tolvan::W5::Common::DH64;

    TestClient(int port, std::string token) : port_(port), token_(std::move(token)) {
        MoveToNewPort();
        SayHello();
    }

    void MoveToNewPort() { socket.Connect("127.0.0.1", port_); }
    void SayHello() {
        Tolvan::W5::Net::Hello message{.token = token_};
        DH64::KeyPair(private1_, message.public1);
        DH64::KeyPair(private2_, message.public2);
        hello = message.Write();
        socket.Send(hello);
    }

    void Send(const OpInfo& request) {
        std::string message(1, char(131));
        Tolvan::W5::Net::Encrypt(key_, Encode(request), message);
        kcp->Send(message);
    }
    void Ask(uint32_t serial, OperationCode code) { Send({.SerialNumber = serial, .OpCode = code}); }

    void Step(uint32_t now) {
        char buffer[1400];
        int error = 0;
        while (int size = socket.Receive(buffer, sizeof buffer, error)) Receive({buffer, size_t(size)});
        if (!kcp) return;
        kcp->Update(now);
        for (std::string message; kcp->Recv(message) >= 0; message.clear()) {
            flags.push_back(uint8_t(message[0]));
            std::string packed, body;
            if (!Tolvan::W5::Net::Decrypt(key_, std::string_view(message).substr(1), packed)) continue;
            if (!(flags.back() & 64))
                body = packed;
            else
                engine::GzipDecompress(packed, 16 << 20, body);
            Tolvan::W5::Common::Decode(body, heard.emplace_back());
        }
    }

    engine::UdpSocket socket;
    std::unique_ptr<KCP> kcp; // null until the server has answered the hello
    std::string hello, welcome;
    int closed = -1; // the last control command
    std::deque<OpInfo> heard;
    std::vector<int> flags;

private:
    void Receive(std::string_view datagram) {
        Tolvan::W5::Net::Welcome answer;
        if (answer.Read(datagram)) {
            welcome = datagram;
            key_ = Tolvan::W5::Net::SessionKey(DH64::Secret(private1_, answer.public1),
                                               DH64::Secret(private2_, answer.public2));
            kcp = std::make_unique<KCP>(answer.conversation, [this](std::string_view d) { socket.Send(d); });
            kcp->NoDelay(1, 200, 2, 1);
            kcp->WndSize(32, 256);
        } else if (Tolvan::W5::Net::IsControl(datagram)) {
            closed = datagram[8];
        } else if (kcp) {
            kcp->Input(datagram);
        }
    }

    int port_;
    std::string token_, key_;
    uint64_t private1_ = 0, private2_ = 0;
};
