// What is asked of an address before anything is fetched from it.
#pragma once
#include <string>
#include <string_view>

// It begins with "http://" or "https://". What a server names must pass this, or it could name a file of this device.
bool IsWebAddress(std::string_view address);
bool IsOnThisMachine(std::string_view address);
// There is a network, or the address needs none.
bool IsReachable(std::string_view address);
std::string EncodedValue(std::string_view value); // as it stands in a query
