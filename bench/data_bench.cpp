// The answer to a login of a long-time player: merging it into the player's data, compared with decoding it. And
// computing one hero's values again.
#include "bench/Ratio.h"
#include "engine/io/Files.h"
#include "engine/object/Game.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/facade/Tol.h"
#include "game/net/CSBehaviour.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/net/wire/WireCodec.h"
#include "game/platform/GameSetting.h"

using namespace Tolvan::W5::Common;
using engine::New;

namespace {
constexpr int Heroes = 100, Items = 500, Pieces = 300, Missions = 300;
constexpr int Hero = 10000001, Weapon = 40000001, Thing = 43000001, Kind = 41000001, Mission = 21000010;

// Merging also computes the values of every hero, and so takes as long as decoding does. The rest allows for noise.
constexpr double MostTimesDecoding = 1.25;

void LoadTables() {
    engine::SetFolders({.builtIn = "content"}); // for the edition
    const std::string open = std::to_string(int(GameSetting::Instance()->retailID));
    auto load = [](const char* record, const std::string& rows) {
        FileDataManager::InitDataManager(record, rows + "]", Tol::inst().dataManager);
    };
    auto numbered = [&load](const char* record, int first, int rows, const std::string& columns) {
        std::string all = "[";
        for (int id = first; id < first + rows; ++id) all += "{\"id\": " + std::to_string(id) + ", " + columns + "},";
        load(record, all);
    };
    std::string actor = R"("initial": "1*1", "actorShowId": 1, "versionOpen": "0|)" + open + "\"";
    for (const char* column : {"hp", "atk", "def", "magicDef", "critchance", "hurtmin", "hurtplus", "phurtdef"})
        actor += std::string(", \"") + column + R"(": "150.5|13")";
    std::string actors = "[", weapons = "[", breaches = "[";
    for (int i = 0; i < Heroes; ++i) {
        const std::string hero = std::to_string(Hero + i), weapon = std::to_string(Weapon + i);
        actors += "{\"id\": " + hero + ", \"weaponId\": \"" + weapon + "*1*1\", " + actor + "},";
        weapons += "{\"id\": " + weapon + ", \"user\": " + hero + ", \"linkUser\": \"" + hero +
                   "\", \"attack\": 40, \"attack_g\": 6, \"unlockAttr\": \"3003*20|3012*0.02\"},";
        for (int star = 1; star <= 6; ++star)
            breaches += "{\"id\": " + std::to_string(12000000 + 10 * i + star) + ", \"actorId\": " + hero +
                        ", \"breachLevel\": " + std::to_string(star) + ", \"hp\": 60},";
    }
    load("ActorRecord", actors);
    load("WeaponRecord", weapons);
    load("ActorbreachRecord", breaches);
    load("FashionRecord", "[");
    numbered("ItemRecord", Thing, Items, R"("type": 1)");
    numbered("StigmataRecord", 42000001, 60, R"("attribute": 3000, "value": 80)");
    numbered("StigmatacombiRecord", 44000001, 60,
             R"("level": 2, "attribute": "3003*9",
        "combinationContent": "42000001*42000002|42000003|42000010*42000011", "versionOpen": "0|)" +
                 open + "\"");
    numbered("EquipmentRecord", Kind, 60, R"("suitId": 45000001, "attribute1": "3003*12", "attribute2": "3012*0.02",
        "attribute3": "3018*0.03", "strengthenValue": "1|1.1|1.2|1.3|1.4|1.5|1.6|1.7|1.8|1.9|2")");
    numbered("SuitRecord", 45000001, 30,
             R"("ornamentId": "41000001|41000002", "clothesId": "41000003", "badgeId": "41000004")");
    numbered("MissionRecord", Mission, Missions, R"("chapter": 20001000)");
}

OpInfo LoginAnswer() {
    OpInfo info{.SerialNumber = 1, .OpCode = OperationCode::Login, .Time = engine::DateTime::Of(2024, 1, 2, 3, 4, 5)};
    info.User = New<ProtoUser>({.Id = 10001, .Level = 60, .Exp = 12345, .Name = "Ann"});
    auto piece = [](int i) { return "5f3b2c1d9e8a7b6c5d4e" + std::to_string(1000 + i); };
    for (int i = 0; i < Heroes; ++i) {
        info.Heros[Hero + i] = New<ProtoHero>({.Id = Hero + i,
                                               .Level = 80,
                                               .Exp = 1234 + i,
                                               .Star = 5,
                                               .Weapon = Weapon + i,
                                               .Armor = piece(3 * i),
                                               .Belt = piece(3 * i + 1),
                                               .Emblem = piece(3 * i + 2),
                                               .FashionId = 49000000 + i,
                                               .Hole1StigmataId = 42000001,
                                               .Hole2StigmataId = 42000003,
                                               .Hole3StigmataId = i % 4 ? 0 : 42000010});
        info.Weapons[Weapon + i] = New<ProtoWeapon>({.Id = Weapon + i, .Level = 40, .SkillLevel = 3});
    }
    for (int i = 0; i < Items; ++i) info.Items[Thing + i] = New<ProtoItem>({.Id = Thing + i, .Count = 7 * i + 1});
    for (int i = 0; i < Pieces; ++i)
        info.Equiments[piece(i)] =
            New<ProtoEquipment>({.Id = piece(i), .EquipmentId = Kind + i % 60, .HeroId = Hero + i / 3, .Level = 10});
    for (int i = 0; i < Missions; ++i) {
        info.DictI32[Mission + i] = 1;
        info.Sections[Mission + i] = New<ProtoSection>({.Id = Mission + i, .StarStatus = StarState(7)});
    }
    return info;
}

// Compares merging a login's answer, in a client that has just started, with decoding it.
void MergeLogin(benchmark::State& state) {
    engine::Game game;
    LoadTables();
    const std::string bytes = Encode(LoginAnswer());
    Ptr<OpInfo> info;
    auto begin = [&] {
        SceneObject::Make("store").Add<DataCenter>();
        DataCenter::Instance()->InitDataCenter();
        info = nullptr;
    };
    SceneObject::Make("session").Add<CSBehaviour>();
    begin();
    Compare(
        state, MostTimesDecoding,
        [&] {
            info = New<OpInfo>();
            Decode(bytes, *info);
        },
        [&] {
            DataCenter::Instance()->ProccessRequestRes(info);
            if (DataCenter::Instance()->Heros.size() != Heroes) throw std::logic_error("not all heroes are merged");
        },
        [&] {
            if (!DataCenter::UserId()) return;
            DataCenter::Instance()->ClearAll();
            game.Step(0.01f);
            begin();
        });
}

void RecomputeHero(benchmark::State& state) {
    engine::Game game;
    LoadTables();
    SceneObject::Make("session").Add<CSBehaviour>();
    auto& store = SceneObject::Make("store").Add<DataCenter>();
    store.InitDataCenter();
    store.ProccessRequestRes(New(LoginAnswer()));
    if (store.Heros.empty()) return state.SkipWithError("there is no hero");
    auto& hero = *store.Heros.begin()->second;
    for (auto _ : state) hero.FinalUpgradeHero(&store.Equips, &store.Weapons);
}

BENCHMARK(MergeLogin)->UseManualTime()->Iterations(200);
BENCHMARK(RecomputeHero);
} // namespace
