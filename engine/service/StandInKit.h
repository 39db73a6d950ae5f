// What the stand-ins of the further editions share: a person for each service, the sheets for a login and a payment,
// and messages to objects. `ServiceScript` decides for them as it does for the channel.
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
    static ChannelMember PersonAt(const std::string& service); // the same each time, and another on every device

    static void Later(Action<> action); // in the next frame
    static void Message(std::string object, std::string method, std::string text);
    void Show(const std::string& textName); // a page with nothing but a button to close it

    void Confirm(Outcome scripted, const std::string& text, const std::string& yesName, Action<Answer<>> done);
    void Login(const std::string& service, Action<Answer<ChannelMember>> done);
    // `done` runs at the very press, after which the game may end at any moment.
    static void AskToPay(const ServiceTexts& texts, const ChannelProduct& product, std::function<void(Outcome)> done);
    // Asks, and has the game's server finish the order (`PaidOrders`). One that it refuses has failed.
    void Pay(const std::string& order, const std::string& goods, const std::string& price, Action<Answer<>> done);

    // A signed call to the game's server. `heard` gets the status of its answer.
    using Fields = std::map<std::string, std::string>;
    static constexpr int NoAnswer = -1;
    void Tell(const std::string& address, const std::string& key, const Fields& fields, std::function<void(int)> heard);

private:
    std::list<WebRequest> calls_; // that are under way
};

} // namespace engine
