// tolvan-server: the game server by itself, for one player or many.
#include "engine/base/Log.h"
#include "engine/io/StandardStreams.h"
#include "server/Server.h"

#include <csignal>
#include <cstdio>
#include <cstring>

int main(int argc, char** argv) {
    engine::HoldStandardStreams();
    server::ServerOptions options;
    std::string fault = options.Read({argv + 1, argv + argc});
    if (options.help) {
        std::fputs(server::ServerOptions::Help, stdout);
        return 0;
    }
    if (fault.empty() && options.content.empty())
        fault = "--content is missing: without the game's content folder, nobody who joins gets a hero";

    sigset_t signals; // blocked before any thread starts, so that only this one receives them
    sigemptyset(&signals);
    sigaddset(&signals, SIGTERM);
    sigaddset(&signals, SIGINT);
    sigaddset(&signals, SIGUSR1); // asks for a copy of the players; the other signals end the server
    if (std::signal(SIGHUP, SIG_DFL) == SIG_IGN)
        std::signal(SIGHUP, SIG_IGN); // with nohup, the server outlives its terminal
    else
        sigaddset(&signals, SIGHUP);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);
    std::signal(SIGPIPE, SIG_IGN); // the program that reads the log may end first

    engine::SetLogTimes(true);
    server::Server server;
    if (fault.empty()) fault = server.Start(options);
    if (!fault.empty()) {
        std::fprintf(stderr, "tolvan-server: %s\n", fault.c_str());
        return 1;
    }
    engine::LogInfo("tolvan-server listens on {0}:{1}", options.listen, server.Port());
    engine::LogInfo("its web API is {0}", server.WebAddress());
    if (const std::string here = server::ServerOptions().webListen; options.webListen == here && options.listen != here)
        engine::LogInfo("only a proxy on this machine reaches it; for one elsewhere, see --web-listen");
    if (options.state.empty()) engine::LogWarning("without --state, all players are gone when it ends");

    int signal = 0;
    while (sigwait(&signals, &signal) == 0 && signal == SIGUSR1) {
        if (options.state.empty()) continue;
        const std::string copy = options.state + ".copy";
        server::Store* players = nullptr;
        server.With([&](server::GameServer& game) { players = &game.world.store; });
        fault = players->Copy(copy); // outside the lock, so that nobody waits for it
        if (fault.empty())
            engine::LogInfo("{0} is written", copy);
        else
            engine::LogError("{0}", fault);
    }
    engine::LogInfo("tolvan-server ends: {0}", strsignal(signal));
    server.Stop();
    return 0;
}
