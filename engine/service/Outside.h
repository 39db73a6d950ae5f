// What the other editions' outside services would know from their publisher's account and from the device.
#pragma once
#include <functional>
#include <string>

namespace engine {

struct OutsideSettings {
    std::string key; // a secret: it signs what a service tells the game's server
    // The game server's address for a call that reports a payment; "" while that isn't known.
    std::function<std::string(const std::string& call)> paidAddress;
    std::function<std::string()> server; // identifies that server, the same in every run
    std::function<std::string(const std::string& product)> goodsName;
};

void BeginOutsideServices(OutsideSettings settings);
// The language of their dialogs: "en". It is set separately, since the phone asks a question before the services begin.
void SetOutsideLanguage(std::function<std::string()> language);

} // namespace engine
