#include "server/Households.h"

#include <arpa/inet.h>

namespace server {

// Most connections have all IPv6 addresses that start with the same 56 bits, and each device on them has 2^64 of these.
// Addresses of the local network also name the interface: "fe80::1%eth0". A listener at "::" writes IPv4 addresses as
// "::ffff:192.0.2.1".
std::string HouseholdOf(const std::string& address) {
    in6_addr bits;
    if (::inet_pton(AF_INET6, address.substr(0, address.find('%')).c_str(), &bits) != 1) return address;
    if (IN6_IS_ADDR_V4MAPPED(&bits)) return address.substr(address.rfind(':') + 1);
    return std::string(reinterpret_cast<const char*>(&bits), 7);
}

} // namespace server
