// The command-line options of the stand-in server.
#pragma once
#include <string>
#include <vector>

namespace server {

struct ServerOptions {
    int port = 8000; // 0 takes any free one
    std::string listen = "127.0.0.1";
    // The web API's address. Players elsewhere reach it only through a proxy.
    std::string webListen = "127.0.0.1";
    std::string content;  // the folder of the content set
    std::string state;    // the file that keeps the players; without one they last as long as the server
    int webPort = 0;      // of the web API and the content server; 0 takes any free one
    std::string bundles;  // what `./run pack` wrote; without it the content server has nothing new
    bool stepped = false; // a `Server` has no thread for the game: its owner calls `Step`
    bool own = false;     // for one player on their own machine, inside the client
    bool help = false;

    static const char* const Help;
    // An empty text, or what is wrong with the arguments.
    std::string Read(const std::vector<std::string>& arguments);
};

} // namespace server
