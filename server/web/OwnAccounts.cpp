#include "server/web/OwnAccounts.h"

#include "engine/base/Strings.h"
#include "engine/io/Codec.h"
#include "engine/text/Characters.h"
#include "game/config/Editions.h"
#include "game/net/web/Responses.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/GameServer.h"
#include "server/Goods.h"
#include "server/web/Accounts.h"
#include "server/web/Owner.h"
#include "server/web/WebServer.h"

namespace server {

static constexpr int MostMisses = 5, BarredSeconds = 5 * 60;
static constexpr int BoundToAnother = 80977002, AlreadyBound = 80977004, TooManyTries = 80995001; // ids of texts
static constexpr std::string_view AsksRealNames = "7";                                            // a retail id

struct ProviderAccount { // by the provider's name and a digest of its id, which some send as the password too
    Password secret;
    std::string player;
    using Wire = MEMBERS(ProviderAccount, secret, player);
};

std::string AccountNamed(const World& world, const std::string& typed) {
    const std::string name = engine::ToLower(typed);
    for (const std::string& earlier : {name, name + " "}) // as an earlier version kept it
        if (world.store.Look<OwnAccount>(earlier)) return earlier;
    return engine::BareLetters(name);
}

// Wrong secrets in a row, and until when no more are checked.
struct Tries {
    int OwnAccount::* misses;
    engine::DateTime OwnAccount::* barredUntil;
};
static constexpr Tries OnItsDevice{&OwnAccount::missesOnDevice, &OwnAccount::barredOnDevice};
static constexpr Tries AtHome{&OwnAccount::missesAtHome, &OwnAccount::barredAtHome};
static constexpr Tries Elsewhere{&OwnAccount::misses, &OwnAccount::barredUntil};

static void BeginAnew(OwnAccount& account, const Tries& tries) {
    account.*tries.misses = 0;
    account.*tries.barredUntil = {};
}

std::string HomeOf(const WebCall& call) { return engine::Sha1Hex(HouseholdOf(call.from)); }

int Prove(GameServer& server, const WebCall& call, const std::string& name, Password OwnAccount::* secret,
          const std::string& text) {
    World& world = server.world;
    const auto* known = world.store.Look<OwnAccount>(name);
    if (!known) return ErrorCode::NoUser;
    const std::string home = HomeOf(call);
    const std::string device = call.Field("d").empty() ? "" : engine::Sha1Hex(call.Field("d"));
    const bool isItsDevice = !device.empty() && device == known->device;
    const Tries& tries = isItsDevice ? OnItsDevice : home == known->home ? AtHome : Elsewhere;
    const bool isStranger = &tries == &Elsewhere;

    const auto now = world.clock.Now();
    const double barred = (known->*tries.barredUntil).SecondsSince(now);
    if (barred > 0 && barred <= BarredSeconds) return TooManyTries; // if it is longer, the clock was put back
    if (isStranger && !server.TakesGuesses(call.from)) return TooManyTries;
    const bool right = call.passwords.Fits(text, known->*secret);
    OwnAccount& account = world.store.Change<OwnAccount>(name);
    if (!right) {
        if (isStranger) server.NoteGuess(call.from);
        if (++(account.*tries.misses) >= MostMisses) account.*tries.barredUntil = now.AddSeconds(BarredSeconds);
        return ErrorCode::PasswordError;
    }
    BeginAnew(account, tries);
    if (std::exchange(account.home, home) != home) BeginAnew(account, AtHome);
    if (!device.empty() && std::exchange(account.device, device) != device) BeginAnew(account, OnItsDevice);
    return ErrorCode::OK;
}

// Only the aggregating edition sends the number of the channel that it runs in, instead of its own retail id.
static int EditionOf(int retail) {
    return engine::IsListed<TargetRetail>(retail) ? retail : int(TargetRetail::China_QUICKSDK_1004);
}

std::string GrantToken(World& world, Player& player, const WebCall& login) {
    constexpr size_t longestBase = 300; // a caller can send any text for its host
    player.Kept<Logins>().base = login.base.substr(0, longestBase);
    if (!login.Field("r").empty()) player.Kept<Logins>().edition = EditionOf(engine::ToInt(login.Field("r")));
    if (!login.language.empty()) player.Kept<Logins>().language = login.Language();
    return world.NewToken(player.key);
}

const std::string& LanguageOf(const Player& player) { return player.Kept<Logins>().language; }

std::string AddressFor(const Player& player, const std::string& address) {
    const std::string& base = player.Kept<Logins>().base;
    return base.empty() ? address : base + address.substr(address.find('/', address.find("//") + 2));
}

bool InEditionOf(const Player& player, std::string_view editions) {
    if (editions.empty() || editions == "0") return false;
    const int own = player.Kept<Logins>().edition;
    return own == 0 || std::ranges::count(engine::Split(editions, "|"), std::to_string(own)) > 0;
}

Player* NewNamelessPlayer(GameServer& server, const WebCall& login) {
    Player* player = server.LetIn("own " + engine::Hex(engine::SecureRandom(12)), login.from);
    if (player) player->state.User->Name = ""; // the client asks for one
    return player;
}

void ForgetAccounts(World& world, const Player& player) {
    const Logins& logins = player.Kept<Logins>();
    if (!logins.guest.empty()) world.store.Remove<GuestAccount>(logins.guest);
    for (const std::string& provider : logins.providers) world.store.Remove<ProviderAccount>(provider);
    ForgetMember(world, player);
}

Player* PlayerOfToken(World& world, const std::string& token) {
    const std::string key = token.empty() ? "" : world.KeyOf(token);
    return world.Players().contains(key) ? &world.PlayerAt(key) : nullptr;
}

void SetAge(Player& player, int age) { player.state.DictI32[Tolvan::W5::Common::VaryType::ChargeTips] = age; }

// ---- logins

static bool IsProvider(const std::string& method) {
    return method == "google" || method == "facebook" || method == "gamecenter";
}

static std::string ProviderKey(const WebCall& call) {
    return call.Field("method") + " " + engine::Sha1Hex(call.Field("u"));
}

static int ProviderFault(const WebCall& call) {
    if (!IsProvider(call.Field("method"))) return ErrorCode::UnSupported;
    if (call.Field("u").empty()) return ErrorCode::NoUser;
    return call.Field("p").empty() ? ErrorCode::PasswordError : ErrorCode::OK;
}

static bool HasProvider(const Logins& logins, const std::string& name) {
    return std::ranges::any_of(logins.providers, [&](auto& one) { return one.substr(0, one.find(' ')) == name; });
}

static void Bind(World& world, Player& player, const WebCall& call) {
    world.store.Change<ProviderAccount>(ProviderKey(call)) = {call.passwords.New(call.Field("p")), player.key};
    if (auto& logins = player.Kept<Logins>(); !HasProvider(logins, call.Field("method")))
        logins.providers.push_back(ProviderKey(call));
}

template <class Reply>
static std::string Granted(GameServer& server, Player& player, const WebCall& call, Reply reply) {
    auto has = [&](const char* method) { return HasProvider(player.Kept<Logins>(), method); };
    reply.UserId = decltype(reply.UserId)(player.state.User->Id);
    reply.Token = GrantToken(server.world, player, call);
    reply.First = player.state.User->Name == "";
    if constexpr (requires { reply.method; }) {
        reply.method = call.Field("method");
        reply.BindFacebook = has("facebook");
        reply.BindGoogle = has("google");
        reply.BindGameCenter = has("gamecenter");
    }
    return engine::ToJson(reply);
}

bool IsOwnLogin(const WebCall& call) {
    const std::string retail = call.Field("r");
    return !call.Field("method").empty() || retail == "7" || retail == "1001" || retail == "1002";
}

static std::string ProviderLogin(GameServer& server, const WebCall& call) {
    World& world = server.world;
    if (const int fault = ProviderFault(call)) return Refusal(fault);
    const auto* account = world.store.Look<ProviderAccount>(ProviderKey(call));
    const Owner owner(server, call);
    const bool known = account && call.passwords.Fits(call.Field("p"), account->secret);
    if (account && !known && !owner) return Refusal(ErrorCode::PasswordError);
    const std::string key = account ? account->player : owner.Forgotten(ProviderKey(call));
    if (key.empty() && !server.TakesNewcomers(call.from)) return Refusal(ErrorCode::WaitAMoment);
    if (!known) call.passwords.New(call.Field("p")); // here, so that a call that breaks off for it makes no player
    Player* player = key.empty() ? NewNamelessPlayer(server, call) : server.LetIn(key, call.from);
    if (!player) return Refusal(ErrorCode::WaitAMoment);
    if (!known) Bind(world, *player, call);
    owner.Remember(*player, ProviderKey(call));
    return Granted(server, *player, call, Response_GetLoginToken{.RealName = true});
}

std::string OwnLogin(GameServer& server, const WebCall& call) {
    if (!call.Field("method").empty()) return ProviderLogin(server, call);
    const std::string name = AccountNamed(server.world, call.Field("u"));
    if (const int doubt = Prove(server, call, name, &OwnAccount::password, call.Field("p"))) return Refusal(doubt);
    Player& player = server.world.PlayerAt(server.world.store.Look<OwnAccount>(name)->player);
    return Granted(
        server, player, call,
        Response_GetLoginToken{.RealName = player.Kept<Logins>().realName || call.Field("r") != AsksRealNames});
}

WEB_CALL(API_Anon) {
    World& world = server.world;
    if (call.Field("u").empty()) return Refusal(ErrorCode::NoUser);
    if (call.Field("p") != web.secrets.GuestPWD) return Refusal(ErrorCode::PasswordError);
    const std::string key = engine::Sha1Hex(call.Field("u"));
    const auto* guest = world.store.Look<GuestAccount>(key);
    Player* player = guest ? server.LetIn(guest->player, call.from) : NewNamelessPlayer(server, call);
    if (!player) return Refusal(ErrorCode::WaitAMoment);
    world.store.Change<GuestAccount>(key).player = player->key;
    player->Kept<Logins>().guest = key;
    return Granted(server, *player, call, Response_Account_Anon{});
}

WEB_CALL(API_Bind) {
    World& world = server.world;
    Player* player = PlayerOfToken(world, call.Field("t"));
    if (!player) return Refusal(ErrorCode::NoUser);
    if (const int fault = ProviderFault(call)) return Refusal(fault);
    const auto* account = world.store.Look<ProviderAccount>(ProviderKey(call));
    if (account && account->player != player->key) return Refusal(BoundToAnother);
    if (!account && HasProvider(player->Kept<Logins>(), call.Field("method"))) return Refusal(AlreadyBound);
    if (!account) Bind(world, *player, call);
    return Granted(server, *player, call, Response_API_BIND{});
}

} // namespace server
