#include "server/web/Owner.h"

#include "engine/service/OwnMembers.h"

namespace server {

struct OwnersLogin { // the last one of a player
    std::string device, account;
    engine::DateTime at;
    using Wire = MEMBERS(OwnersLogin, device, account, at);
};

Owner::Owner(GameServer& server, const WebCall& login)
    : world_(server.world),
      device_(server.IsOwn() ? engine::OwnMembers::DeviceOf(login.Field("u"), login.Field("p")) : "") {}

// An account begins with the name or number of whoever vouches for it.
static std::string_view Kind(std::string_view account) { return account.substr(0, account.find_first_of("- ")); }

std::string Owner::Forgotten(const std::string& account) const {
    std::string found;
    std::pair<bool, engine::DateTime> best;
    for (auto& [key, player] : world_.Players()) {
        const auto& login = std::as_const(*player).Kept<OwnersLogin>();
        const std::pair rank{Kind(login.account) == Kind(account), login.at};
        if (device_.empty() || login.device.empty() || login.device == device_ || rank < best) continue;
        found = key, best = rank;
    }
    return found;
}

void Owner::Remember(Player& player, const std::string& account) const {
    if (!device_.empty()) player.Kept<OwnersLogin>() = {device_, account, world_.clock.Now()};
}

} // namespace server
