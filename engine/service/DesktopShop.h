// The launcher of the desktop edition: it knows who is playing, and takes payments.
#pragma once
#include "engine/base/Action.h"
#include "engine/service/Answer.h"

#include <string>

namespace engine {

struct DesktopTicket {
    std::string id;
    std::string ticket; // a secret
};

class DesktopShop {
public:
    static DesktopShop& Inst();
    virtual ~DesktopShop() = default;
    virtual void RequestTicket(Action<Answer<DesktopTicket>> done) = 0;
    virtual std::string UserId() const = 0;
    // Asks the player, then has the game's server complete the order, which it knows by this name.
    virtual void Pay(std::string order, std::string goodsName, std::string price, Action<Answer<>> done) = 0;
};

} // namespace engine
