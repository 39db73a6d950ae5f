// The launcher of the desktop edition: it knows who plays, and asks them before an order is paid.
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
    // A success only says that the player has agreed. The game then has its server finish the order.
    virtual void Authorize(std::string goodsName, std::string price, Action<Answer<>> done) = 0;
    // Where that server hasn't answered: the launcher tells it of the order until it does.
    virtual void TellPaid(std::string order) = 0;
};

} // namespace engine
