// The game's own codes for a failed purchase. Any other code is the server's status or a plug-in's own.
#pragma once
#include <string_view>

struct PayFailure {
    static constexpr int NotStarted = -1; // the order request has failed, or there is no payment
    static constexpr int Unreadable = -2; // the order is invalid or incomplete
    static constexpr int ByChannel = 1;

    static constexpr const char* NoJson = "the reply cannot be read";

    // Whether the code is a wallet's: theirs may use the same numbers as those above.
    static bool IsOfWallet(std::string_view reason) { return reason.starts_with("ERR_") || reason == "Other"; }

    // Whether the player has cancelled. Only the reason shows it: a wallet's code for that can equal `Unreadable`.
    static bool IsCancel(std::string_view reason) { return reason == "Canel" || reason == "ERR_USER_CANCEL"; }
};
