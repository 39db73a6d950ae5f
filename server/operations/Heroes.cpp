// Heroes: their levels, stars, outfits and plans.
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/GameServer.h"
#include "server/Goods.h"

namespace server {

OPERATION(HeroLevelUp) {
    auto& tables = server.world.tables;
    auto* found = Find(player.state.Heros, request.Int32_0);
    if (!found) return ErrorCode::HeroNotExists;
    auto& hero = **found;
    if (hero.Level >= HighestLevel(tables, hero.Id, hero.Star)) return ErrorCode::CurrentCap;

    Amounts books;
    int64_t experience = 0;
    for (auto& [id, count] : request.DictI32) {
        auto& row = tables.TryGet<ItemData>(id);
        const bool teaches = row && row->parameter > 0 && id >= items::FirstBook && id <= items::LastBook;
        if (!teaches || count < 1) return ErrorCode::NotTomeOfKnowledge;
        books[id] = count;
        experience += int64_t(row->parameter) * count;
    }
    if (books.empty()) return ErrorCode::NothingHappened;
    Deal deal{server, player, answer};
    if (int refusal = deal.Pay(books)) return refusal;
    int64_t spare = deal.Train(hero.Id, experience);
    // The player may choose more books than the last level needs. The surplus stays unread, the best ones first.
    for (int id = items::LastBook; id >= items::FirstBook; --id) {
        auto* count = Find(books, id);
        if (!count) continue;
        const int worth = tables.TryGet<ItemData>(id)->parameter;
        const int64_t unread = std::min(*count, spare / worth);
        spare -= unread * worth;
        Change(player, id, unread, &answer);
    }
    return ErrorCode::OK;
}

OPERATION(HeroStarUp) {
    auto& tables = server.world.tables;
    auto* found = Find(player.state.Heros, request.Int32_0);
    if (!found) return ErrorCode::HeroNotExists;
    auto& hero = **found;
    auto* row = StarRow(tables, hero.Id, hero.Star);
    if (!row || !StarRow(tables, hero.Id, hero.Star + 1)) return ErrorCode::HeroCeiling;
    if (hero.Level < row->maxLevel) return ErrorCode::HeroLevelNotEnough;
    Deal deal{server, player, answer};
    if (int refusal = deal.Pay(Amounts::Of(row->cost))) return refusal;
    ++hero.Star;
    deal.Tell(hero.Id);
    return ErrorCode::OK;
}

static bool HasOutfit(const Player& player, const FashionData& row) {
    return row.open != 0 || player.state.Fashions.contains(row.id);
}

OPERATION(UnlockFashion) {
    auto& row = server.world.tables.TryGet<FashionData>(request.Int32_0);
    if (!row || row->exchange.empty()) return ErrorCode::NotExist;
    if (HasOutfit(player, *row)) return ErrorCode::AlreadyOwned;
    Deal deal{server, player, answer};
    if (int refusal = deal.Pay(Amounts::Of(row->exchange))) return refusal;
    deal.Give({{row->id, 1}}, OriginType::Shop);
    return ErrorCode::OK;
}

OPERATION(EquipFashion) {
    auto& row = server.world.tables.TryGet<FashionData>(request.Int32_0);
    if (!row || !HasOutfit(player, *row)) return ErrorCode::NotExist;
    auto* hero = Find(player.state.Heros, row->hero);
    if (!hero) return ErrorCode::HeroNotExists;
    (*hero)->FashionId = row->id;
    answer.Heros[row->hero] = *hero;
    return ErrorCode::OK;
}

OPERATION(HeroSaveAIStrategy) {
    if (!player.state.Heros.contains(request.Int32_0)) return ErrorCode::HeroNotExists;
    const int team = request.Int32_1; // 0: whichever the hero is in
    if (team != 0 && !player.state.Teams.contains(team)) return ErrorCode::NotExist;
    auto within = [](int plan, int plans) { return plan >= 1 && plan <= plans; };
    if (!within(request.Int32_2, 3) || !within(request.Int32_3, 3) || !within(request.Int32_4, 2))
        return ErrorCode::OpFault;
    auto plan = [](int index, int place) { return index << 8 * place; };
    player.state.AIStrategy[team][request.Int32_0] =
        plan(request.Int32_2, 0) | plan(request.Int32_3, 1) | plan(request.Int32_4, 2);
    answer.AIStrategy = player.state.AIStrategy; // replaces the client's copy of all of them
    return ErrorCode::OK;
}

OPERATION(GetTeams) {
    answer.Teams = player.state.Teams;
    return ErrorCode::OK;
}

OPERATION(SaveTeam) {
    Tolvan::W5::Common::ProtoTeam team{.Id = request.Int32_0,
                                       .Hero1 = request.Int32_1,
                                       .Hero2 = request.Int32_2,
                                       .Hero3 = request.Int32_3,
                                       .Hero4 = request.Int32_4};
    const int heroes[] = {team.Hero1, team.Hero2, team.Hero3, team.Hero4};
    for (int hero : heroes) {
        if (hero && !player.state.Heros.contains(hero)) return ErrorCode::HeroNotExists;
        if (hero && std::ranges::count(heroes, hero) > 1) return ErrorCode::CannotRepeat;
    }
    // Clients with older content keep a team for each chapter.
    const auto fightsIn = [&](const ChapterData& row) { return row.team == team.Id || row.id == team.Id; };
    const bool known = server.world.tables.DataCache.empty() || player.state.Teams.contains(team.Id) ||
                       FirstRow<ChapterData>(server.world.tables, fightsIn);
    if (!known) return ErrorCode::TeamNotExists;
    answer.Teams[team.Id] = player.state.Teams[team.Id] = engine::New(team);
    return ErrorCode::OK;
}

} // namespace server
