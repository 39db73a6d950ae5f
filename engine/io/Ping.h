// One echo request to a machine, as the `ping` command sends it. Look at Done() once a frame.
//
//   Ping ping("127.0.0.1");
//   co_await Until([&] { return ping.Done(); });
//   int milliseconds = ping.Time();
#pragma once
#include <cstdint>
#include <string>

namespace engine {

class Ping {
public:
    static constexpr int Limit = 5000; // milliseconds

    explicit Ping(std::string address); // a literal IPv4 address
    ~Ping() { End(-1); }
    Ping(const Ping&) = delete;

    bool Done();
    // The round trip in milliseconds; -1 before the reply, without one, and where the system allows no pings.
    int Time() const { return time_; }
    const std::string& Address() const { return address_; }

private:
    void End(int time);

    std::string address_;
    int socket_ = -1, time_ = -1;
    int64_t sent_ = 0; // microseconds
};

} // namespace engine
