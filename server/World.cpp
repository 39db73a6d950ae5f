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
struct Answer::Wire : Fields<Field<&Answer::serial>, Field<&Answer::record>> {};
struct Player::Wire
    : Fields<Field<&Player::state>, Field<&Player::refused>, Field<&Player::answers>, Field<&Player::energyAt>,
             Field<&Player::signedInOn>, Field<&Player::pieces>, Field<&Player::fighting>> {};

struct SavedWorld {
    OrderedMap<std::string, Ptr<Player>> players;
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
    players_ = std::move(saved.players);
    return "";
}

bool World::Save() {
    if (file_.empty() || !changed) return true;
    if (!engine::WriteFile(file_, engine::ToJson(SavedWorld{players_}, true), true)) return false;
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
