#include "engine/io/Ping.h"

#include <algorithm>
#include <arpa/inet.h>
#include <cerrno>
#include <cstring>
#include <netinet/ip_icmp.h>
#include <sys/socket.h>
#include <sys/time.h>
#include <unistd.h>

namespace engine {

static int64_t Microseconds(const timeval& time) { return int64_t(time.tv_sec) * 1'000'000 + time.tv_usec; }

static int64_t Now() {
    timeval now;
    gettimeofday(&now, nullptr);
    return Microseconds(now);
}

// A socket of this kind needs no special rights; the system fills in the request's number and checksum.
Ping::Ping(std::string address) : address_(std::move(address)) {
    sockaddr_in to{.sin_family = AF_INET};
    if (inet_pton(AF_INET, address_.c_str(), &to.sin_addr) != 1) return;
    socket_ = socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, IPPROTO_ICMP);
    if (socket_ < 0) return;
    const int yes = 1;
    setsockopt(socket_, SOL_SOCKET, SO_TIMESTAMP, &yes, sizeof yes); // or the time would be rounded up to whole frames
    const icmphdr echo{.type = ICMP_ECHO};
    sent_ = Now();
    if (connect(socket_, reinterpret_cast<sockaddr*>(&to), sizeof to) != 0 || send(socket_, &echo, sizeof echo, 0) < 0)
        End(-1);
}

bool Ping::Done() {
    if (socket_ < 0) return true;
    icmphdr reply{};
    iovec place{&reply, sizeof reply};
    alignas(cmsghdr) char notes[CMSG_SPACE(sizeof(timeval))];
    msghdr message{.msg_iov = &place, .msg_iovlen = 1, .msg_control = notes, .msg_controllen = sizeof notes};
    if (recvmsg(socket_, &message, 0) >= 0) {
        int64_t arrived = Now();
        if (const cmsghdr* note = CMSG_FIRSTHDR(&message); note && note->cmsg_type == SCM_TIMESTAMP) {
            timeval stamp;
            std::memcpy(&stamp, CMSG_DATA(note), sizeof stamp);
            arrived = Microseconds(stamp);
        }
        End(int(std::clamp<int64_t>((arrived - sent_) / 1000, 0, Limit)));
    } else if (errno != EAGAIN || std::abs(Now() - sent_) / 1000 > Limit) {
        End(-1);
    }
    return socket_ < 0;
}

void Ping::End(int time) {
    if (socket_ < 0) return;
    close(socket_);
    socket_ = -1;
    time_ = time;
}

} // namespace engine
