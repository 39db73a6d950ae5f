#include "server/World.h"

#include "engine/io/Files.h"
#include "game/facade/LanguageType.h"
#include "game/net/wire/BattleRecords.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/net/wire/SocialRecords.h"
#include "server/NewPlayer.h"
#include "server/RecordJson.h"

namespace server {
using namespace Tolvan::W5::Common;

static constexpr size_t RememberedAnswers = 4;
static constexpr int64_t FirstId = 10001;

// ---- the file
struct SavedAnswer {
    uint32_t serial = 0;
    Bytes record;
    struct Wire;
};
struct SavedAnswer::Wire : Fields<Field<&SavedAnswer::serial>, Field<&SavedAnswer::record>> {};

struct SavedPlayer {
    Ptr<OpInfo> state;
    int refused = 0;
    std::vector<SavedAnswer> answers;
    engine::DateTime energyAt;
    int signedInOn = 0, pieces = 0, fighting = 0;
    struct Wire;
};
struct SavedPlayer::Wire
    : Fields<Field<&SavedPlayer::state>, Field<&SavedPlayer::refused>, Field<&SavedPlayer::answers>,
             Field<&SavedPlayer::energyAt>, Field<&SavedPlayer::signedInOn>, Field<&SavedPlayer::pieces>,
             Field<&SavedPlayer::fighting>> {};

struct SavedWorld {
    OrderedMap<std::string, SavedPlayer> players;
    struct Wire;
};
struct SavedWorld::Wire : Fields<Field<&SavedWorld::players>> {};

std::string World::Load(const std::string& file) {
    file_ = file;
    players_.clear();
    if (file.empty() || !engine::FileExists(file)) return "";
    std::string text;
    if (!engine::ReadFile(file, text)) return "cannot read " + file;
    SavedWorld saved;
    bool ours = false;
    bool good = engine::ParseJson(text, [&](const engine::JsonValue& value) {
        ours = engine::JsonMember(value, "players");
        engine::ReadJson(value, saved);
    });
    if (!good || !ours) return file + " holds no players";
    for (auto& [id, from] : saved.players) {
        auto player = engine::New<Player>({from.state ? *from.state : OpInfo(),
                                           Commands(from.refused),
                                           {},
                                           from.energyAt,
                                           from.signedInOn,
                                           from.pieces,
                                           from.fighting});
        for (auto& answer : from.answers) player->answers.push_back({answer.serial, answer.record});
        players_[id] = player;
    }
    return "";
}

bool World::Save() {
    if (file_.empty() || !changed) return true;
    SavedWorld saved;
    for (auto& [id, player] : players_) {
        SavedPlayer& to = saved.players[id];
        to.state = engine::New<OpInfo>(player->state);
        to.refused = int(player->refused);
        to.energyAt = player->energyAt;
        to.signedInOn = player->signedInOn;
        to.pieces = player->pieces;
        to.fighting = player->fighting;
        for (auto& answer : player->answers) to.answers.push_back({answer.serial, answer.record});
    }
    if (!engine::WriteFile(file_, engine::ToJson(saved, true), true)) return false;
    changed = false;
    return true;
}

void World::LoadTables(const std::string& content) {
    const std::string folder = content + "/tables";
    if (engine::FileExists(folder + "/ActorRecord.json"))
        FileDataManager::LoadFolder(folder, ::LanguageType::cn, tables);
}

// ---- players
static std::string IdOf(std::string_view token) { return engine::Sha1Hex(token); }

Player& World::PlayerOf(std::string_view token) {
    Ptr<Player>& player = players_[IdOf(token)];
    if (!player) {
        player = engine::New<Player>();
        int64_t id = FirstId + int64_t(players_.size()) - 1;
        player->state.User = engine::New<ProtoUser>({.Id = id, .Level = 1, .Name = "Player " + std::to_string(id)});
        FitOut(*player, tables);
        changed = true;
    }
    return *player;
}

Commands World::Refusal(std::string_view token) const {
    if (closed != Commands::CmdNOP) return closed;
    if (token.empty()) return Commands::CmdTokenMiss;
    auto found = players_.find(IdOf(token));
    return found == players_.end() ? Commands::CmdNOP : found->second->refused;
}

const std::string* Player::Remembered(uint32_t serial) const {
    for (const Answer& answer : answers)
        if (answer.serial == serial) return &answer.record;
    return nullptr;
}

void Player::Remember(uint32_t serial, std::string record) {
    if (answers.size() == RememberedAnswers) answers.erase(answers.begin());
    answers.push_back({serial, std::move(record)});
}

} // namespace server
