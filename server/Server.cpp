#include "server/Server.h"

#include <chrono>

namespace server {

static uint64_t Now() {
    const auto now = std::chrono::steady_clock::now().time_since_epoch();
    return uint64_t(std::chrono::duration_cast<std::chrono::milliseconds>(now).count());
}

std::string Server::Start(const ServerOptions& options) {
    Stop();
    std::string fault = game_.Open(options);
    if (!fault.empty()) return fault;
    port_ = game_.Port();
    if (!options.stepped) Step(Now()); // whoever comes in before the thread runs needs the time, too
    if (fault = web_.Open(options); !fault.empty()) {
        game_.Close();
        return fault;
    }
    running_ = true;
    if (options.stepped) return "";
    if (!options.own) game_.StartInbox(); // a single player needs no thread for that
    thread_ = std::thread(&Server::Run, this);
    return "";
}

void Server::Stop() {
    web_.Close();
    if (!running_.exchange(false)) return;
    if (thread_.joinable()) thread_.join();
    game_.Close();
}

void Server::Step(uint64_t now) {
    std::lock_guard lock(mutex_);
    game_.Step(now);
}

void Server::With(const std::function<void(GameServer&)>& action) {
    std::lock_guard lock(mutex_);
    action(game_);
    game_.Commit();
}

void Server::WithWeb(const std::function<void(WebServer&)>& action) {
    std::lock_guard lock(mutex_);
    std::lock_guard settings(web_.settings);
    action(web_);
}

void Server::Run() {
    while (running_) {
        game_.Wait();
        Step(Now());
    }
}

} // namespace server
