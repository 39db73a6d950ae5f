// Checks of an address before anything is fetched from it.
#pragma once
#include <string>
#include <string_view>

// True if it begins with "http://" or "https://". A server's addresses must, or they could name a file on this device.
bool IsWebAddress(std::string_view address);
bool IsOnThisMachine(std::string_view address);
// True if there is a network, or the address doesn't need one.
bool IsReachable(std::string_view address);
std::string EncodedValue(std::string_view value); // encoded for a query
