#include "engine/io/UdpSocket.h"

#include <arpa/inet.h>
#include <atomic>
#include <cerrno>
#include <cstring>
#include <memory>
#include <netdb.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>
#include <utility>

namespace engine {

using Addresses = std::unique_ptr<addrinfo, void (*)(addrinfo*)>;

static Addresses Look(const std::string& host, int port, int flags) {
    addrinfo wanted{}, *found = nullptr;
    wanted.ai_socktype = SOCK_DGRAM;
    wanted.ai_flags = flags | AI_NUMERICSERV;
    bool good = !host.empty() && getaddrinfo(host.c_str(), std::to_string(port).c_str(), &wanted, &found) == 0;
    return {good ? found : nullptr, [](addrinfo* a) {
                if (a) freeaddrinfo(a);
            }};
}

static std::string Numeric(const void* address, socklen_t size, std::string* port = nullptr) {
    char host[NI_MAXHOST] = "", service[NI_MAXSERV] = "";
    getnameinfo(static_cast<const sockaddr*>(address), size, host, sizeof host, service, sizeof service,
                NI_NUMERICHOST | NI_NUMERICSERV);
    if (port) *port = service;
    return host;
}

std::string UdpPeer::Text() const {
    std::string port, host = Numeric(bytes.data(), size, &port);
    return (host.find(':') == std::string::npos ? host : "[" + host + "]") + ":" + port;
}

std::string UdpPeer::Host() const { return Numeric(bytes.data(), size); }

UdpSocket& UdpSocket::operator=(UdpSocket&& other) noexcept {
    std::swap(socket_, other.socket_);
    if (this != &other) other.Close();
    return *this;
}

bool UdpSocket::IsAddress(std::string_view host) { return bool(Look(std::string(host), 0, AI_NUMERICHOST)); }

std::vector<std::string> UdpSocket::Resolve(const std::string& host) {
    std::vector<std::string> result;
    Addresses found = Look(host, 0, 0);
    for (addrinfo* a = found.get(); a; a = a->ai_next) result.push_back(Numeric(a->ai_addr, a->ai_addrlen));
    return result;
}

std::string UdpSocket::ErrorName(int error) {
    const char* name = strerrorname_np(error);
    return name ? name : std::to_string(error);
}

int UdpSocket::Open(const std::string& address, int port, bool toBind) {
    Close();
    if (port < 0 || port > 65535) return EINVAL;
    Addresses to = Look(address, port, AI_NUMERICHOST);
    if (!to) return EINVAL;
    socket_ = ::socket(to->ai_family, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    if (socket_ < 0) return errno;
    const int room = 4 << 20; // bytes, for datagrams that arrive while the server is busy; the system may give less
    if (toBind) ::setsockopt(socket_, SOL_SOCKET, SO_RCVBUF, &room, sizeof room);
    const int on = 1, off = 0; // a bound socket may have several addresses
    if (toBind && to->ai_family == AF_INET6) {
        ::setsockopt(socket_, IPPROTO_IPV6, IPV6_RECVPKTINFO, &on, sizeof on);
        ::setsockopt(socket_, IPPROTO_IPV6, IPV6_V6ONLY, &off, sizeof off); // so "::" includes IPv4 on every machine
    } else if (toBind) {
        ::setsockopt(socket_, IPPROTO_IP, IP_PKTINFO, &on, sizeof on);
    }
    if ((toBind ? ::bind : ::connect)(socket_, to->ai_addr, to->ai_addrlen) == 0) return 0;
    int error = errno;
    Close();
    return error;
}

int UdpSocket::Connect(const std::string& address, int port) { return Open(address, port, false); }
int UdpSocket::Bind(const std::string& address, int port) { return Open(address, port, true); }

void UdpSocket::Close() {
    if (socket_ >= 0) ::close(std::exchange(socket_, -1));
}

int UdpSocket::Port() const {
    sockaddr_storage own{};
    socklen_t size = sizeof own;
    if (getsockname(socket_, reinterpret_cast<sockaddr*>(&own), &size) != 0) return 0;
    return ntohs(own.ss_family == AF_INET6 ? reinterpret_cast<sockaddr_in6&>(own).sin6_port
                                           : reinterpret_cast<sockaddr_in&>(own).sin_port);
}

bool UdpSocket::Readable(int wait) const {
    pollfd test{socket_, POLLIN, 0};
    return socket_ >= 0 && ::poll(&test, 1, wait) > 0;
}

// It fails for a socket that isn't connected, but Linux wakes the threads all the same.
void UdpSocket::StopWaiting() { ::shutdown(socket_, SHUT_RD); }

// The system chooses the route back, which may differ from the one that a datagram came by. Only link-local addresses
// need the interface.
static void ForgetInterface(msghdr& message) {
    cmsghdr* note = CMSG_FIRSTHDR(&message);
    if (!note) return;
    if (note->cmsg_level == IPPROTO_IP)
        reinterpret_cast<in_pktinfo*>(CMSG_DATA(note))->ipi_ifindex = 0;
    else if (auto* own = reinterpret_cast<in6_pktinfo*>(CMSG_DATA(note)); !IN6_IS_ADDR_LINKLOCAL(&own->ipi6_addr))
        own->ipi6_ifindex = 0;
}

int UdpSocket::Receive(void* buffer, size_t capacity, int& error, UdpPeer* from) {
    sockaddr_storage sender{};
    alignas(cmsghdr) std::array<uint8_t, sizeof(UdpPeer::own)> own{};
    iovec part{buffer, capacity};
    msghdr message{};
    ssize_t count;
    do {
        message = {&sender, sizeof sender, &part, 1, own.data(), own.size(), 0};
        count = recvmsg(socket_, &message, MSG_DONTWAIT);
    } while (count < 0 && errno == EINTR);
    error = count >= 0 || errno == EAGAIN || errno == EWOULDBLOCK ? 0 : errno;
    if (from && count >= 0) {
        *from = {};
        from->size = std::min<uint32_t>(message.msg_namelen, uint32_t(from->bytes.size()));
        std::memcpy(from->bytes.data(), &sender, from->size);
        ForgetInterface(message);
        from->own = own;
        from->ownSize = uint32_t(message.msg_controllen);
    }
    return count < 0 ? 0 : int(count);
}

static std::atomic<bool> loseOfClients = false, loseOfServers = false;
void UdpSocket::Lose(bool ofClients, bool ofServers) {
    loseOfClients = ofClients;
    loseOfServers = ofServers;
}

int UdpSocket::Send(std::string_view bytes, const UdpPeer* to) {
    if (to ? loseOfServers : loseOfClients) return 0;
    iovec part{const_cast<char*>(bytes.data()), bytes.size()};
    UdpPeer peer = to ? *to : UdpPeer();
    const msghdr message{peer.bytes.data(), peer.size, &part, 1, peer.own.data(), peer.ownSize, 0};
    ssize_t count;
    do count = sendmsg(socket_, &message, MSG_NOSIGNAL);
    while (count < 0 && errno == EINTR);
    return count < 0 ? errno : 0;
}

} // namespace engine
