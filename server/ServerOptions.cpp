#include "server/ServerOptions.h"

#include "engine/io/UdpSocket.h"

#include <charconv>
#include <map>

namespace server {

const char* const ServerOptions::Help = R"(tolvan-server [OPTION]...
The game server, web API and content server, for one player or many.

  --port N          the UDP port (8000); 0 takes any free one
  --web-port N      the TCP port of the web API (any free one)
  --listen ADDRESS  the game server's address (127.0.0.1: this machine alone; :: for all of its addresses)
  --web-listen ADDRESS
                    the web API's address (127.0.0.1), for a proxy on another machine
  --content DIR     the folder of the content set
  --state FILE      keeps the players in this SQLite file; without it they are gone with the server
  --bundles OUT     offers the bundles of `./run pack OUT` as an update
  --help            shows this text
)";

static bool ReadPort(const std::string& text, int& port) {
    const char* end = text.data() + text.size();
    const auto read = std::from_chars(text.data(), end, port);
    return read.ec == std::errc() && read.ptr == end && port >= 0 && port <= 65535;
}

std::string ServerOptions::Read(const std::vector<std::string>& arguments) {
    const std::map<std::string, std::string*> texts{{"--listen", &listen},
                                                    {"--web-listen", &webListen},
                                                    {"--content", &content},
                                                    {"--bundles", &bundles},
                                                    {"--state", &state}};
    const std::map<std::string, int*> ports{{"--port", &port}, {"--web-port", &webPort}};
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string& name = arguments[i];
        if (name == "--help") {
            help = true;
            continue;
        }
        const bool isPort = ports.contains(name);
        if (!isPort && !texts.contains(name)) return "unknown option " + name;
        if (++i == arguments.size() || arguments[i].starts_with("--")) return name + " needs a value";
        const std::string& value = arguments[i];
        if (!isPort)
            *texts.at(name) = value;
        else if (!ReadPort(value, *ports.at(name)))
            return value + " is not a port";
    }
    for (auto& address : {listen, webListen})
        if (!engine::UdpSocket::IsAddress(address)) return address + " is not an address";
    return "";
}

} // namespace server
