#include "server/web/Owner.h"

#include "engine/service/OwnMembers.h"
#include "server/web/Accounts.h"
#include "server/web/OwnAccounts.h"

namespace server {

struct OwnersLogin { // a player's last one
    std::string device, account;
    engine::DateTime at;
    using Wire = MEMBERS(OwnersLogin, device, account, at);
};

Owner::Owner(GameServer& server, const WebCall& login)
    : world_(server.world),
      device_(server.IsOwn() ? engine::OwnMembers::DeviceOf(login.Field("u"), login.Field("p")) : "") {}

// An account's key begins with the name or number of whoever vouches for it.
static std::string_view Kind(std::string_view account) { return account.substr(0, account.find_first_of("- ")); }

// Earlier versions kept no logins, but the name of a channel's member contains its device.
static OwnersLogin LoginOf(const Player& player) {
    OwnersLogin login = player.Kept<OwnersLogin>();
    if (login.device.empty()) login.account = MemberWhoMade(player);
    if (auto& providers = player.Kept<Logins>().providers; login.account.empty() && !providers.empty())
        login.account = providers.back();
    return login;
}

std::string Owner::Forgotten(const std::string& account) const {
    if (device_.empty()) return "";
    std::string found;
    std::pair<bool, engine::DateTime> best;
    for (auto& [key, player] : world_.Players()) {
        const OwnersLogin login = LoginOf(*player);
        const std::pair rank{Kind(login.account) == Kind(account), login.at};
        const bool known = login.device == device_ || login.account.find(device_) != std::string::npos;
        if (login.account.empty() || known || rank < best) continue;
        found = key;
        best = rank;
    }
    return found;
}

void Owner::Remember(Player& player, const std::string& account) const {
    if (!device_.empty()) player.Kept<OwnersLogin>() = {device_, account, world_.clock.Now()};
}

} // namespace server
