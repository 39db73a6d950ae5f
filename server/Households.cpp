#include "server/Households.h"

#include <arpa/inet.h>

namespace server {

// Most lines have all addresses of the newer kind that begin with the same 56 bits, and each of their devices 2^64 of
// them. Those of the own network also name the way to it: "fe80::1%eth0". A listener at "::" names the older kind
// "::ffff:192.0.2.1".
std::string HouseholdOf(const std::string& address) {
    in6_addr bits;
    if (::inet_pton(AF_INET6, address.substr(0, address.find('%')).c_str(), &bits) != 1) return address;
    if (IN6_IS_ADDR_V4MAPPED(&bits)) return address.substr(address.rfind(':') + 1);
    return std::string(reinterpret_cast<const char*>(&bits), 7);
}

} // namespace server
