// What the outside services of the further editions know from their publisher's account and from the device.
#pragma once
#include <functional>
#include <string>

namespace engine {

struct OutsideSettings {
    std::string key; // a secret: it signs what a service tells the game's server
    // Where the game's server hears of payments, by the name of the call; "" while that isn't known.
    std::function<std::string(const std::string& call)> paidAddress;
    std::function<std::string()> server; // which one that is, in the same words on each day
    std::function<std::string(const std::string& product)> goodsName;
};

void BeginOutsideServices(OutsideSettings settings);
// Of their dialogs: "en". It stands by itself, since the phone asks its first question before the services begin.
void SetOutsideLanguage(std::function<std::string()> language);

} // namespace engine
