// tolvan-server: the game server for playing alone and for tests.
#include "server/Server.h"

#include <csignal>
#include <cstdio>

int main(int argc, char** argv) {
    server::ServerOptions options;
    std::string fault = options.Read({argv + 1, argv + argc});
    if (options.help) return std::fputs(server::ServerOptions::Help, stdout), 0;

    sigset_t end; // blocked before any thread starts, so that this one alone takes them
    sigemptyset(&end);
    sigaddset(&end, SIGTERM);
    sigaddset(&end, SIGINT);
    sigaddset(&end, SIGHUP); // its terminal was closed
    pthread_sigmask(SIG_BLOCK, &end, nullptr);

    server::Server server;
    if (fault.empty()) fault = server.Start(options);
    if (!fault.empty()) return std::fprintf(stderr, "tolvan-server: %s\n", fault.c_str()), 1;
    std::printf("tolvan-server listens at %s:%d\n", options.listen.c_str(), server.Port());
    std::printf("its web API is %s\n", server.WebAddress().c_str());
    std::fflush(stdout);

    int signal = 0;
    sigwait(&end, &signal);
    server.Stop();
    return 0;
}
