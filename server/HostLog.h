// What whoever runs the server reads of players, strangers and failures: few lines, whatever these do. No stranger
// shall fill the disk.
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
    void Complain(const engine::UdpPeer& about, std::string_view what); // one line a client
    void Came(int64_t player, uint64_t now);                            // may be told with each request
    void Went(int64_t player, uint64_t now);
    bool IsNews(Tolvan::W5::Common::OperationCode failed, uint64_t now); // once an hour

private:
    void Tell(int64_t player, std::string_view did, uint64_t now);

    std::set<engine::UdpPeer> complained_;
    std::set<int64_t> present_; // who was told to have come
    uint64_t toldSince_ = 0;    // the minute in which
    int told_ = 0;              // so many have come or gone
    std::map<Tolvan::W5::Common::OperationCode, uint64_t> failed_;
};

} // namespace server
