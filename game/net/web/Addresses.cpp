#include "game/net/web/Addresses.h"

#include "engine/base/Strings.h"
#include "engine/io/Codec.h"
#include "engine/io/Device.h"

#include <arpa/inet.h>

bool IsWebAddress(std::string_view address) {
    return engine::EqualNoCase(address.substr(0, 7), "http://") ||
           engine::EqualNoCase(address.substr(0, 8), "https://");
}

bool IsOnThisMachine(std::string_view address) {
    if (!IsWebAddress(address)) return false;
    std::string_view host = address.substr(address.find("//") + 2);
    host = host.substr(0, host.find_first_of("/?#"));
    if (host.find('@') != host.npos) return false; // what precedes it is a user's name
    if (host.starts_with("[::1]")) return true;
    const std::string name(host.substr(0, host.find(':')));
    in_addr number;
    return engine::EqualNoCase(name, "localhost") ||
           (inet_pton(AF_INET, name.c_str(), &number) == 1 && name.starts_with("127."));
}

bool IsReachable(std::string_view address) { return IsOnThisMachine(address) || engine::NetworkReachable(); }

std::string EncodedValue(std::string_view value) {
    return engine::PercentEncode(value, [](unsigned char c) {
        return (c < 128 && std::isalnum(c)) || c == '-' || c == '.' || c == '_' || c == '~';
    });
}
