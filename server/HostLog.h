// What the host of the server reads about players, strangers and failures. It stays short whatever they do: no stranger
// can fill the disk with it.
#pragma once
#include "engine/io/UdpSocket.h"

#include <cstdint>
#include <map>
#include <set>
#include <string_view>

namespace Tolvan::W5::Common {
enum class OperationCode : int16_t;
}

namespace server {

class HostLog {
public:
    void Complain(const engine::UdpPeer& about, std::string_view what); // one line per client
    void Came(int64_t player, uint64_t now);                            // may be called with each request
    void Went(int64_t player, uint64_t now);
    bool IsNews(Tolvan::W5::Common::OperationCode failed, uint64_t now); // true once an hour for each operation

private:
    void Tell(int64_t player, std::string_view did, uint64_t now);

    std::set<engine::UdpPeer> complained_;
    std::set<int64_t> present_; // who is here
    uint64_t toldSince_ = 0;    // when the minute began
    int told_ = 0;              // comings and goings in that minute
    std::map<Tolvan::W5::Common::OperationCode, uint64_t> failed_;
};

} // namespace server
