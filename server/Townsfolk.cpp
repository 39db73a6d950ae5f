#include "server/Townsfolk.h"

#include "engine/text/Characters.h"
#include "game/config/LanguageType.h"
#include "game/config/TextList.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/Goods.h"
#include "server/Words.h"

namespace server {
using namespace Tolvan::W5::Common;

static constexpr int FirstRowId = 76000001, FirstId = 9001, Most = 999;

bool IsMadeUp(int64_t id) { return id >= FirstId && id < FirstId + Most; }

static const SimulationplayerData* RowOf(const World& world, int64_t id) {
    return IsMadeUp(id) ? world.tables.TryGet<SimulationplayerData>(int(id - FirstId + FirstRowId)).get() : nullptr;
}

std::vector<int64_t> MadeUpIds(const World& world) {
    std::vector<int64_t> ids;
    if (auto rows = world.tables.TryGetAll<SimulationplayerData>())
        for (auto& [id, row] : *rows)
            if (IsMadeUp(id - FirstRowId + FirstId)) ids.push_back(id - FirstRowId + FirstId);
    return ids;
}

int MadeUpNameWord(const World& world, int64_t id) {
    auto* row = RowOf(world, id);
    return row ? row->nameId : 0;
}

std::string MadeUpName(const World& world, int64_t id, const std::string& language) {
    return WordIn(world, language, MadeUpNameWord(world, id));
}

bool IsMadeUpName(const World& world, const std::string& name) {
    const std::string letters = engine::BareLetters(name);
    for (int64_t id : MadeUpIds(world))
        for (auto& language : engine::MembersOf<LanguageType>)
            if (engine::BareLetters(MadeUpName(world, id, std::string(language.name))) == letters) return true;
    return false;
}

// `who` is "actor*level*stars", `pieces` is "equipment|equipment", and `marks` lists the holes likewise. Returns the
// hero, or 0 for an empty place.
static int Join(Player& player, const DataManager& tables, std::string_view who, std::string_view pieces,
                std::string_view marks) {
    auto& actor = tables.TryGet<ActorData>(Lenient::Part<int>(who, 0, '*'));
    if (!actor) return 0;
    Enlist(player, tables, *actor);
    ProtoHero& hero = *player.state.Heros[actor->id];
    hero.Level = std::max(hero.Level, Lenient::Part<int>(who, 1, '*'));
    hero.Star = std::max(hero.Star, Lenient::Part<int>(who, 2, '*'));
    player.state.Weapons[hero.Weapon]->Level = hero.Level;
    for (int place = 0; auto& kind = tables.TryGet<EquipmentData>(Lenient::Part<int>(pieces, place)); ++place) {
        const std::string piece = AddPiece(player, kind->id);
        player.state.Equiments[piece]->HeroId = hero.Id;
        const auto type = EquipmentType(kind->type);
        (type == EquipmentType::Belt ? hero.Belt : type == EquipmentType::Armor ? hero.Armor : hero.Emblem) = piece;
    }
    for (int place = 0; int* hole : {&hero.Hole1StigmataId, &hero.Hole2StigmataId, &hero.Hole3StigmataId,
                                     &hero.Hole4StigmataId, &hero.Hole5StigmataId, &hero.Hole6StigmataId})
        if (auto& mark = tables.TryGet<StigmataData>(Lenient::Part<int>(marks, place++))) *hole = mark->id;
    return hero.Id;
}

// The townsfolk are spread evenly over the belts, the weakest in the lowest.
static int BeltOf(const World& world, const SimulationplayerData& row) {
    const auto rows = world.tables.TryGetAll<SimulationplayerData>();
    const auto weaker =
        std::ranges::count_if(*rows, [&](auto& other) { return other.second->matchingLevel < row.matchingLevel; });
    return BeltRank::WhiteBelt + int(weaker) * BeltRank::BlackBelt / int(rows->size());
}

int MadeUpBelt(const World& world, int64_t id) {
    auto* row = RowOf(world, id);
    return row ? BeltOf(world, *row) : 0;
}

Ptr<const Player> Anybody(const World& world, int64_t id, const std::string& language) {
    if (const Player* real = world.Find(id)) return world.Players().at(real->key);
    auto* row = RowOf(world, id);
    if (!row) return nullptr;
    auto player = std::make_shared<Player>();
    player->state.User = engine::New<ProtoUser>({.Id = id, .Level = row->level});
    auto& user = *player->state.User;
    user.HeadIcon = row->headIconId;
    user.Name = MadeUpName(world, id, language);
    user.Belt = BeltOf(world, *row);
    ProtoTeam team{.Hero1 = Join(*player, world.tables, row->actorId1, row->equipmentId1, row->stigmataId1),
                   .Hero2 = Join(*player, world.tables, row->actorId2, row->equipmentId2, row->stigmataId2),
                   .Hero3 = Join(*player, world.tables, row->actorId3, row->equipmentId3, row->stigmataId3),
                   .Hero4 = Join(*player, world.tables, row->actorId4, row->equipmentId4, row->stigmataId4)};
    if (auto chapters = world.tables.TryGetAll<ChapterData>())
        for (auto& [chapterId, chapter] : *chapters) {
            team.Id = chapter->team;
            if (team.Id) player->state.Teams[team.Id] = engine::New(team);
        }
    return Ptr<const Player>(std::move(player));
}

} // namespace server
