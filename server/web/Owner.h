// The player on whose own machine the server runs, inside their client. Nobody else can let them in again when the
// device has lost its secrets. A login that the client itself has just made therefore counts, whatever the account
// remembers.
#pragma once
#include "server/GameServer.h"
#include "server/web/WebCall.h"

namespace server {

class Owner {
public:
    Owner(GameServer& server, const WebCall& login);
    explicit operator bool() const { return !device_.empty(); } // it is the owner who logs in

    // The key of the player who was here before the device lost its secrets: the latest with this kind of account, or
    // else the latest of all; "" if there is none.
    std::string Forgotten(const std::string& account) const;
    void Remember(Player& player, const std::string& account) const;

private:
    const World& world_;
    std::string device_;
};

} // namespace server
