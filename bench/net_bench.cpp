// The transport and the stand-in server. The server's figure is its share of one core: the time that it needs for a
// second's work of 1,000 clients, divided by that second.
#include "app/Options.h"
#include "engine/io/UdpSocket.h"
#include "game/net/transport/KCP.h"
#include "server/GameServer.h"
#include "tests/server/TestClient.h"

#include <benchmark/benchmark.h>
#include <ctime>
#include <filesystem>
#include <unistd.h>

using Tolvan::W5::Core::KCP;

namespace {

double ThreadSeconds() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

// How many have come; what the server says by itself doesn't count.
size_t TakeAnswers(TestClient& client) {
    return size_t(
        std::ranges::count_if(std::exchange(client.heard, {}), [](auto& one) { return one.SerialNumber != 0; }));
}

// 1,000 clients with a request a second each, all on this machine, on a clock that is stepped. With the argument 1
// the server has the sample tables and keeps its players in a file.
void ServeThousandSessions(benchmark::State& state) {
    server::GameServer server;
    server::Options options{.port = 0};
    const auto folder = std::filesystem::temp_directory_path() / ("tolvan-bench-" + std::to_string(getpid()));
    if (state.range(0)) {
        std::filesystem::create_directories(folder);
        options.state = folder / "players.db";
        Options found;
        Options::Read({"--headless"}, found); // which finds the content
        options.content = found.content;
    }
    if (const std::string fault = server.Open(options); !fault.empty()) return state.SkipWithError(fault.c_str());
    uint32_t now = 0;
    std::vector<std::unique_ptr<TestClient>> clients;
    for (int i = 0; i < 1000; ++i) {
        clients.push_back(std::make_unique<TestClient>(server.Port(), "client " + std::to_string(i)));
        server.Step(++now);
        clients.back()->Step(now);
    }
    double busy = 0, seconds = 0;
    uint32_t serial = 0;
    size_t answers = 0;
    for (auto _ : state) {
        ++serial;
        for (int i = 0; i < 1000; ++i) {
            TestClient& client = *clients[size_t(i)];
            client.Ask(serial, serial == 1 ? TestClient::OperationCode::Login : TestClient::OperationCode::Ping);
            client.Step(now);
            double start = ThreadSeconds();
            server.Step(++now);
            busy += ThreadSeconds() - start;
        }
        for (auto& client : clients) answers += TakeAnswers(*client);
        seconds += 1;
    }
    for (uint32_t end = now + 2000; now < end; now += 20) { // what is still on its way
        for (auto& client : clients) client->Step(now);
        server.Step(now);
    }
    for (auto& client : clients) answers += TakeAnswers(*client);
    if (answers != 1000 * serial) state.SkipWithError("not every request was answered");
    state.counters["core_share"] = busy / seconds;
    server.Close();
    std::filesystem::remove_all(folder);
}

// Messages through two ends on a perfect line.
void CarryMessages(benchmark::State& state) {
    std::vector<std::string> toA, toB;
    KCP a(7, [&](std::string_view d) { toB.emplace_back(d); }), b(7, [&](std::string_view d) { toA.emplace_back(d); });
    for (KCP* end : {&a, &b}) end->NoDelay(1, 10, 2, 1), end->WndSize(32, 256);
    std::string message(size_t(state.range(0)), 'x'), heard;
    uint32_t now = 0;
    for (auto _ : state) {
        a.Send(message);
        for (heard.clear(); b.Recv(heard) < 0; now += 10) {
            a.Update(now), b.Update(now);
            for (auto& d : std::exchange(toB, {})) b.Input(d);
            for (auto& d : std::exchange(toA, {})) a.Input(d);
        }
    }
    state.SetBytesProcessed(int64_t(state.iterations()) * state.range(0));
}

BENCHMARK(ServeThousandSessions)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->Iterations(20);
BENCHMARK(CarryMessages)->Arg(100)->Arg(100000);

} // namespace
