#include "server/Server.h"

#include <chrono>

namespace server {

std::string Server::Start(const Options& options) {
    Stop();
    std::string fault = game_.Open(options);
    if (!fault.empty()) return fault;
    port_ = game_.Port();
    if (fault = web_.Open(options); !fault.empty()) return game_.Close(), fault;
    running_ = true;
    thread_ = std::thread(&Server::Run, this);
    return "";
}

void Server::Stop() {
    web_.Close();
    running_ = false;
    if (!thread_.joinable()) return;
    thread_.join();
    game_.Close();
}

void Server::With(const std::function<void(GameServer&)>& action) {
    std::lock_guard lock(mutex_);
    action(game_);
    game_.Commit();
}

void Server::WithWeb(const std::function<void(WebServer&)>& action) {
    std::lock_guard lock(mutex_);
    action(web_);
}

void Server::Run() {
    while (running_) {
        game_.Wait();
        std::lock_guard lock(mutex_);
        auto now = std::chrono::steady_clock::now().time_since_epoch();
        game_.Step(uint32_t(std::chrono::duration_cast<std::chrono::milliseconds>(now).count()));
    }
}

} // namespace server
