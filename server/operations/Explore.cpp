// The exploration: on each floor some choices between three doors, and then a fight.
#include "server/Explore.h"

#include "game/config/Settings.h"
#include "game/config/TextList.h"
#include "game/config/rows/ActivityRows.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/ModeRows.h"
#include "game/net/wire/BattleRecords.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/net/wire/SocialRecords.h"
#include "server/GameServer.h"
#include "server/Goods.h"

namespace server {
using namespace Tolvan::W5::Common;

struct Exploration {
    ProtoExploreFloor run;
    int day = 0, freeTaken = 0; // the free entries of that day
    int choices = 0;            // made on this floor
    std::vector<int> met;       // recruits that this run has offered
    bool conquered = false;     // the last floor is won
    using Wire = MEMBERS(Exploration, run, day, freeTaken, choices, met, conquered);
};

namespace {
using enum ExplorerandomData::Type;
constexpr int Slots = 4;
using Option = ProtoExploreFloorOption;

const ExplorefloorData* Floor(const World& world, int number) {
    return FirstRow<ExplorefloorData>(world.tables, [&](auto& row) { return row.floor == number; });
}

// The state of the run by the current tables. If an update has removed the floor or its mission, the run is over and
// pays what the last remaining floor has shown. Until that is claimed, another update can still bring the floor back.
ProtoExploreFloor Standing(const World& world, const Exploration& kept) {
    ProtoExploreFloor run = kept.run;
    if (run.Status == ExploreFloorState::Init) return run;
    const auto* floor = Floor(world, run.Floor);
    if (floor && (run.Status == ExploreFloorState::Reward || world.tables.TryGet<MissionData>(run.SectionID)))
        return run;
    while (!floor && run.Floor > 1) floor = Floor(world, --run.Floor);
    if (!floor) return {.PlayerID = run.PlayerID, .MaxFloor = run.MaxFloor, .Times = run.Times};
    run.Status = ExploreFloorState::Reward;
    run.ConfID = floor->id;
    return run;
}

// The player's exploration, brought up to date: one free entry a day, and another during its activity.
Exploration& Today(World& world, Player& player) {
    auto& kept = player.Kept<Exploration>();
    if (const auto* floor = Floor(world, kept.run.Floor))
        kept.run.SectionID = floor->challenge; // an update may have changed it
    if (std::exchange(kept.day, world.clock.Today()) != world.clock.Today()) kept.freeTaken = 0;
    const bool activity = FirstRow<ActivitymainData>(world.tables, [&](auto& row) {
        auto* round = Find(player.state.Activities, row.id);
        return row.type == ActivitymainData::Exploration && round && world.clock.Now() < (*round)->CloseTime;
    });
    kept.run.Times = std::max(0, 1 + activity - kept.freeTaken);
    kept.run.PlayerID = player.state.User->Id;
    return kept;
}

int Tell(const World& world, const Exploration& kept, OpInfo& answer) {
    answer.ExploreFloor = engine::New(Standing(world, kept));
    return ErrorCode::OK;
}

// A gift is of use to a hero who can take it and doesn't have it yet.
bool Suits(const DataManager& tables, const ExplorerandomData& gift, const ProtoExploreFloorHero& hero) {
    auto& actor = tables.TryGet<ActorData>(hero.HeroID);
    if (!actor) return false;
    const auto names = [&](const std::string& ids) { return ids.find(std::to_string(gift.optionId)) != ids.npos; };
    switch (gift.type) {
    case Weapon: {
        auto& weapon = tables.TryGet<WeaponData>(gift.optionId);
        return weapon && weapon->user == hero.HeroID && hero.WeaponID != gift.optionId && !names(actor->weaponId);
    }
    case RuneSkill: return hero.ActiveSkillID != gift.optionId && !names(actor->skillId1);
    case PassiveSkill: return !std::ranges::count(hero.PassiveSkillIDList, gift.optionId) && !names(actor->skillId2);
    default: return false;
    }
}

// What a door of this group could hide. Group 0 is that of all gifts.
std::vector<Option> Candidates(const DataManager& tables, const Exploration& kept, int group) {
    std::vector<Option> found;
    for (auto& [id, row] : *tables.TryGetAll<ExplorerandomData>()) {
        if (group ? row->group != group : row->type == Recruit) continue;
        if (std::ranges::count(kept.run.Options, id, [](auto& option) { return option->ID; })) continue;
        if (row->type == Recruit && int(kept.run.Heros.size()) < Slots && !std::ranges::count(kept.met, row->optionId))
            found.push_back({.ID = id, .OptionID = row->optionId});
        for (auto& [slot, hero] : kept.run.Heros)
            if (Suits(tables, *row, *hero))
                found.push_back({.ID = id, .HeroID = hero->HeroID, .OptionID = row->optionId});
    }
    return found;
}

// Draws the doors of the floor's next choice. When it has no more, the fight is next.
void Offer(World& world, Exploration& kept) {
    auto& run = kept.run;
    run.Options.clear();
    if (const auto* floor = Floor(world, run.Floor))
        for (auto* door : {&floor->exploreRandomId1, &floor->exploreRandomId2, &floor->exploreRandomId3}) {
            const int group = Lenient::Part<int>(*door, kept.choices);
            if (group == 0) continue;
            auto candidates = Candidates(world.tables, kept, group);
            if (candidates.empty()) candidates = Candidates(world.tables, kept, 0);
            if (candidates.empty()) continue;
            Option option = candidates[size_t(world.random.Int(0, int(candidates.size())))];
            option.Index = int(run.Options.size()) + 1;
            if (option.HeroID == 0) kept.met.push_back(option.OptionID);
            run.Options.push_back(engine::New(option));
        }
    run.Status = run.Options.empty() ? ExploreFloorState::PreFight : ExploreFloorState::Selection;
}

void Reach(World& world, Exploration& kept, const ExplorefloorData& floor) {
    auto& run = kept.run;
    run.Floor = floor.floor;
    run.MaxFloor = std::max(run.MaxFloor, run.Floor);
    run.ConfID = floor.id;
    run.SectionID = floor.challenge;
    run.RefreshTimes = kept.choices = 0;
    Offer(world, kept);
}

void Take(ProtoExploreFloor& run, int type, const Option& option) {
    if (type == Recruit) {
        int slot = 0;
        while (run.Heros.contains(slot)) ++slot;
        run.Heros[slot] = engine::New<ProtoExploreFloorHero>({.HeroID = option.OptionID, .Index = slot});
    }
    for (auto& [slot, hero] : run.Heros) {
        if (hero->HeroID != option.HeroID) continue;
        if (type == Weapon) hero->WeaponID = option.OptionID;
        if (type == RuneSkill) hero->ActiveSkillID = option.OptionID;
        if (type == PassiveSkill) hero->PassiveSkillIDList.push_back(option.OptionID);
    }
}
} // namespace

// A battle that the player left without a result is fought again.
OPERATION(ExploreFloorGet) {
    auto& kept = Today(server.world, player);
    if (kept.run.Status == ExploreFloorState::Fighting) kept.run.Status = ExploreFloorState::PreFight;
    if (player.fighting == kept.run.SectionID) player.fighting = 0;
    return Tell(server.world, kept, answer);
}

OPERATION(ExploreFloorEnter) {
    auto& kept = Today(server.world, player);
    const auto* first = Floor(server.world, 1);
    if (!first) return ErrorCode::MissConfig;
    if (kept.run.Status != ExploreFloorState::Init) return ErrorCode::OpFault;
    if (kept.run.Times > 0) {
        ++kept.freeTaken;
        --kept.run.Times;
    } else {
        Deal deal{server, player, answer};
        const auto pay = [&](int ticket) { return deal.Pay(Amounts::Of(Setting(server.world.tables, ticket))); };
        if (pay(settings::ExploreTicket) != ErrorCode::OK)
            if (const int refusal = pay(settings::SecondExploreTicket)) return refusal;
    }
    Reach(server.world, kept, *first);
    return Tell(server.world, kept, answer);
}

OPERATION(ExploreFloorChoose) {
    auto& kept = Today(server.world, player);
    auto& run = kept.run;
    if (run.Status != ExploreFloorState::Selection) return ErrorCode::OpFault;
    if (request.Int32_0 < 1 || request.Int32_0 > int(run.Options.size())) return ErrorCode::DoesNotExist;
    const Option option = *run.Options[size_t(request.Int32_0 - 1)];
    if (auto& row = server.world.tables.TryGet<ExplorerandomData>(option.ID)) Take(run, row->type, option);
    ++kept.choices;
    Offer(server.world, kept);
    return Tell(server.world, kept, answer);
}

OPERATION(ExploreFloorRefresh) {
    auto& kept = Today(server.world, player);
    auto& run = kept.run;
    const bool recruits = std::ranges::any_of(run.Options, [](auto& option) { return option->HeroID == 0; });
    if (run.Status != ExploreFloorState::Selection || recruits) return ErrorCode::OpFault;
    const auto* cost =
        FirstRow<CostData>(server.world.tables, [&](auto& row) { return row.times == run.RefreshTimes; });
    if (!cost || cost->exploreCost.empty()) return ErrorCode::OverTheLimit;
    if (const int refusal = Deal{server, player, answer}.Pay(Amounts::Of(cost->exploreCost))) return refusal;
    ++run.RefreshTimes;
    const auto before = run.Options;
    const auto isNew = [&](auto& option) {
        return std::ranges::none_of(before,
                                    [&](auto& old) { return old->ID == option->ID && old->HeroID == option->HeroID; });
    };
    DealAnew([&] { Offer(server.world, kept); }, [&] { return std::ranges::any_of(run.Options, isNew); });
    return Tell(server.world, kept, answer);
}

OPERATION(ExploreFloorSwapLocation) {
    auto& kept = Today(server.world, player);
    const int from = request.Int32_0, to = request.Int32_1;
    if (kept.run.Status != ExploreFloorState::PreFight || to < 0 || to >= Slots) return ErrorCode::OpFault;
    if (!kept.run.Heros.contains(from)) return ErrorCode::HeroNotExists;
    for (auto& [slot, hero] : std::exchange(kept.run.Heros, {})) {
        hero->Index = slot == from ? to : slot == to ? from : slot;
        kept.run.Heros[hero->Index] = hero;
    }
    return Tell(server.world, kept, answer);
}

OPERATION(CreateBattle4ExploreFloor) {
    auto& kept = Today(server.world, player);
    auto& run = kept.run;
    if (run.Status != ExploreFloorState::PreFight && run.Status != ExploreFloorState::Fighting)
        return ErrorCode::OpFault;
    run.Status = ExploreFloorState::Fighting;
    player.fighting = run.SectionID;
    return Tell(server.world, kept, answer);
}

bool IsFloor(const MissionData& mission) { return mission.settlementType == MissionData::Exploration; }

bool SettleFloor(GameServer& server, Player& player, const OpInfo& request, OpInfo& answer) {
    World& world = server.world;
    const auto& run = player.Kept<Exploration>().run;
    if (run.Status != ExploreFloorState::Fighting || player.fighting != run.SectionID) return false;
    player.fighting = 0;
    auto& kept = Today(world, player);
    const bool won = request.BattleReslut && request.BattleReslut->State;
    answer.BattleReslut = engine::New<ProtoBattleResult>({.State = won});
    if (auto& mission = world.tables.TryGet<MissionData>(run.SectionID); mission && won)
        Deal{server, player, answer}.Give({{GoldId, mission->gold}}, OriginType::Battle);
    if (const auto* next = won ? Floor(world, run.Floor + 1) : nullptr) {
        Reach(world, kept, *next);
    } else {
        kept.run.Status = ExploreFloorState::Reward;
        kept.conquered = won;
    }
    Tell(world, kept, answer);
    return true;
}

// A run pays what its deepest floor has shown, and twice that if even the last one was won.
OPERATION(ExploreFloorReward) {
    auto& kept = Today(server.world, player);
    const ProtoExploreFloor run = Standing(server.world, kept);
    if (run.Status != ExploreFloorState::Reward) return ErrorCode::RewardNotExists;
    if (const auto* floor = Floor(server.world, run.Floor))
        Deal{server, player, answer}.Give(Amounts::Of(floor->reward, kept.conquered ? 2 : 1), OriginType::ExploreFloor);
    kept = {.run = {.MaxFloor = kept.run.MaxFloor}, .day = kept.day, .freeTaken = kept.freeTaken};
    return Tell(server.world, Today(server.world, player), answer);
}

} // namespace server
