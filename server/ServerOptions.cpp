#include "server/ServerOptions.h"

#include "engine/io/UdpSocket.h"

#include <charconv>

namespace server {

const char* const ServerOptions::Help = R"(tolvan-server [OPTION]...
The game server, web API and content server for playing alone and for tests.

  --port N          the UDP port (8000); 0 takes any free one
  --web-port N      the TCP port of the web API (any free one)
  --listen ADDRESS  the address to listen at (127.0.0.1: this machine alone)
  --content DIR     the folder of the content set
  --state FILE      keeps the players in this SQLite file, so that a game goes on tomorrow
  --bundles OUT     offers what `./run pack OUT` wrote as an update
  --help            shows this text
)";

std::string ServerOptions::Read(const std::vector<std::string>& arguments) {
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string& name = arguments[i];
        if (name == "--help") {
            help = true;
            continue;
        }
        std::string* text = name == "--listen"    ? &listen
                            : name == "--content" ? &content
                            : name == "--bundles" ? &bundles
                            : name == "--state"   ? &state
                                                  : nullptr;
        if (!text && name != "--port" && name != "--web-port") return "unknown option " + name;
        if (++i == arguments.size() || arguments[i].starts_with("--")) return name + " needs a value";
        const std::string& value = arguments[i];
        if (text) {
            *text = value;
        } else {
            int& number = name == "--port" ? port : webPort;
            auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), number);
            if (error != std::errc() || end != value.data() + value.size() || number < 0 || number > 65535)
                return "no port: " + value;
        }
    }
    return engine::UdpSocket::IsAddress(listen) ? "" : "no address: " + listen;
}

} // namespace server
