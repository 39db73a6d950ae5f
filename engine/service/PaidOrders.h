// Orders that the player has paid and the game's server hasn't confirmed. An order is kept on this device from the
// press of the button on and sent to the server until it replies, even after a restart, since either of the two may end
// at any moment. The server credits each order only once.
#pragma once
#include <functional>
#include <map>
#include <string>

namespace engine {

class PaidOrders {
public:
    static void Begin();   // starts sending those that are left
    static bool AnyLeft(); // whether this server has yet to reply to any

    static constexpr int NotKept = -1;      // the disk refused, so nothing was paid
    static const char* WhyNot(int refusal); // returns the name of a service text
    // Reports an order to the server; its field "order" must be unique. `refused` gets the server's refusal, `NotKept`,
    // or 0 if the server accepts the order or doesn't reply yet: then the goods will come.
    static void Tell(const std::string& call, const std::map<std::string, std::string>& fields,
                     std::function<void(int)> refused);
};

} // namespace engine
