// The login of a channel's member, and what the channel reports for one: purchases, coupons, its deletion.
#include "server/web/Accounts.h"

#include "game/config/rows/ShopRows.h"
#include "game/net/web/Responses.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/GameServer.h"
#include "server/Goods.h"
#include "server/Mail.h"
#include "server/Purchases.h"
#include "server/web/OwnAccounts.h"
#include "server/web/Owner.h"
#include "server/web/WebCall.h"

namespace server {

struct MemberAccount { // by the member's id
    std::string salt, digest;
    std::string player; // its key
    using Wire = MEMBERS(MemberAccount, salt, digest, player);

    // A channel's secrets are long and random, so a quick digest is enough.
    bool Knows(const std::string& secret) const { return engine::Sha1Hex(salt + secret) == digest; }
};

static bool IsName(const std::string& text) { return !text.empty() && text.size() <= 128 && IsPlainText(text); }

// One publisher sends the member's id as its secret too. Such an id is kept only as a digest.
static std::string MemberOf(const WebCall& call) {
    const std::string id = call.Field("u");
    return id == call.Field("p") ? "digest " + engine::Sha1Hex(id) : id;
}

void OpenAccount(World& world, const std::string& member, const std::string& secret, const std::string& playerKey) {
    const std::string salt = engine::Hex(engine::SecureRandom(8));
    world.store.Change<MemberAccount>(member) = {salt, engine::Sha1Hex(salt + secret), playerKey};
}

static constexpr std::string_view OfMember = "member "; // the key of a player whom a member has made starts with this

std::string MemberWhoMade(const Player& player) {
    return player.key.starts_with(OfMember) ? player.key.substr(OfMember.size()) : "";
}

void ForgetMember(World& world, const Player& player) {
    const std::string member = MemberWhoMade(player);
    const auto* account = world.store.Look<MemberAccount>(member); // it may lead to another player by now
    if (account && account->player == player.key) world.store.Remove<MemberAccount>(member);
}

WEB_CALL(API_Login) {
    World& world = server.world;
    const std::string member = MemberOf(call), secret = call.Field("p");
    if (IsOwnLogin(call)) return OwnLogin(server, call);
    if (!IsName(call.Field("u"))) return Refusal(ErrorCode::NoUser);
    const Owner owner(server, call);
    const MemberAccount* account = world.store.Look<MemberAccount>(member);
    const bool known = account && account->Knows(secret);
    if (secret.empty() || (account && !known && !owner)) return Refusal(ErrorCode::PasswordError);

    std::string key = account ? account->player : owner.Forgotten(member);
    if (key.empty()) key = std::string(OfMember) + member;
    const bool isNew = !world.Players().contains(key);
    Player* found = server.LetIn(key, call.from);
    if (!found) return Refusal(ErrorCode::WaitAMoment);
    Player& player = *found;
    if (!known) OpenAccount(world, member, secret, key);
    auto& user = *player.state.User;
    if (isNew) user.Name = ""; // the client asks for one
    owner.Remember(player, member);
    const Response_GetLoginToken reply{
        .UserId = user.Id, .Token = GrantToken(world, player, call), .First = isNew, .RealName = true};
    return engine::ToJson(reply);
}

// OK if the platform's call is that of a member with a player, else why not.
static int Doubt(const World& world, const WebCall& call) {
    const MemberAccount* account = world.store.Look<MemberAccount>(MemberOf(call));
    if (!account || !world.Players().contains(account->player)) return ErrorCode::NoUser;
    return account->Knows(call.Field("p")) ? ErrorCode::OK : ErrorCode::PasswordError;
}

static Player& PlayerOfMember(World& world, const WebCall& call) {
    return world.PlayerAt(world.store.Look<MemberAccount>(MemberOf(call))->player);
}

// The aggregating channel has checked its member's real name.
WEB_CALL(API_QUICKSDK_AUTH) {
    if (const int doubt = Doubt(server.world, call)) return Refusal(doubt);
    Player& player = *server.LetIn(server.world.store.Look<MemberAccount>(MemberOf(call))->player, call.from);
    player.Kept<Logins>().realName = call.Field("realname") == "1";
    SetAge(player, std::clamp(engine::ToInt(call.Field("age")), 0, 150));
    return Refusal(ErrorCode::OK);
}

// A coupon is a gift code that comes through the platform.
WEB_CALL(API_ChannelCoupon) {
    if (const int doubt = Doubt(server.world, call)) return Refusal(doubt);
    Player& player = PlayerOfMember(server.world, call);
    OpInfo news;
    if (const int refusal = Redeem(server.world, player, call.Field("code"), news)) return Refusal(refusal);
    server.Push(player, std::move(news));
    return Refusal(ErrorCode::OK);
}

// The member is deleted, and its player with it. The client's next request finds that its token is no longer valid.
WEB_CALL(API_ChannelWithdrawal) {
    World& world = server.world;
    const int doubt = Doubt(world, call);
    if (doubt) return Refusal(doubt == ErrorCode::NoUser ? ErrorCode::OK : doubt); // the call may come twice
    const Player& player = PlayerOfMember(world, call);
    ForgetAccounts(world, player);
    world.Remove(player);
    world.store.Remove<MemberAccount>(MemberOf(call));
    return Refusal(ErrorCode::OK);
}

// No money has been paid: the stand-in channel only reports that the player has pressed its button.
WEB_CALL(API_ChannelOrder) {
    World& world = server.world;
    if (const int doubt = Doubt(world, call)) return Refusal(doubt);

    int wanted = 0; // several rows may share a product
    engine::ParseJson(call.Field("uniqueId"), [&](const engine::JsonValue& uniqueId) {
        if (auto* member = engine::JsonMember(uniqueId, "rechargeID")) engine::ReadJson(*member, wanted);
    });
    const std::string product = call.Field("product"), order = call.Field("order");
    auto* row = FirstRow<RechargeData>(
        world.tables, [&](auto& one) { return one.GoogleProductId == product && (wanted == 0 || one.id == wanted); });
    if (!row || product.empty() || !IsName(order)) return Refusal(ErrorCode::PurchaseError);

    return Refusal(Credit(server, PlayerOfMember(world, call), *row, order, call.Field("late") == "1"));
}

} // namespace server
