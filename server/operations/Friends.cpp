// The other players of this server, as far as one can see them.
#include "game/net/wire/PlayerRecords.h"
#include "game/net/wire/SocialRecords.h"
#include "server/GameServer.h"
#include "server/Goods.h"

namespace server {
using namespace Tolvan::W5::Common;

static Ptr<ProtoFriend> CardOf(const Player& player) {
    auto& user = *player.state.User;
    auto card =
        engine::New<ProtoFriend>({.Id = user.Id, .Name = user.Name, .HeadIcon = user.HeadIcon, .Level = user.Level});
    if (!player.state.Heros.empty()) {
        auto& hero = *player.state.Heros.begin()->second;
        card->HeroID = hero.Id, card->HeroStar = hero.Star, card->HeroFashion = hero.FashionId;
    }
    return card;
}

OPERATION(GetFriends) {
    answer.Friends = player.state.Friends;
    return ErrorCode::OK;
}

OPERATION(FriendFind) {
    for (auto& [token, other] : server.world.Players())
        if (other.get() != &player && std::to_string(other->state.User->Id) == request.S_0)
            return answer.Friends[other->state.User->Id] = CardOf(*other), ErrorCode::OK;
    return ErrorCode::NoPlayer;
}

OPERATION(FriendRecommend) {
    constexpr size_t most = 10;
    for (auto& [token, other] : server.world.Players())
        if (other.get() != &player && answer.Friends.size() < most)
            answer.Friends[other->state.User->Id] = CardOf(*other);
    return ErrorCode::OK;
}

} // namespace server
