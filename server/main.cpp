// tolvan-server: the game server for playing alone and for tests.
#include "engine/io/StandardStreams.h"
#include "server/Server.h"

#include <csignal>
#include <cstdio>

int main(int argc, char** argv) {
    engine::HoldStandardStreams();
    server::ServerOptions options;
    std::string fault = options.Read({argv + 1, argv + argc});
    if (options.help) {
        std::fputs(server::ServerOptions::Help, stdout);
        return 0;
    }
    if (fault.empty() && options.content.empty())
        fault = "--content is missing, the folder of the game: who joins without one never gets a hero";

    sigset_t signals; // blocked before any thread starts, so that this one alone takes them
    sigemptyset(&signals);
    sigaddset(&signals, SIGTERM);
    sigaddset(&signals, SIGINT);
    sigaddset(&signals, SIGUSR1); // asks for a copy of the players; all others end it
    if (std::signal(SIGHUP, SIG_DFL) == SIG_IGN)
        std::signal(SIGHUP, SIG_IGN); // with nohup it outlives its terminal
    else
        sigaddset(&signals, SIGHUP);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);

    server::Server server;
    if (fault.empty()) fault = server.Start(options);
    if (!fault.empty()) {
        std::fprintf(stderr, "tolvan-server: %s\n", fault.c_str());
        return 1;
    }
    std::printf("tolvan-server listens at %s:%d\n", options.listen.c_str(), server.Port());
    std::printf("its web API is %s\n", server.WebAddress().c_str());
    std::fflush(stdout);

    for (int signal = 0; sigwait(&signals, &signal) == 0 && signal == SIGUSR1;) {
        if (options.state.empty()) continue;
        const std::string copy = options.state + ".copy";
        server.With([&](server::GameServer& game) { fault = game.world.store.Copy(copy); });
        std::fprintf(stderr, "%s\n", fault.empty() ? (copy + " is written").c_str() : fault.c_str());
    }
    server.Stop();
    return 0;
}
