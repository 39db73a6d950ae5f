// The stand-in server on a thread of its own, as the client and `tolvan-server` run it.
//
//   server::Server server;
//   std::string fault = server.Start({.port = 0});
//   Connect("127.0.0.1", server.Port(), token);
#pragma once
#include "server/GameServer.h"
#include "server/web/WebServer.h"

#include <atomic>
#include <functional>
#include <thread>

namespace server {

class Server {
public:
    ~Server() { Stop(); }

    std::string Start(const ServerOptions& options); // returns an empty text, or why it cannot
    void Stop();                                     // keeps the players
    void Step(uint64_t now); // only if it was started as `stepped`; milliseconds from any origin
    int Port() const { return port_; }
    const std::string& WebAddress() const { return web_.Address(); } // "http://127.0.0.1:40123"

    // Reads or changes the server between two of its steps. Changes are committed.
    void With(const std::function<void(GameServer&)>& action);
    void WithWeb(const std::function<void(WebServer&)>& action);

private:
    void Run();

    GameServer game_;
    FairLock mutex_;
    WebServer web_{game_, mutex_};
    std::thread thread_;
    std::atomic<bool> running_ = false;
    int port_ = 0;
};

} // namespace server
