// The answer to a login, as large as a long-time player's: our codec compared with the code that protoc generates for
// the same messages. Each pair runs in one program, so their ratio holds on any machine.
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/net/wire/WireCodec.h"
#include "game/net/wire/peer.pb.h"

#include <benchmark/benchmark.h>

using namespace Tolvan::W5::Common;
using engine::New;

namespace {
OpInfo LoginAnswer() {
    OpInfo info{.SerialNumber = 1, .OpCode = OperationCode::Login, .Time = engine::DateTime::Of(2024, 1, 2, 3, 4, 5)};
    info.User = New<ProtoUser>({.Id = 10001, .Level = 60, .Exp = 12345, .Name = "Ann"});
    auto piece = [](int i) { return "5f3b2c1d9e8a7b6c5d4e" + std::to_string(1000 + i); };
    for (int i = 0; i < 100; ++i) {
        int id = 11000010 + 10 * i;
        info.Heros[id] = New<ProtoHero>({.Id = id,
                                         .Level = 80,
                                         .Exp = 1234 + i,
                                         .Star = 5,
                                         .Weapon = 51000010 + i,
                                         .Armor = piece(3 * i),
                                         .Belt = piece(3 * i + 1),
                                         .Emblem = piece(3 * i + 2),
                                         .FashionId = 49000000 + i,
                                         .Hole1StigmataId = 45000010,
                                         .Hole2StigmataId = 45000020});
    }
    for (int i = 0; i < 500; ++i) info.Items[43000001 + i] = New<ProtoItem>({.Id = 43000001 + i, .Count = 7 * i + 1});
    for (int i = 0; i < 300; ++i) {
        info.Equiments[piece(i)] = New<ProtoEquipment>(
            {.Id = piece(i), .EquipmentId = 47000010 + i, .HeroId = 11000010 + 10 * (i / 3), .Level = 15});
    }
    return info;
}

void EncodeLogin(benchmark::State& state) {
    OpInfo info = LoginAnswer();
    for (auto _ : state) benchmark::DoNotOptimize(Encode(info));
}

void EncodeLoginPeer(benchmark::State& state) {
    peer::OpInfo info;
    info.ParseFromString(Encode(LoginAnswer()));
    for (auto _ : state) benchmark::DoNotOptimize(info.SerializeAsString());
}

void DecodeLogin(benchmark::State& state) {
    std::string bytes = Encode(LoginAnswer());
    for (auto _ : state) {
        OpInfo info;
        Decode(bytes, info);
        benchmark::DoNotOptimize(info);
    }
}

void DecodeLoginPeer(benchmark::State& state) {
    std::string bytes = Encode(LoginAnswer());
    for (auto _ : state) {
        peer::OpInfo info;
        info.ParseFromString(bytes);
        benchmark::DoNotOptimize(info);
    }
}

BENCHMARK(EncodeLogin);
BENCHMARK(EncodeLoginPeer);
BENCHMARK(DecodeLogin);
BENCHMARK(DecodeLoginPeer);
} // namespace
