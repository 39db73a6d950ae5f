#include "server/SeasonedPlayer.h"

#include "game/config/TextList.h"
#include "game/config/rows/ActivityRows.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/StoryRows.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/GameServer.h"
#include "server/Goods.h"

namespace server {
using namespace Tolvan::W5::Common;

static constexpr int Level = 20, HeroLevel = 15;
static constexpr size_t Heroes = 8;
static constexpr int ClearedChapters[] = {20001000, 20002000};

static void GatherHeroes(Player& player, const DataManager& tables) {
    for (auto& [id, actor] : *tables.TryGetAll<ActorData>())
        if (actor->IsHero() && !Lenient::Part(actor->weaponId, 2, '*').empty() && !player.state.Heros.contains(id) &&
            player.state.Heros.size() < Heroes)
            Enlist(player, tables, *actor);
    for (auto& [id, hero] : player.state.Heros) hero->Level = HeroLevel;
}

static void FillWarehouse(Player& player, const DataManager& tables) {
    for (auto& [id, item] : *tables.TryGetAll<ItemData>()) {
        const auto type = ItemType(item->type);
        if (type == ItemType::Material || type == ItemType::HeroExp) Change(player, id, 60);
    }
    for (auto [id, count] : {std::pair(GoldId, 300'000), {CrystalID, 8'000}, {HonourId, 2'000}, {items::ParcelKey, 3}})
        Change(player, id, count);
    Change(player, EnergyId, EnergyRoom(player, tables) - Owned(player, EnergyId));
    for (auto& [id, kind] : *tables.TryGetAll<EquipmentData>()) AddPiece(player, id);
}

static void ClearChapters(Player& player, const DataManager& tables) {
    auto& state = player.state;
    const auto& missions = *tables.TryGetAll<MissionData>();
    for (auto& [id, mission] : missions) {
        auto* chapter = Find(state.Chapters, mission->chapter);
        if (!chapter || !std::ranges::count(ClearedChapters, mission->chapter)) continue;
        state.DictI32[id] = 1;
        state.Sections[id] = engine::New<ProtoSection>({.Id = id});
        state.Sections[id]->StarStatus = StarState(0b11);
        (*chapter)->Progress += 2;
        (*chapter)->Readed = true;
    }
    for (auto& [id, mission] : missions)
        if (auto* before = Find(state.DictI32, mission->lastCombat); before && *before == 1)
            state.DictI32.try_emplace(id, 0);
    for (auto& [id, step] : *tables.TryGetAll<GuidenoviceData>()) state.DictI32[step->group] = 1;
}

// Ten days are checked in, today too, and no intruders come to the missions that are cleared.
static void KeepUp(const World& world, Player& player) {
    player.state.User->SignInDays = 10;
    player.signedInOn = world.clock.Today();
    for (auto& [id, task] : *world.tables.TryGetAll<TaskData>())
        if (task->type == TaskData::OfferedWithMission)
            player.state.Quests[id] = engine::New<ProtoQuest>({.Id = id, .State = QuestState::Received});
}

void Season(GameServer& server, Player& player) {
    const DataManager& tables = server.world.tables;
    player.state.User->Name = "Marlow";
    player.state.User->Level = Level;
    GatherHeroes(player, tables);
    FillWarehouse(player, tables);
    ClearChapters(player, tables);
    KeepUp(server.world, player);
}

} // namespace server
