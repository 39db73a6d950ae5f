#include "server/OpenChapters.h"

#include "game/config/TextList.h"
#include "game/config/rows/MissionRows.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/Goods.h"
#include "server/web/OwnAccounts.h"

namespace server {
using namespace Tolvan::W5::Common;

static constexpr double Day = 24 * 60 * 60;

static bool IsCleared(const Player& player, int mission) {
    auto* state = Find(player.state.DictI32, mission);
    return state && *state == 1;
}

// Earlier versions kept a team for each chapter. The one of the last story chapter in which the player has won is now
// used for all.
static void ShareTeam(Player& player, const ChapterData& row, const ProtoChapter& chapter) {
    auto* found = row.team == row.id ? nullptr : Find(player.state.Teams, row.id);
    if (!found) return;
    const auto team = *found;
    player.state.Teams.erase(row.id);
    if (!row.Is(ChapterType::Normal) || chapter.Progress == 0) return;
    team->Id = row.team;
    player.state.Teams[row.team] = team;
}

// A mission has the state 0 when it is open, and 1 once it is cleared. An update may have put another mission after one
// that was won long ago.
void OpenMissions(const DataManager& tables, Player& player) {
    if (const auto missions = tables.TryGetAll<MissionData>())
        for (auto& [id, mission] : *missions)
            if (mission->lastCombat == 0 || IsCleared(player, mission->lastCombat))
                player.state.DictI32.try_emplace(id, 0);
}

void ListChapters(World& world, Player& player) {
    OpenMissions(world.tables, player);
    const auto rows = world.tables.TryGetAll<ChapterData>();
    if (!rows) return;
    for (auto& [id, row] : *rows) {
        auto& chapter = player.state.Chapters[id];
        if (!chapter) chapter = engine::New<ProtoChapter>({.Id = id});
        const engine::DateTime latest = world.clock.Now().AddSeconds(row->countdown * Day);
        if (row->countdown > 0 && (chapter->OpeningTime == engine::DateTime() || chapter->OpeningTime > latest))
            chapter->OpeningTime = latest; // it is later if the clock was put back
        ShareTeam(player, *row, *chapter);
        chapter->URL2.reset();
        if (auto* address = Find(world.pictures, "chapter_" + std::to_string(id)))
            chapter->URL2 = AddressFor(player, *address);
    }
}

// "1*level", "2*hero*level" or "3*hero*stars".
static bool IsMet(const Player& player, std::string_view condition) {
    const auto field = [&](int place) { return Lenient::Part<int>(condition, place, '*'); };
    auto* hero = Find(player.state.Heros, field(1));
    switch (field(0)) {
    case 1: return player.state.User->Level >= field(1);
    case 2: return hero && (*hero)->Level >= field(2);
    case 3: return hero && (*hero)->Star >= field(2);
    default: return true;
    }
}

int ChapterRefusal(const World& world, const Player& player, const ChapterData& chapter) {
    auto* record = Find(player.state.Chapters, chapter.id);
    if (!record) return ErrorCode::ChapterIsLocked;
    if ((*record)->OpeningTime > world.clock.Now()) return ErrorCode::YetOpen;
    if (chapter.Is(ChapterType::FriendChallenge)) return ErrorCode::OK; // always open

    for (auto& condition : engine::Split(chapter.unlockCondition, "|"))
        if (!IsMet(player, condition)) return ErrorCode::ChapterIsLocked;
    const auto isLeft = [&](const MissionData& mission) {
        return mission.chapter == chapter.precedentChapter && !IsCleared(player, mission.id);
    };
    if (chapter.precedentChapter > 0 && FirstRow<MissionData>(world.tables, isLeft)) return ErrorCode::ChapterIsLocked;
    return chapter.front > 0 && !IsCleared(player, chapter.front) ? ErrorCode::ChapterIsLocked : ErrorCode::OK;
}

} // namespace server
