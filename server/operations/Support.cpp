// The board of calls for help. A battle names only its mission and the caller, so no such pair is on the board twice.
#include "server/Support.h"

#include "game/config/TextList.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/net/wire/SocialRecords.h"
#include "server/GameServer.h"
#include "server/Mail.h"
#include "server/Strength.h"
#include "server/Townsfolk.h"
#include "server/web/OwnAccounts.h"

#include <cmath>

namespace server {
using namespace Tolvan::W5::Common;

static constexpr int ThankYouBox = 37000821;
static constexpr int CallsADay = 5, FromFriends = 2, MostAllies = 10;
static constexpr double LongestWay = 10 * 60; // seconds for which a helper keeps others off a call

struct SupportDay {
    int day = 0;       // of the board
    int calls = 0;     // ever posted, to number them
    int64_t owner = 0; // of the call that the player last set out for
    engine::DateTime setOutAt;
    using Wire = MEMBERS(SupportDay, day, calls, owner, setOutAt);
};

bool IsCallForHelp(const MissionData& mission) { return mission.chapter == chapter_ids::CallsForHelp; }

static bool IsFriend(const Player& player, int64_t other) {
    auto* card = Find(player.state.Friends, other);
    return card && (*card)->State == FriendState::Friend;
}

static bool IsCleared(const Ptr<ProtoCarnival>& call) { return call->State == CarnivalState::Clear; }

static bool AllCleared(const ProtoFC& board) { return board.Progress >= CallsADay; }

static Ptr<ProtoCarnival> CallOf(const ProtoFC& board, int mission, int64_t owner) {
    const auto fits = [&](auto& call) { return call->SectionId == mission && call->FriendId == owner; };
    for (auto& [place, call] : board.Carnivals)
        if (fits(call)) return call;
    const auto ally = std::ranges::find_if(board.AllyList, fits);
    return ally == board.AllyList.end() ? nullptr : *ally;
}

// The missions whose foes are about as strong as the player's team, or a little more: foes don't take the first turn.
static std::vector<int> MissionsFor(World& world, const Player& player) {
    constexpr double ahead = 1.05;
    const double wanted = ahead * StrengthOf(world, player, TeamFor(world, player, chapter_ids::CallsForHelp));
    std::vector<std::pair<double, int>> byDistance;
    if (auto rows = world.tables.TryGetAll<MissionData>())
        for (auto& [id, row] : *rows)
            if (IsCallForHelp(*row))
                byDistance.emplace_back(std::abs(std::log(StrengthOfFoes(world, *row) / wanted)), id);
    std::ranges::sort(byDistance);
    std::vector<int> missions;
    for (auto [distance, id] : byDistance)
        if (std::ssize(missions) <= CallsADay) missions.push_back(id); // one more than needed, for some choice
    world.random.Shuffle(missions);
    return missions;
}

// A few friends, then strangers, real and made up alike, then the other friends.
static std::vector<int64_t> OwnersFor(World& world, const Player& player) {
    std::vector<int64_t> everybody = MadeUpIds(world), owners, strangers;
    for (auto& [key, other] : world.Players())
        if (auto& user = *other->state.User; user.Id != player.state.User->Id && !user.Name.value_or("").empty())
            everybody.push_back(user.Id);
    world.random.Shuffle(everybody);
    for (int64_t id : everybody) (IsFriend(player, id) ? owners : strangers).push_back(id);
    owners.insert(owners.begin() + std::min<ptrdiff_t>(FromFriends, std::ssize(owners)), strangers.begin(),
                  strangers.end());
    return owners;
}

static Ptr<ProtoCarnival> NewCall(World& world, Player& player, int mission, const Player& caller) {
    const engine::DateTime now = world.clock.Now(), lately = now.AddSeconds(-world.random.Int(0, 3 * 3600));
    auto& owner = *caller.state.User;
    return engine::New<ProtoCarnival>({.Id = ++player.Kept<SupportDay>().calls,
                                       .SectionId = mission,
                                       .Time = std::max({lately, now.Date(), FirstSeen(caller)}),
                                       .Level = owner.Level,
                                       .Belt = int(owner.Belt),
                                       .FriendId = owner.Id,
                                       .FriendName = owner.Name,
                                       .HeadIcon = owner.HeadIcon});
}

// Every place that isn't cleared gets a call that wasn't on the board before. A battle for an old call is void.
static void PostCalls(World& world, Player& player) {
    if (auto& fought = world.tables.TryGet<MissionData>(player.fighting); fought && IsCallForHelp(*fought))
        player.fighting = 0;
    ProtoFC& board = *player.state.FC;
    const ProtoFC before = board;
    auto missions = MissionsFor(world, player);
    auto owners = OwnersFor(world, player);
    for (auto& [place, call] : board.Carnivals)
        if (IsCleared(call)) {
            std::erase(missions, call->SectionId);
            std::erase(owners, call->FriendId);
        }

    std::vector<int> places{1, 2, 3, 4, 5};
    world.random.Shuffle(places);
    for (int place : places) {
        if (auto* call = Find(board.Carnivals, place); call && IsCleared(*call)) continue;
        for (int64_t owner : owners) {
            const auto mission = std::ranges::find_if(missions, [&](int id) { return !CallOf(before, id, owner); });
            if (mission == missions.end()) continue;
            board.Carnivals[place] = NewCall(world, player, *mission, *Anybody(world, owner));
            missions.erase(mission);
            std::erase(owners, owner);
            break;
        }
    }
}

// Each friend calls once a day. The call stays for that day, even if the friendship ends.
static void ListAllies(World& world, Player& player) {
    ProtoFC& board = *player.state.FC;
    for (auto& [id, card] : player.state.Friends) {
        if (std::ssize(board.AllyList) >= MostAllies) return;
        if (!IsFriend(player, id) || std::ranges::count(board.AllyList, id, [](auto& call) { return call->FriendId; }))
            continue;
        const auto ally = Anybody(world, id);
        const auto missions = MissionsFor(world, player);
        const auto mission = std::ranges::find_if(missions, [&](int each) { return !CallOf(board, each, id); });
        if (ally && mission != missions.end()) board.AllyList.push_back(NewCall(world, player, *mission, *ally));
    }
}

// Whether a friend of the caller is fighting that mission for them. Strangers keep nobody off a call: one with many
// accounts could close them all.
static bool IsTaken(const World& world, const Player& player, const ProtoCarnival& call) {
    const Player* caller = world.Find(call.FriendId);
    if (!caller) return false;
    return std::ranges::any_of(caller->state.Friends, [&](auto& entry) {
        const Player* other = IsFriend(*caller, entry.first) ? world.Find(entry.first) : nullptr;
        if (!other || other == &player || other->fighting != call.SectionId) return false;
        auto& way = other->Kept<SupportDay>();
        return way.owner == call.FriendId && world.clock.Now() < way.setOutAt.AddSeconds(LongestWay);
    });
}

// The townsfolk sign their calls in the language in which the reader has logged in.
static void RenewCalls(const World& world, Player& player) {
    const auto renew = [&](ProtoCarnival& call) {
        if (IsMadeUp(call.FriendId)) call.FriendName = MadeUpName(world, call.FriendId, LanguageOf(player));
        if (call.State == CarnivalState::Clear) return;
        call.State = IsTaken(world, player, call) ? CarnivalState::Parades : CarnivalState::Emergency;
    };
    for (auto& [place, call] : player.state.FC->Carnivals) renew(*call);
    for (auto& call : player.state.FC->AllyList) renew(*call);
}

static bool IsOfToday(const World& world, const Player& player) {
    return player.state.FC && player.Kept<SupportDay>().day == world.clock.Today();
}

static int ShowBoard(World& world, Player& player, OpInfo& answer) {
    if (!IsOfToday(world, player)) {
        player.Kept<SupportDay>().day = world.clock.Today();
        player.state.FC = engine::New<ProtoFC>({.Id = player.state.User->Id});
        PostCalls(world, player);
    }
    ListAllies(world, player);
    RenewCalls(world, player);
    answer.FC = player.state.FC;
    return ErrorCode::OK;
}

OPERATION(SpaceBaseGet) { return ShowBoard(server.world, player, answer); }

OPERATION(SpaceBaseRefresh) {
    if (IsOfToday(server.world, player)) {
        if (AllCleared(*player.state.FC)) return ErrorCode::SupportCeiling;
        PostCalls(server.world, player);
    }
    return ShowBoard(server.world, player, answer);
}

// Like the box, this uses the board that the player was last shown, even if midnight has passed since.
OPERATION(CreateBattle4SpaceBase) {
    const auto call = player.state.FC ? CallOf(*player.state.FC, request.Int32_0, request.Int64_0) : nullptr;
    auto& mission = server.world.tables.TryGet<MissionData>(request.Int32_0);
    if (!call || !mission || call->State == CarnivalState::Parades) return ErrorCode::CanNotSupport;
    if (IsCleared(call)) return ErrorCode::SupportOnce;
    if (Owned(player, EnergyId) < mission->consume) return ErrorCode::AddEnergy;
    player.fighting = mission->id;
    player.Kept<SupportDay>().owner = call->FriendId;
    player.Kept<SupportDay>().setOutAt = server.world.clock.Now();
    return ErrorCode::OK;
}

bool SettleCall(Deal& deal, const MissionData& mission) {
    if (!IsCallForHelp(mission)) return false;
    Player& player = deal.player;
    const auto board = player.state.FC;
    const auto call = board ? CallOf(*board, mission.id, player.Kept<SupportDay>().owner) : nullptr;
    if (!call) return true;
    call->State = CarnivalState::Clear;
    board->Progress = int(std::ranges::count_if(board->Carnivals, [](auto& place) { return IsCleared(place.second); }));
    deal.answer.FC = board;

    // The result of such a battle shows only goods, so the gold is among them.
    Amounts thanks{{GoldId, mission.gold}};
    for (int item : Lenient::Numbers(mission.preview)) ++thanks[item];
    if (IsFriend(player, call->FriendId)) thanks.Add({{GoldId, mission.gold / 2}, {items::FriendsGift, 1}});
    Change(player, EnergyId, -mission.consume, &deal.answer);
    deal.Give(thanks, OriginType::Battle);
    return true;
}

OPERATION(SpaceBaseGetReward) {
    const auto board = player.state.FC;
    auto& box = server.world.tables.TryGet<ItemboxData>(ThankYouBox);
    if (!box) return ErrorCode::RewardNotExists;
    if (!board || !AllCleared(*board)) return ErrorCode::NotReached;
    if (board->IsReceived) return ErrorCode::RewardIsReceived;
    board->IsReceived = true;
    answer.FC = board;
    Deal{server, player, answer}.Give(Amounts::Of(box->itemId), OriginType::SpaceBase);
    return ErrorCode::OK;
}

} // namespace server
