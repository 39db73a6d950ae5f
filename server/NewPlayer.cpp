#include "server/NewPlayer.h"

#include "game/config/Settings.h"
#include "game/config/TextList.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/StoryRows.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/Goods.h"
#include "server/OpenChapters.h"

namespace server {
using namespace Tolvan::W5::Common;

static constexpr size_t FirstHeroes = 4; // a full team

void FitOut(Player& player, const DataManager& tables) {
    auto& state = player.state;
    auto& user = *state.User;
    user.HeadIcon = engine::ToInt(Setting(tables, settings::UsualPortrait));
    user.Belt = BeltRank::WhiteBelt;

    ProtoTeam team;
    if (auto actors = tables.TryGetAll<ActorData>())
        for (auto& [id, actor] : *actors) {
            const bool playable =
                actor->IsHero() && tables.TryGet<WeaponData>(Lenient::Part<int>(actor->weaponId, 0, '*'));
            if (!playable || Lenient::Part(actor->weaponId, 2, '*').empty()) continue;
            Enlist(player, tables, *actor);
            int* places[] = {&team.Hero1, &team.Hero2, &team.Hero3, &team.Hero4};
            *places[state.Heros.size() - 1] = id;
            if (state.Heros.size() == FirstHeroes) break;
        }

    // Coins, crystals and energy; books of experience; material for equipment and for the next star; a plate for a
    // new name; parcels; dust for marks, and an hourglass that resets a skill; tickets for one outfit.
    static constexpr std::pair<int, int> Gifts[] = {
        {GoldId, 20000}, {CrystalID, 500},      {items::Brass, 100},   {items::FirstBook, 20},
        {43200001, 10},  {43300001, 20},        {43300002, 20},        {43310001, 10},
        {43320001, 20},  {43100001, 2},         {items::NamePlate, 1}, {43500001, 6},
        {43500002, 1},   {items::MarkDust, 90}, {items::Hourglass, 1}, {items::OutfitTicket, 300},
    };
    for (auto& [id, count] : Gifts)
        if (tables.DataCache.contains(id)) Change(player, id, count);
    if (tables.DataCache.contains(EnergyId)) Change(player, EnergyId, EnergyRoom(player, tables));
    if (auto marks = tables.TryGetAll<StigmataData>())
        for (auto& [id, mark] : *marks) Change(player, id, 1);
    if (tables.TryGet<HeadiconData>(user.HeadIcon)) Change(player, user.HeadIcon, 1);
    if (auto kinds = tables.TryGetAll<EquipmentData>()) {
        int type = 0; // the first piece of each type
        for (auto& [id, kind] : *kinds)
            if (kind->type == type && type < 3) {
                AddPiece(player, id);
                ++type;
            }
        for (auto& [id, kind] : *kinds) // spare pieces of the plainest sort
            if (kind->star == 1) AddPiece(player, id);
    }

    if (auto chapters = tables.TryGetAll<ChapterData>())
        for (auto& [id, chapter] : *chapters) {
            state.Chapters[id] = engine::New<ProtoChapter>({.Id = id});
            team.Id = chapter->team;
            if (team.Id) state.Teams[team.Id] = engine::New(team);
        }
    OpenMissions(tables, player);
    for (int count : {VaryType::EquipMax, VaryType::ChargeTotalPerMonth, VaryType::ChargeTips, VaryType::Mails})
        state.DictI32[count] = 0;
    state.DictI32[VaryType::ExamTimes] = 5;
}

void PassOpening(Player& player, const DataManager& tables) {
    auto& known = player.state.DictI32;
    if (auto missions = tables.TryGetAll<MissionData>())
        for (auto& [id, mission] : *missions) {
            if (id == mission_ids::First) known[id] = 1;
            if (mission->lastCombat == mission_ids::First) known.try_emplace(id, 0);
        }
    if (auto guides = tables.TryGetAll<GuidenoviceData>())
        for (auto& [id, step] : *guides) known[step->group] = 1;
}

} // namespace server
