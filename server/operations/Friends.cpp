// The other players of this server: finding them, asking them, and being friends.
#include "server/Friends.h"

#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/net/wire/SocialRecords.h"
#include "server/Doings.h"
#include "server/GameServer.h"
#include "server/Goods.h"
#include "server/Townsfolk.h"
#include "server/web/OwnAccounts.h"

namespace server {
using namespace Tolvan::W5::Common;
using enum FriendState;

static constexpr int MostOfAKind = 50; // of friends, of requests that the player has sent, and of requests from others
static constexpr size_t Recommended = 10;
// While a client is asleep, far more requests may come and make way for others than its list has room for.
static constexpr size_t KeptPartings = 500;

struct Visits {
    engine::DateTime last;
    using Wire = MEMBERS(Visits, last);
};

// A client that was away for a while logs in again but keeps its old records, so it is told which are gone.
struct Partings {
    std::vector<int64_t> ids; // the latest ones
    using Wire = MEMBERS(Partings, ids);
};

static Ptr<ProtoFriend> Gone(int64_t id) {
    return engine::New<ProtoFriend>({.Id = id, .Status = ObjectStatus::Deleted});
}

// The townsfolk's last visits were between some minutes and some days ago.
static engine::DateTime LastLogin(const World& world, const Player& player) {
    const int64_t id = player.state.User->Id, turn = id * 5 % 13;
    if (IsMadeUp(id)) return world.clock.Now().AddSeconds(-double(turn * turn * turn + 1) * 180);
    const engine::DateTime last = player.Kept<Visits>().last;
    return last == engine::DateTime() ? player.energyAt : last; // a file from before visits were kept
}

static Ptr<ProtoFriend> CardOf(const World& world, const Player& player, FriendState state) {
    auto& user = *player.state.User;
    auto card = engine::New<ProtoFriend>({.Id = user.Id,
                                          .Name = user.Name,
                                          .LoginAt = LastLogin(world, player).ticks,
                                          .State = state,
                                          .HeadIcon = user.HeadIcon,
                                          .Level = user.Level});
    if (!player.state.Heros.empty()) {
        auto& hero = *player.state.Heros.begin()->second;
        card->HeroID = hero.Id;
        card->HeroStar = hero.Star;
        card->HeroFashion = hero.FashionId;
    }
    return card;
}

static FriendState StateWith(const Player& player, int64_t other) {
    auto* card = Find(player.state.Friends, other);
    return card ? (*card)->State : Temp;
}

int CountFriends(const Player& player, FriendState state) {
    return int(std::ranges::count_if(player.state.Friends, [=](auto& entry) { return entry.second->State == state; }));
}

bool CanMakeAFriend(const World& world, const Player& player) {
    return CountFriends(player, Friend) < MostOfAKind &&
           std::ranges::any_of(MadeUpIds(world), [&](int64_t id) { return StateWith(player, id) != Friend; });
}

// Gives the holder a record of the other player in this state. `Temp` removes the record.
static void Hold(const World& world, Player& holder, int64_t id, FriendState state, OpInfo& told) {
    auto& parted = holder.Kept<Partings>().ids;
    std::erase(parted, id);
    if (const auto other = state == Temp ? nullptr : Anybody(world, id, LanguageOf(holder))) {
        told.Friends[id] = holder.state.Friends[id] = CardOf(world, *other, state);
        return;
    }
    holder.state.Friends.erase(id);
    told.Friends[id] = Gone(id);
    parted.push_back(id);
    if (parted.size() > KeptPartings) parted.erase(parted.begin());
}

void TellPartings(const Player& player, OpInfo& told) {
    for (int64_t id : player.Kept<Partings>().ids) told.Friends[id] = Gone(id);
}

// The oldest request that waits for the player makes way, or a stranger with some accounts could keep all others from
// asking. Its sender keeps their own record, and asks again only when there is room, so nobody pushes out the rest.
static void MakeRoomForARequest(const World& world, Player& player, OpInfo& told) {
    if (CountFriends(player, Confirm) < MostOfAKind) return;
    auto& friends = player.state.Friends;
    const auto waits = [](auto& entry) { return entry.second->State == Confirm; };
    Hold(world, player, std::ranges::find_if(friends, waits)->first, Temp, told);
}

static int Relate(GameServer& server, Player& player, int64_t id, FriendState state, OpInfo& answer) {
    Hold(server.world, player, id, state, answer);
    if (Player* other = server.world.Change(id)) {
        OpInfo push;
        if (state == Request) MakeRoomForARequest(server.world, *other, push);
        Hold(server.world, *other, player.state.User->Id, state == Request ? Confirm : state, push);
        if (state == Friend) CountDeeds(server.world, *other, {{Deed::MakeFriend}}, push);
        server.Push(*other, std::move(push));
    }
    return ErrorCode::OK;
}

// Whoever hasn't been here since then counts as having left the game.
static engine::DateTime WeekAgo(const World& world) { return world.clock.Now().AddSeconds(-7 * 86400.0); }

// Makes room for a new request by withdrawing one to a player who has left, and so never answers. Requests to others
// stay, or a player could ask them again and again.
static bool WithdrawRequestToWhoeverLeft(GameServer& server, Player& player) {
    const engine::DateTime weekAgo = WeekAgo(server.world);
    const auto found = std::ranges::find_if(player.state.Friends, [&](auto& entry) {
        const Player* other = server.world.Find(entry.first);
        return entry.second->State == Request && (!other || LastLogin(server.world, *other) < weekAgo);
    });
    if (found == player.state.Friends.end()) return false;
    OpInfo news;
    Relate(server, player, found->first, Temp, news);
    server.Push(player, std::move(news));
    return true;
}

static int Befriend(GameServer& server, Player& player, int64_t id, OpInfo& answer) {
    const auto other = Anybody(server.world, id);
    if (!other) return ErrorCode::NoPlayer;
    if (CountFriends(player, Friend) >= MostOfAKind) return ErrorCode::FriendLimit;
    if (CountFriends(*other, Friend) >= MostOfAKind) return ErrorCode::TheFriendLimit;
    return Relate(server, player, id, Friend, answer);
}

static void RenewCards(const World& world, Player& player, OpInfo& told) {
    for (auto& [id, card] : OrderedMap(player.state.Friends)) Hold(world, player, id, card->State, told);
}

OpInfo CardsOf(const World& world, const Player& player, const std::set<int64_t>& others) {
    OpInfo news;
    for (const int64_t id : others) {
        const FriendState state = StateWith(player, id);
        if (const Player* other = world.Find(id); other && state != Temp)
            news.Friends[id] = CardOf(world, *other, state);
    }
    return news;
}

void Arrive(GameServer& server, Player& player) {
    const bool first = std::exchange(player.Kept<Visits>().last, server.world.clock.Now()) == engine::DateTime();
    OpInfo unsaid;
    if (const auto folk = MadeUpIds(server.world); first && folk.size() >= 2) {
        Hold(server.world, player, folk[0], Friend, unsaid);
        Hold(server.world, player, folk[1], Confirm, unsaid);
    }
    RenewCards(server.world, player, unsaid);
    server.LooksDifferent(player);
}

OPERATION(GetFriends) {
    RenewCards(server.world, player, answer);
    return ErrorCode::OK;
}

OPERATION(FriendFind) {
    const int id = engine::ToInt(request.S_0.value_or(""));
    const auto other = std::to_string(id) == request.S_0 ? Anybody(server.world, id, LanguageOf(player)) : nullptr;
    if (!other) return ErrorCode::NoPlayer;
    answer.Friends[id] = CardOf(server.world, *other, Temp);
    return ErrorCode::OK;
}

// First real players, drawn by lot from those who haven't left: the latest visitors could all be one stranger's
// accounts. The townsfolk fill the rest of the list.
OPERATION(FriendRecommend) {
    World& world = server.world;
    const engine::DateTime weekAgo = WeekAgo(world);
    auto isStranger = [&](int64_t id) {
        return id != player.state.User->Id && StateWith(player, id) != Friend && StateWith(player, id) != Request;
    };
    std::vector<std::pair<engine::DateTime, int64_t>> visitors;
    for (auto& [key, other] : world.Players())
        if (auto& user = *other->state.User; isStranger(user.Id) && user.Name != "") {
            const engine::DateTime last = LastLogin(world, *other);
            const double lot = world.random.Int(1, 1'000'000);
            visitors.emplace_back(last < weekAgo ? last : weekAgo.AddSeconds(lot), user.Id);
        }
    std::ranges::sort(visitors, std::greater());
    for (int64_t id : MadeUpIds(world))
        if (isStranger(id)) visitors.emplace_back(engine::DateTime(), id);
    visitors.resize(std::min(visitors.size(), Recommended));
    for (auto& [time, id] : visitors) answer.Friends[id] = CardOf(world, *Anybody(world, id, LanguageOf(player)), Temp);
    return ErrorCode::OK;
}

OPERATION(FriendRequest) {
    const int64_t id = request.Int64_0;
    const auto other = Anybody(server.world, id);
    if (!other) return ErrorCode::NoPlayer;
    if (id == player.state.User->Id) return ErrorCode::SameUser;
    const FriendState state = StateWith(player, id);
    if (state == Friend) return ErrorCode::IsAlreadyAFriend;
    if (state == Confirm || IsMadeUp(id)) return Befriend(server, player, id, answer);
    if (state == Request) {
        const bool waits = StateWith(*other, player.state.User->Id) == Confirm;
        if (waits || CountFriends(*other, Confirm) >= MostOfAKind) return ErrorCode::RepeatApplication;
    } else if (CountFriends(player, Request) >= MostOfAKind && !WithdrawRequestToWhoeverLeft(server, player)) {
        return ErrorCode::ApplyForMaximumCap;
    }
    return Relate(server, player, id, Request, answer);
}

OPERATION(FriendAgree) {
    if (StateWith(player, request.Int64_0) != Confirm) return ErrorCode::DoesNotExist;
    return Befriend(server, player, request.Int64_0, answer);
}

OPERATION(FriendReject) {
    if (StateWith(player, request.Int64_0) != Confirm) return ErrorCode::DoesNotExist;
    return Relate(server, player, request.Int64_0, Temp, answer);
}

OPERATION(FriendDelete) {
    if (StateWith(player, request.Int64_0) != Friend) return ErrorCode::DoesNotExist;
    return Relate(server, player, request.Int64_0, Temp, answer);
}

} // namespace server
