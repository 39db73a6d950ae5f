// The transport and the stand-in server. The server's figure is its share of one core: the time that it needs for a
// second's work of 1,000 clients, divided by that second.
#include "app/Options.h"
#include "engine/io/UdpSocket.h"
#include "game/net/transport/KCP.h"
#include "game/net/wire/OperationCode.h"
#include "server/Server.h"
#include "tests/server/TestClient.h"

#include <atomic>
#include <benchmark/benchmark.h>
#include <chrono>
#include <ctime>
#include <filesystem>
#include <httplib.h>
#include <map>
#include <set>
#include <thread>
#include <unistd.h>

using Tolvan::W5::Core::KCP;

namespace {

using Clock = std::chrono::steady_clock;
using std::chrono::milliseconds;

// The processor time of all other threads, which are the server's.
double ServerSeconds() {
    auto used = [](clockid_t clock) {
        timespec time;
        clock_gettime(clock, &time);
        return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
    };
    return used(CLOCK_PROCESS_CPUTIME_ID) - used(CLOCK_THREAD_CPUTIME_ID);
}

double Quantile(std::vector<double> waits, double share) {
    std::ranges::sort(waits);
    return waits[size_t(double(waits.size() - 1) * share)];
}

// Clients who each ask once a second, evenly spread, whether or not their last answer has come.
class Crowd {
public:
    static constexpr uint32_t Size = 1000;
    std::vector<double> waits; // from when a request was due to its answer, to the millisecond

    // False if the server doesn't let all of them in.
    bool LogIn(int port) {
        for (uint32_t i = 0; i < Size; ++i) {
            TestClient& client =
                *clients_.emplace_back(std::make_unique<TestClient>(port, "client " + std::to_string(i)));
            if (!client.socket.Readable(5000)) return false;
            client.Step(Now());
            Ask(i, TestClient::OperationCode::Login, Clock::now());
            Listen();
        }
        const bool all = AwaitAll();
        waits.clear();
        return all;
    }

    void AskForASecond(Clock::time_point from) {
        for (uint32_t i = 0; i < Size; ++i) {
            const auto due = from + milliseconds(i * 1000 / Size);
            std::this_thread::sleep_until(due);
            Ask(i, TestClient::OperationCode::Ping, due); // its answer is kept in the player's row, like any other
            Listen();
        }
    }

    bool AwaitAll() {
        for (const auto end = Clock::now() + std::chrono::seconds(30); !open_.empty() && Clock::now() < end; Listen())
            std::this_thread::sleep_for(milliseconds(1));
        return open_.empty();
    }

private:
    uint32_t Now() const { return uint32_t((Clock::now() - start_) / milliseconds(1)); }

    void Ask(uint32_t who, TestClient::OperationCode code, Clock::time_point due) {
        TestClient& client = *clients_[who];
        client.Ask(++serial_, code);
        client.Step(Now());
        client.kcp->Flush();
        open_[serial_] = due;
        waiting_.insert(who);
        ++owed_[who];
    }

    void Listen() {
        std::erase_if(waiting_, [this](uint32_t who) {
            TestClient& client = *clients_[who];
            client.Step(Now());
            for (auto& answer : std::exchange(client.heard, {})) {
                auto asked = open_.extract(answer.SerialNumber);
                if (!asked) continue; // a message that the server sends by itself
                --owed_[who];
                if (answer.ReturnCode != 0) throw std::runtime_error("a request was refused");
                waits.push_back(std::chrono::duration<double, std::milli>(Clock::now() - asked.mapped()).count());
                client.kcp->Flush(); // acknowledges it
            }
            return owed_[who] == 0;
        });
    }

