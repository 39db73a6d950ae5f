// One UDP socket. A client connects it to a server; a server binds it and talks to many peers. Receiving never blocks.
// Errors are the system's numbers (errno); 0 is none.
#pragma once
#include <array>
#include <compare>
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct UdpPeer { // an address with its port; usable as a key
    std::array<uint8_t, 28> bytes{};
    uint32_t size = 0;
    std::array<uint8_t, 40> own{}; // the address of this machine that it has written to, in the system's format
    uint32_t ownSize = 0;

    std::string Text() const; // "127.0.0.1:7000", "[::1]:7000"
    std::string Host() const; // the same without the port: "127.0.0.1", "::1"
    auto operator<=>(const UdpPeer&) const = default;
};

class UdpSocket {
public:
    UdpSocket() = default;
    ~UdpSocket() { Close(); }
    UdpSocket(UdpSocket&& other) noexcept : socket_(other.socket_) { other.socket_ = -1; }
    UdpSocket& operator=(UdpSocket&& other) noexcept;

    static bool IsAddress(std::string_view host); // a literal v4 or v6 address, not a name
    // The addresses of a name in the order to try them; empty when it is unknown. Blocks while it asks the network.
    static std::vector<std::string> Resolve(const std::string& host);
    static std::string ErrorName(int error); // "ECONNREFUSED"

    int Connect(const std::string& address, int port); // a literal address; closes what was open before
    int Bind(const std::string& address, int port);    // port 0 takes any free one
    void Close();
    bool IsOpen() const { return socket_ >= 0; }
    int Port() const; // the local port

    // Whether a datagram or an error waits to be received, now or within `wait` milliseconds; -1 waits without end.
    bool Readable(int wait = 0) const;
    // Wakes every thread that waits in `Readable`, which returns at once from then on.
    void StopWaiting();
    // Takes one datagram and returns its size, at most `capacity`; 0 with error 0 if none has arrived.
    int Receive(void* buffer, size_t capacity, int& error, UdpPeer* from = nullptr);
    // Sends all of `bytes` as one datagram. Only a bound socket needs `to`. A peer that has written gets its reply from
    // the address that it wrote to, as it would ignore any other.
    int Send(std::string_view bytes, const UdpPeer* to = nullptr);

    // For tests: drops everything that this process's connected sockets send, or its bound ones.
    static void Lose(bool ofClients, bool ofServers);

private:
    int Open(const std::string& address, int port, bool bind);
    int socket_ = -1;
};

} // namespace engine
