#include "server/World.h"

#include "engine/base/Log.h"
#include "engine/io/Files.h"
#include "engine/text/Characters.h"
#include "game/config/LanguageType.h"
#include "game/net/transport/Bytes.h"
#include "game/net/wire/BattleRecords.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/net/wire/SocialRecords.h"
#include "server/NewPlayer.h"

namespace server {
using namespace Tolvan::W5::Common;

static constexpr size_t RememberedAnswers = 4;
static constexpr size_t GoodTokens = 8; // of one player
static constexpr std::string_view OwnToken = "tolvan-";

// ---- the file
struct Answer::Wire : MEMBERS(Answer, serial, session, code, record) {};
struct Player::Wire
    : MEMBERS(Player, key, state, refused, answers, energyAt, signedInOn, pieces, fighting, passingBy, parts) {};

struct Census {
    int64_t nextId = 10001;
    using Wire = MEMBERS(Census, nextId);
};

struct Token { // by its digest
    std::string player;
    using Wire = MEMBERS(Token, player);
};

struct TokensOfPlayer { // by the player's key
    std::vector<std::string> digests;
    using Wire = MEMBERS(TokensOfPlayer, digests);
};

struct SessionsOfPlayer { // by the player's key: when they began, the current one last
    std::vector<engine::DateTime> began;
    using Wire = MEMBERS(SessionsOfPlayer, began);
};

World::World() : random(Tolvan::W5::Net::Get<uint64_t>(engine::SecureRandom(8), 0)) {}

std::string World::Load(const std::string& file) {
    std::string fault = store.Open(file);
    ListPlayers();
    for (auto& [key, player] : players_) // earlier versions accepted names with any number of invisible letters
        if (const auto& name = player->state.User->Name; name && engine::WithoutInvisible(*name) != name)
            store.Change<Player>(key).state.User->Name = engine::WithoutInvisible(*name);
    return fault;
}

static Ptr<Player> Shared(const Store& store, const std::string& key) {
    return std::static_pointer_cast<Player>(store.Record(Kind::Of<Player>(), key));
}

void World::ListPlayers() {
    std::map<int64_t, Ptr<Player>> inOrder;
    for (const std::string& key : store.Keys<Player>()) {
        Ptr<Player> player = Shared(store, key);
        inOrder[player->state.User->Id] = player;
    }
    players_.clear();
    byId_.clear();
    for (auto& [id, player] : inOrder) {
        players_[player->key] = player;
        byId_[id] = player.get();
    }
    cameOrWent_ = false;
}

void World::Accept() {
    store.Accept();
    cameOrWent_ = false;
}

void World::Reject() {
    store.Reject();
    if (cameOrWent_) ListPlayers();
}

bool World::Commit() {
    if (!store.Changed()) return true;
    const std::string fault = store.Commit();
    const bool failedBefore = std::exchange(failing_, !fault.empty());
    if (fault.empty()) {
        if (failedBefore) engine::LogInfo("The players can be saved again.");
        return true;
    }
    if (!failedBefore)
        engine::LogError("The players cannot be saved ({0}). Requests are refused until they can.", fault);
    ListPlayers();
    return false;
}

bool World::LoadTables(const std::string& from) {
    content = from;
    const std::string folder = content + "/tables";
    if (!engine::FileExists(folder + "/ActorRecord.json")) return false;
    DataManager read;
    if (!FileDataManager::LoadFolder(folder, LanguageType::cn, read)) return false;
    tables = std::move(read);
    return true;
}

// ---- players
std::string World::KeyOf(std::string_view token) const {
    const std::string digest = engine::Sha1Hex(token);
    if (!token.starts_with(OwnToken)) return digest;
    const Token* known = store.Look<Token>(digest);
    return known ? known->player : "";
}

std::string World::NewToken(const std::string& key) {
    const std::string token = std::string(OwnToken) + engine::Hex(engine::SecureRandom(20));
    auto& digests = store.Change<TokensOfPlayer>(key).digests;
    if (digests.size() >= GoodTokens) {
        store.Remove<Token>(digests.front());
        digests.erase(digests.begin());
    }
    store.Change<Token>(digests.emplace_back(engine::Sha1Hex(token))).player = key;
    return token;
}

void World::ForgetTokens(const std::string& key) {
    for (const std::string& digest : store.Change<TokensOfPlayer>(key).digests) store.Remove<Token>(digest);
    store.Remove<TokensOfPlayer>(key);
}

bool World::TakesOver(const Player& player, engine::DateTime began) {
    auto* known = store.Look<SessionsOfPlayer>(player.key);
    if (known && std::ranges::count(known->began, began)) return known->began.back() == began;
    auto& sessions = store.Change<SessionsOfPlayer>(player.key).began;
    sessions.push_back(began);
    if (sessions.size() > GoodTokens) sessions.erase(sessions.begin()); // its token is no longer valid either
    return true;
}

Player& World::PlayerOf(std::string_view token) { return PlayerAt(KeyOf(token)); }

Player& World::PlayerAt(const std::string& key) {
    if (key.empty()) throw std::invalid_argument("The token leads to no player.");
    Player& player = store.Change<Player>(key);
    player.passingBy = false; // so that they don't lose what the caller gives them
    if (player.state.User) return player;
    const int64_t id = store.Change<Census>().nextId++;
    player.key = key;
    player.energyAt = clock.Now();
    player.state.User = engine::New<ProtoUser>({.Id = id, .Level = 1, .Name = "Player " + std::to_string(id)});
    FitOut(player, tables);
    if (pastOpening) PassOpening(player, tables);
    players_[key] = Shared(store, key);
    byId_[id] = &player;
    cameOrWent_ = true;
    return player;
}

const Player* World::Find(int64_t id) const {
    auto found = byId_.find(id);
    return found == byId_.end() ? nullptr : found->second;
}

Player* World::Change(int64_t id) {
    const Player* player = Find(id);
    return player ? &Change(*player) : nullptr;
}

Player& World::Change(const Player& player) { return PlayerAt(player.key); }

void World::Remove(const Player& player) {
    ForgetTokens(player.key);
    store.Remove<Untold>(player.key);
    store.Remove<SessionsOfPlayer>(player.key);
    store.Remove<Player>(player.key);
    byId_.erase(player.state.User->Id);
    players_.erase(player.key);
    cameOrWent_ = true;
}

Commands World::Refusal(std::string_view token) const {
    if (closed != Commands::CmdNOP) return closed;
    const std::string key = token.empty() ? "" : KeyOf(token);
    if (key.empty()) return Commands::CmdTokenMiss;
    auto found = players_.find(key);
    return found == players_.end() ? Commands::CmdNOP : found->second->refused;
}

const std::string* Player::Remembered(const OpInfo& request) const {
    for (const Answer& answer : answers)
        if (answer.serial == request.SerialNumber && answer.session == request.Time.ticks &&
            answer.code == request.OpCode)
            return &answer.record;
    return nullptr;
}

void Player::Remember(const OpInfo& request, std::string record) {
    if (answers.size() == RememberedAnswers) answers.erase(answers.begin());
    answers.push_back({request.SerialNumber, request.Time.ticks, request.OpCode, std::move(record)});
}

} // namespace server