    const Clock::time_point start_ = Clock::now();
    std::vector<std::unique_ptr<TestClient>> clients_;
    std::map<uint32_t, Clock::time_point> open_; // requests by serial number, and when each was due
    std::set<uint32_t> waiting_;                 // clients who are owed an answer
    std::array<int, Size> owed_{};
    uint32_t serial_ = 0;
};

// The server runs as it does for players: on its own thread, by the wall clock, with one commit for all that has come
// in a pass. With the argument 1 it has the sample tables and keeps its players in a file. It keeps up if the waits for
// answers stay short, even in the last second: if it falls behind, they grow from second to second.
void ServeThousandSessions(benchmark::State& state) {
    server::ServerOptions options{.port = 0};
    const auto folder = std::filesystem::temp_directory_path() / ("tolvan-bench-" + std::to_string(getpid()));
    if (state.range(0)) {
        std::filesystem::create_directories(folder);
        options.state = folder / "players.db";
        Options found;
        Options::Read({"--headless"}, found); // this also finds the content
        options.content = found.content;
    }
    server::Server server;
    Crowd crowd;
    if (const std::string fault = server.Start(options); !fault.empty()) return state.SkipWithError(fault.c_str());
    server.With([](server::GameServer& game) { game.limits.newcomers = Crowd::Size; }); // they share an address
    if (!crowd.LogIn(server.Port())) return state.SkipWithError("not every client could log in");

    const double usedBefore = ServerSeconds();
    const auto start = Clock::now();
    int seconds = 0;
    for (auto _ : state) crowd.AskForASecond(start + std::chrono::seconds(seconds++));
    if (crowd.AwaitAll()) {
        state.counters["core_share"] = (ServerSeconds() - usedBefore) / seconds;
        state.counters["wait_ms"] = Quantile(crowd.waits, 0.5);
        state.counters["wait_99_ms"] = Quantile(crowd.waits, 0.99);
        state.counters["last_second_ms"] = Quantile({crowd.waits.end() - Crowd::Size, crowd.waits.end()}, 0.5);
    } else {
        state.SkipWithError("not every request was answered");
    }
    server.Stop();
    std::filesystem::remove_all(folder);
}

// Measures how long one player waits for answers while strangers create accounts as fast as they can. The argument is
// the number of strangers.
void AnswerBesideStrangers(benchmark::State& state) {
    server::Server server;
    if (const std::string fault = server.Start({.port = 0}); !fault.empty()) return state.SkipWithError(fault.c_str());
    server.With([](server::GameServer& game) { game.limits.newcomers = 1'000'000; });
    std::atomic<bool> over = false;
    std::atomic<int> accounts = 0;
    std::vector<std::jthread> strangers;
    for (int64_t i = 0; i < state.range(0); ++i)
        strangers.emplace_back([&, i] {
            httplib::Client web(server.WebAddress());
            web.set_default_headers({{"X-Forwarded-For", "192.0.2." + std::to_string(i)}}); // an address for each
            for (int number = 0; !over; ++number) {
                const std::string name = "stranger " + std::to_string(i) + " " + std::to_string(number);
                const httplib::Params form{
                    {"sent", "1"}, {"account", name}, {"password", "seven lamps"}, {"recovery", "harbour stair"}};
                if (web.Post("/page/HTML_Register", form)) ++accounts;
            }
        });

    TestClient player(server.Port(), "player");
    const Clock::time_point start = Clock::now();
    auto step = [&] {
        player.socket.Readable(1);
        player.Step(uint32_t((Clock::now() - start) / milliseconds(1)));
    };
    while (!player.kcp) step();
    std::vector<double> waits;
    for (auto _ : state) {
        const Clock::time_point asked = Clock::now();
        player.Ask(uint32_t(waits.size() + 1), TestClient::OperationCode::Ping);
        player.kcp->Flush();
        while (player.heard.empty()) step();
        player.heard.clear();
        player.kcp->Flush(); // acknowledges it
        waits.push_back(std::chrono::duration<double, std::milli>(Clock::now() - asked).count());
        std::this_thread::sleep_for(milliseconds(10));
    }
    over = true;
    strangers.clear();
    state.counters["wait_ms"] = Quantile(waits, 0.5);
    state.counters["wait_99_ms"] = Quantile(waits, 0.99);
    state.counters["accounts"] = accounts.load();
}

// Sends messages from one end to the other without any losses.
void CarryMessages(benchmark::State& state) {
    std::vector<std::string> toA, toB;
    KCP a(7, [&](std::string_view d) { toB.emplace_back(d); }), b(7, [&](std::string_view d) { toA.emplace_back(d); });
    for (KCP* end : {&a, &b}) {
        end->NoDelay(1, 10, 2, 1);
        end->WndSize(32, 256);
    }
    std::string message(size_t(state.range(0)), 'x'), heard;
    uint32_t now = 0;
    for (auto _ : state) {
        a.Send(message);
        for (heard.clear(); b.Recv(heard) < 0; now += 10) {
            a.Update(now);
            b.Update(now);
            for (auto& d : std::exchange(toB, {})) b.Input(d);
            for (auto& d : std::exchange(toA, {})) a.Input(d);
        }
    }
    state.SetBytesProcessed(int64_t(state.iterations()) * state.range(0));
}

BENCHMARK(ServeThousandSessions)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->Iterations(20);
BENCHMARK(AnswerBesideStrangers)->Arg(0)->Arg(8)->Unit(benchmark::kMillisecond)->Iterations(500);
BENCHMARK(CarryMessages)->Arg(100)->Arg(100000);

} // namespace
