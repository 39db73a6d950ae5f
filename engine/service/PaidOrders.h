// What the player has paid and the game's server hasn't answered for. An order lies on this device from the press of
// the button on, and the server hears of it again until it answers, also after a restart: either of the two may end at
// any moment. The server credits each order once.
#pragma once
#include <functional>
#include <map>
#include <string>

namespace engine {

class PaidOrders {
public:
    static void Begin();   // with those that are left
    static bool AnyLeft(); // that this server has yet to answer for

    static constexpr int NotKept = -1;      // the disk refuses, so nothing is paid
    static const char* WhyNot(int refusal); // the name of a service text
    // Tells the server of one, whose field "order" nobody else's has. `refused` gets the word that the server answers,
    // `NotKept`, or 0 when the server takes the order or doesn't answer yet: then the goods will come.
    static void Tell(const std::string& call, const std::map<std::string, std::string>& fields,
                     std::function<void(int)> refused);
};

} // namespace engine
