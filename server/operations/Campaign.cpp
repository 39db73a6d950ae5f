// The campaign: chapters, their missions, and what a battle earns.
#include "game/config/TextList.h"
#include "game/config/rows/ActivityRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/net/wire/BattleRecords.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/Exam.h"
#include "server/Explore.h"
#include "server/GameServer.h"
#include "server/Goods.h"
#include "server/OpenChapters.h"
#include "server/Support.h"

namespace server {
using namespace Tolvan::W5::Common;

// Missions that a running quest asks for are free.
static int EnergyFor(const DataManager& tables, const Player& player, const MissionData& mission) {
    for (auto& [id, quest] : player.state.Quests)
        if (auto& task = tables.TryGet<TaskData>(id); task && task->type == TaskData::OfferedWithMission &&
                                                      quest->State == QuestState::InProcess &&
                                                      Lenient::Part<int>(task->target, 0, '*') == mission.id)
            return 0;
    return mission.consume;
}

static Amounts OneOfEach(std::string_view ids) {
    Amounts drops;
    for (int id : Lenient::Numbers(ids)) drops[id] = 1;
    return drops;
}

OPERATION(GetSections) {
    if (!player.state.Chapters.contains(request.Int32_0)) return ErrorCode::ChapterIsLocked;
    answer.Int32_0 = request.Int32_0;
    if (auto missions = server.world.tables.TryGetAll<MissionData>())
        for (auto& [id, mission] : *missions) {
            if (mission->chapter != request.Int32_0 || !player.state.DictI32.contains(id)) continue;
            auto* section = Find(player.state.Sections, id);
            answer.Sections[id] = section ? *section : engine::New<ProtoSection>({.Id = id});
        }
    return ErrorCode::OK;
}

OPERATION(ChapterRead) {
    auto* chapter = Find(player.state.Chapters, request.Int32_0);
    if (!chapter) return ErrorCode::ChapterIsLocked;
    (*chapter)->Readed = true;
    answer.Chapters[request.Int32_0] = *chapter;
    return ErrorCode::OK;
}

OPERATION(GetChapterBoxReward) {
    auto& tables = server.world.tables;
    auto& row = tables.TryGet<ChapterData>(request.Int32_0);
    auto* chapter = Find(player.state.Chapters, request.Int32_0);
    if (!row || !chapter) return ErrorCode::ChapterIsLocked;
    const std::string_view box = Lenient::Part(row->chapterReward, request.Int32_1);
    auto& content = tables.TryGet<ItemboxData>(Lenient::Part<int>(box, 1, '*'));
    if (!content || request.Int32_1 > 5) return ErrorCode::RewardNotExists;
    const int bit = 1 << request.Int32_1;
    if (int((*chapter)->BoxStatus) & bit) return ErrorCode::RewardIsReceived;
    if ((*chapter)->Progress < Lenient::Part<int>(box, 0, '*')) return ErrorCode::StarNotEnough;
    (*chapter)->BoxStatus = BoxState(int((*chapter)->BoxStatus) | bit);
    answer.Chapters[row->id] = *chapter;
    Deal{server, player, answer}.Give(Amounts::Of(content->itemId), OriginType::ChapterBoxReward);
    return ErrorCode::OK;
}

OPERATION(CreateBattle) {
    auto& mission = server.world.tables.TryGet<MissionData>(request.Int32_1);
    if (!mission || !player.state.DictI32.contains(mission->id)) return ErrorCode::SectionNotExists;
    auto& chapter = server.world.tables.TryGet<ChapterData>(mission->chapter);
    if (!chapter || chapter->id != request.Int32_0) return ErrorCode::SectionNotExists;
    if (const int refusal = ChapterRefusal(server.world, player, *chapter)) return refusal;
    if (IsCallForHelp(*mission)) return ErrorCode::CanNotSupport; // such battles only begin at the board of calls
    if (IsFloor(*mission)) return ErrorCode::SectionNotExists;
    if (Owned(player, EnergyId) < EnergyFor(server.world.tables, player, *mission)) return ErrorCode::AddEnergy;
    player.fighting = mission->id;
    return ErrorCode::OK;
}

// Marks the mission as cleared, and opens those that follow it.
static void MarkCleared(const DataManager& tables, Player& player, const MissionData& mission, OpInfo& answer) {
    const auto set = [&](int id, int state) { answer.DictI32[id] = player.state.DictI32[id] = state; };
    set(mission.id, 1);
    for (auto& [id, next] : *tables.TryGetAll<MissionData>())
        if (next->lastCombat == mission.id && !player.state.DictI32.contains(id)) set(id, 0);
}

// A medal that was earned once stays.
static void CountStars(Player& player, const MissionData& mission, const ProtoBattleResult& result, OpInfo& answer) {
    auto& section = player.state.Sections[mission.id];
    if (!section) section = engine::New<ProtoSection>({.Id = mission.id});
    int stars = int(section->StarStatus);
    for (int place = 0; place < 6 && !Lenient::Part(mission.challengeIds, place).empty(); ++place)
        if (std::ranges::count(result.ChallengeIdList, Lenient::Part<int>(mission.challengeIds, place)))
            stars |= 1 << place;
    if (auto* chapter = Find(player.state.Chapters, mission.chapter)) {
        (*chapter)->Progress += std::popcount(uint32_t(stars)) - std::popcount(uint32_t(section->StarStatus));
        answer.Chapters[mission.chapter] = *chapter;
    }
    section->StarStatus = StarState(stars);
    answer.Sections[mission.id] = section;
}

// A won battle takes its energy now, so that a lost one costs nothing. One that the server doesn't know counts as lost:
// if this were refused, the client could never leave it.
OPERATION(CloseBattle) {
    if (SettleFloor(server, player, request, answer)) return ErrorCode::OK;
    auto& tables = server.world.tables;
    auto& mission = tables.TryGet<MissionData>(std::exchange(player.fighting, 0));
    answer.BattleReslut = engine::New<ProtoBattleResult>();
    if (mission && SettleVersus(server, player, *mission, request, answer)) return ErrorCode::OK;
    if (!mission || !request.BattleReslut || !request.BattleReslut->State) return ErrorCode::OK;
    answer.BattleReslut->State = true;

    Deal deal{server, player, answer};
    if (SettleCall(deal, *mission)) return ErrorCode::OK;
    Change(player, EnergyId, -EnergyFor(tables, player, *mission), &answer);
    Change(player, GoldId, mission->gold, &answer);
    answer.DictI32[VaryType::Coins] = mission->gold;
    answer.DictI32[VaryType::ExpAdded] = mission->userExp;
    deal.Learn(mission->userExp);
    // The result screen shows what each hero has gained since the client last heard of it, so the whole team is sent.
    auto& place = tables.TryGet<ChapterData>(mission->chapter);
    if (auto* team = Find(player.state.Teams, place ? place->team : 0))
        for (int hero : {(*team)->Hero1, (*team)->Hero2, (*team)->Hero3, (*team)->Hero4})
            if (player.state.Heros.contains(hero)) deal.Train(hero, mission->heroExp, mission->weaponExp);
    if (std::ranges::any_of(request.BattleReslut->DestoryInfo, [](auto& part) { return part.second > 0; }))
        deal.Give(OneOfEach(mission->partPreview), OriginType::Destory);
    deal.Give(OneOfEach(mission->preview), OriginType::Battle);
    MarkCleared(tables, player, *mission, answer);
    CountStars(player, *mission, *request.BattleReslut, answer);
    return ErrorCode::OK;
}

} // namespace server
