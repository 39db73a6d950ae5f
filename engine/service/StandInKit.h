// What the stand-ins of the further editions share: a person for each service, the sheets for a login and a payment,
// and messages to objects. `ServiceScript` decides for them as it does for the channel.
#pragma once
#include "engine/io/WebRequest.h"
#include "engine/service/Outside.h"
#include "engine/service/ServiceSheet.h"
#include "engine/service/StandIns.h"

#include <list>
#include <set>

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
    void AskToPay(const std::string& goods, const std::string& price, Action<Answer<>> done);
    // Asks, and tells the game's server. An order that the server refuses, or that can't reach it, has failed. One that
    // it doesn't answer is paid: it may have been taken all the same, and the goods will tell.
    void Pay(const std::string& order, const std::string& goods, const std::string& price, Action<Answer<>> done);

    // A signed call to the game's server. `heard` gets its status or one of these.
    using Fields = std::map<std::string, std::string>;
    static constexpr int NotReached = -1, NotAnswered = -2;
    void Tell(const std::string& address, const std::string& key, const Fields& fields, std::function<void(int)> heard);
    // The same for an order that the player pays. Until the server has answered, this device remembers it and tells of
    // it again, also after a restart: the server may have ended before it took the order. It credits each one once.
    void TellPaid(const std::string& call, const Fields& fields, std::function<void(int)> heard);
    void TellPaidLater(const std::string& call, const Fields& fields); // of one that may have been told in vain
    bool TellAgain();                                                  // false when there is none
    static const char* WhyNotPaid(int status) { return status < 0 ? "NotTold" : "NotTaken"; } // the name of a text

private:
    std::list<WebRequest> calls_;   // that are under way
    std::set<std::string> refused_; // orders told again in vain; the next run tries once more
};

} // namespace engine
