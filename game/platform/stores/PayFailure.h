// The codes of a failed purchase that the game gives itself. Any other is the server's status or a plug-in's own.
#pragma once
#include <string_view>

struct PayFailure {
    static constexpr int NotStarted = -1; // the order request has failed, or there is no payment
    static constexpr int Unreadable = -2; // the order is rubbish or incomplete
    static constexpr int ByChannel = 1;

    static constexpr const char* NoJson = "the reply cannot be read";

    // Whether the code is a wallet's: theirs may be the same numbers as those above.
    static bool IsOfWallet(std::string_view reason) { return reason.starts_with("ERR_") || reason == "Other"; }

    // Whether the player has changed their mind. Only the reason tells: a wallet's code for that is `Unreadable`, too.
    static bool IsCancel(std::string_view reason) { return reason == "Canel" || reason == "ERR_USER_CANCEL"; }
};
