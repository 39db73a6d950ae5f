#include "app/LastingPort.h"

#include <arpa/inet.h>
#include <random>
#include <sys/socket.h>
#include <unistd.h>
#include <utility>

// Below the ports that the system hands out.
static constexpr int First = 10'000, Count = 20'000;

static int Bind(int kind, uint32_t address, int port) {
    sockaddr_in at{.sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = {htonl(address)}};
    const int socket = ::socket(AF_INET, kind | SOCK_CLOEXEC, 0);
    if (socket < 0 || ::bind(socket, reinterpret_cast<sockaddr*>(&at), sizeof at) == 0) return socket;
    ::close(socket);
    return -1;
}

static bool IsFree(int port) {
    for (const int kind : {SOCK_DGRAM, SOCK_STREAM}) {
        const int socket = Bind(kind, INADDR_LOOPBACK, port);
        if (socket < 0) return false;
        ::close(socket);
    }
    return true;
}

LastingPort::LastingPort() : LastingPort(First + int(std::random_device()() % Count)) {}

// Claims the port with a socket at 127.0.0.2, where it is in no server's way.
LastingPort::LastingPort(int first) {
    for (int tried = 0; tried < Count; ++tried) {
        const int port = First + (first - First + tried) % Count;
        claim_ = Bind(SOCK_DGRAM, INADDR_LOOPBACK + 1, port);
        if (claim_ >= 0 && IsFree(port)) {
            number_ = port;
            return;
        }
        if (claim_ >= 0) ::close(std::exchange(claim_, -1));
    }
}

LastingPort::~LastingPort() {
    if (claim_ >= 0) ::close(claim_);
}
