#include "server/HostLog.h"

#include "engine/base/Log.h"

namespace server {

static constexpr size_t MaxComplaints = 10'000;
static constexpr int MostTold = 60; // comings and goings in a minute
static constexpr uint64_t Minute = 60'000, Hour = 60 * Minute;

void HostLog::Complain(const engine::UdpPeer& about, std::string_view what) {
    if (complained_.size() < MaxComplaints && complained_.insert(about).second)
        engine::LogWarning("{0} sent {1}. Nothing more is logged about this client.", about.Text(), what);
}

void HostLog::Came(int64_t player, uint64_t now) {
    if (present_.insert(player).second) Tell(player, "has joined", now);
}

void HostLog::Went(int64_t player, uint64_t now) {
    if (present_.erase(player)) Tell(player, "has left", now);
}

void HostLog::Tell(int64_t player, std::string_view did, uint64_t now) {
    if (now - toldSince_ >= Minute) {
        toldSince_ = now;
        told_ = 0;
    }
    if (++told_ <= MostTold) engine::LogInfo("Player {0} {1}. Online now: {2}.", player, did, present_.size());
    if (told_ == MostTold) engine::LogInfo("No more comings and goings are logged in this minute.");
}

bool HostLog::IsNews(Tolvan::W5::Common::OperationCode failed, uint64_t now) {
    const auto [told, isFirst] = failed_.try_emplace(failed, now);
    if (!isFirst && now - told->second < Hour) return false;
    told->second = now;
    return true;
}

} // namespace server
