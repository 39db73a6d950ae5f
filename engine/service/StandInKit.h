// What the other editions' stand-ins share: a member for each service, the sheets for login and payment, and messages
// to objects. `ServiceScript` sets their outcomes as it does for the channel.
#pragma once
#include "engine/io/WebRequest.h"
#include "engine/service/Outside.h"
#include "engine/service/ServiceSheet.h"
#include "engine/service/StandIns.h"

#include <list>

namespace engine {

class StandInKit {
public:
    static StandInKit& Inst();
    OutsideSettings settings;
    std::function<std::string()> language;

    ServiceTexts Texts() const;
    static ChannelMember PersonAt(const std::string& service); // the same each time, but different on every device

    static void Later(Action<> action); // in the next frame
    static void Message(std::string object, std::string method, std::string text);
    void Show(const std::string& textName); // a page with nothing but a button to close it

    void Confirm(Outcome scripted, const std::string& text, const std::string& yesName, Action<Answer<>> done);
    void Login(const std::string& service, Action<Answer<ChannelMember>> done);
    // `done` runs within the press itself, since the game may end at any moment after it.
    static void AskToPay(const ServiceTexts& texts, const ChannelProduct& product, std::function<void(Outcome)> done);
    // Asks, then has the game's server complete the order (`PaidOrders`). If the server refuses it, the payment fails.
    void Pay(const std::string& order, const std::string& goods, const std::string& price, Action<Answer<>> done);

    // A signed call to the game's server. `heard` gets the status of the reply.
    using Fields = std::map<std::string, std::string>;
    static constexpr int NoAnswer = -1;
    void Tell(const std::string& address, const std::string& key, const Fields& fields, std::function<void(int)> heard);

private:
    std::list<WebRequest> calls_; // still running
};

} // namespace engine
