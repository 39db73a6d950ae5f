// Equipment: who wears it, new pieces, better ones, and what is left of old ones.
#include "game/config/TextList.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/GameServer.h"
#include "server/Goods.h"
#include "server/web/OwnAccounts.h"

namespace server {
using namespace Tolvan::W5::Common;

static std::optional<std::string>& SlotOf(ProtoHero& hero, const EquipmentData& row) {
    switch (EquipmentType(row.type)) {
    case EquipmentType::Belt: return hero.Belt;
    case EquipmentType::Armor: return hero.Armor;
    default: return hero.Emblem;
    }
}

static void TakeOff(Deal& deal, ProtoEquipment& piece, const EquipmentData& row) {
    if (auto* wearer = Find(deal.player.state.Heros, piece.HeroId)) {
        SlotOf(**wearer, row).reset();
        deal.answer.Heros.insert_or_assign(piece.HeroId, *wearer);
    }
    piece.HeroId = 0;
}

// Each piece is worn by one hero, and each hero wears one of a type. A piece that the hero already wears is taken off.
OPERATION(Equip) {
    auto& tables = server.world.tables;
    auto* hero = Find(player.state.Heros, request.Int32_0);
    if (!hero) return ErrorCode::HeroNotExists;
    std::vector<std::pair<Ptr<ProtoEquipment>, const EquipmentData*>> pieces;
    for (auto* id : {&request.S_0, &request.S_1, &request.S_2}) {
        if (!*id) continue;
        auto* piece = Find(player.state.Equiments, **id);
        auto* row = piece ? tables.TryGet<EquipmentData>((*piece)->EquipmentId).get() : nullptr;
        if (!row) return ErrorCode::EquipmentNotExists;
        if ((*hero)->Level < row->demandLevel) return ErrorCode::LimitedByHeroLevel;
        pieces.emplace_back(*piece, row);
    }
    Deal deal{server, player, answer};
    for (auto& [piece, row] : pieces) {
        const bool worn = piece->HeroId == request.Int32_0;
        TakeOff(deal, *piece, *row);
        answer.Equiments.insert_or_assign(*piece->Id, piece);
        if (worn) continue;
        auto& slot = SlotOf(**hero, *row);
        if (auto* other = slot ? Find(player.state.Equiments, *slot) : nullptr) {
            (*other)->HeroId = 0;
            answer.Equiments.insert_or_assign(*slot, *other);
        }
        slot = piece->Id;
        piece->HeroId = request.Int32_0;
    }
    deal.Tell(request.Int32_0);
    return ErrorCode::OK;
}

static const CostData* WarehouseStep(const DataManager& tables, int step) {
    return FirstRow<CostData>(tables, [=](auto& row) { return row.times == step && row.warehouseCeilinge > 0; });
}

OPERATION(EquipForge) {
    auto& tables = server.world.tables;
    auto& row = tables.TryGet<ForginglistData>(request.Int32_0);
    if (!row || !InEditionOf(player, row->versionOpen) || !tables.TryGet<EquipmentData>(row->equipmentId))
        return ErrorCode::NotExist;
    auto* step = WarehouseStep(tables, player.state.DictI32[VaryType::EquipMax]);
    if (step && int(player.state.Equiments.size()) >= step->warehouseCeilinge) return ErrorCode::WarehouseFull;
    Deal deal{server, player, answer};
    if (int refusal = deal.Pay(Amounts::Of(row->cost))) return refusal;
    deal.Give({{row->equipmentId, 1}}, OriginType::EquipForge);
    return ErrorCode::OK;
}

OPERATION(EquipExpand) {
    int& step = player.state.DictI32[VaryType::EquipMax];
    auto* next = WarehouseStep(server.world.tables, step + 1);
    if (!next) return ErrorCode::EquipExpandLimit;
    if (int refusal = Deal{server, player, answer}.Pay(Amounts::Of(next->warehouseCost))) return refusal;
    answer.DictI32[VaryType::EquipMax] = ++step;
    return ErrorCode::OK;
}

static Amounts StepPrice(const DataManager& tables, const EquipmentData& row, int level) {
    auto& box = tables.TryGet<ItemboxData>(Lenient::Part<int>(row.strengthenCost, level));
    return box ? Amounts::Of(box->itemId) : Amounts();
}

OPERATION(EquipUpgrade) {
    auto& tables = server.world.tables;
    auto* piece = Find(player.state.Equiments, request.S_0.value_or(""));
    auto* row = piece ? tables.TryGet<EquipmentData>((*piece)->EquipmentId).get() : nullptr;
    if (!row) return ErrorCode::EquipmentNotExists;
    int& level = (*piece)->Level;
    const Amounts price = StepPrice(tables, *row, level);
    if (price.empty()) return ErrorCode::FullLevel;
    if (int refusal = Deal{server, player, answer}.Pay(price)) return refusal;
    ++level;
    answer.Equiments[*request.S_0] = *piece;
    return ErrorCode::OK;
}

OPERATION(EquipLockUnlock) {
    auto* piece = Find(player.state.Equiments, request.S_0.value_or(""));
    if (!piece) return ErrorCode::EquipmentNotExists;
    int& state = (*piece)->State;
    state = state == EquipState::Locked ? EquipState::None : EquipState::Locked;
    answer.Equiments[*request.S_0] = *piece;
    return ErrorCode::OK;
}

// Gives back what the pieces were made of, and three quarters of what their levels cost.
static int Split(GameServer& server, Player& player, OpInfo& answer, const std::vector<std::string>& ids) {
    auto& tables = server.world.tables;
    Amounts left;
    for (auto& id : ids) {
        auto* piece = Find(player.state.Equiments, id);
        auto* row = piece ? tables.TryGet<EquipmentData>((*piece)->EquipmentId).get() : nullptr;
        if (!row) return ErrorCode::EquipmentNotExists;
        if ((*piece)->State == EquipState::Locked) return ErrorCode::EquipmentLock;
        if ((*piece)->HeroId) return ErrorCode::EquipedByOthers;
        left.Add(Amounts::Of(row->decompose));
        for (int level = 0; level < (*piece)->Level; ++level)
            for (auto& [item, count] : StepPrice(tables, *row, level))
                left[item] += std::max<int64_t>(1, count * 3 / 4);
    }
    for (auto& id : ids) {
        answer.Equiments[id] = engine::New<ProtoEquipment>({.Id = id, .Status = ObjectStatus::Deleted});
        player.state.Equiments.erase(id);
    }
    Deal{server, player, answer}.Give(left, OriginType::EquipSplit);
    return ErrorCode::OK;
}

OPERATION(EquipSplit) { return Split(server, player, answer, {request.S_0.value_or("")}); }

OPERATION(EquipBatchSplit) {
    std::vector<std::string> ids;
    for (auto& [id, piece] : player.state.Equiments) {
        int64_t number = 0;
        for (char digit : id) number = number * 94 + (digit - '!');
        if (request.DictI32.contains(int(number))) ids.push_back(id);
    }
    if (ids.size() != request.DictI32.size()) return ErrorCode::EquipmentNotExists;
    return Split(server, player, answer, ids);
}

// ---- marks

// Any hole can be emptied, but only those that the hero's star has opened can be filled. A mark that isn't in the bag
// comes from another hole of the same hero.
OPERATION(StigmataLoadAndUnload) {
    auto* found = Find(player.state.Heros, request.Int32_0);
    if (!found) return ErrorCode::HeroNotExists;
    ProtoHero hero = **found;
    int* holes[] = {&hero.Hole1StigmataId, &hero.Hole2StigmataId, &hero.Hole3StigmataId,
                    &hero.Hole4StigmataId, &hero.Hole5StigmataId, &hero.Hole6StigmataId};
    const auto* star = StarRow(server.world.tables, hero.Id, hero.Star);
    Amounts taken, freed; // marks that are not worn are in the bag
    for (auto& [bit, mark] : request.DictI32) {
        const int hole = bit > 0 ? std::countr_zero(uint32_t(bit)) : 6;
        if (hole > 5 || bit != 1 << hole) return ErrorCode::OpFault;
        if (mark && !server.world.tables.TryGet<StigmataData>(mark)) return ErrorCode::NotExist;
        if (mark && (!star || hole >= star->stigmataNum)) return ErrorCode::StarNotEnough;
        if (*holes[hole]) ++freed[*holes[hole]];
        if (mark) ++taken[mark];
        *holes[hole] = mark;
    }
    for (auto& [mark, count] : taken) {
        auto missing = [&] { return Owned(player, mark) + freed[mark] < count; };
        for (int hole = 5; hole >= 0 && missing(); --hole)
            if (*holes[hole] == mark && !request.DictI32.contains(1 << hole)) {
                *holes[hole] = 0;
                ++freed[mark];
            }
        if (missing()) return ErrorCode::ItemNotEnough;
    }
    for (auto& [mark, count] : freed) Change(player, mark, count, &answer);
    for (auto& [mark, count] : taken) Change(player, mark, -count, &answer);
    **found = hero;
    answer.Heros[hero.Id] = *found;
    return ErrorCode::OK;
}

static int Exchange(GameServer& server, Player& player, const OpInfo& request, OpInfo& answer, bool make) {
    auto& row = server.world.tables.TryGet<StigmataData>(request.Int32_0);
    const int count = request.Int32_1;
    if (!row || (make && (!row->groupNameId || !row->subNameId || !InEditionOf(player, row->versionOpen))))
        return ErrorCode::NotExist;
    if (count < 1) return ErrorCode::OpFault;
    const Amounts marks{{row->id, count}};
    Deal deal{server, player, answer};
    if (int refusal = deal.Pay(make ? Amounts::Of(row->demand, count) : marks)) return refusal;
    deal.Give(make ? marks : Amounts::Of(row->breakDown, count),
              make ? OriginType::StigmataCompound : OriginType::StigmataSplit);
    return ErrorCode::OK;
}

OPERATION(StigmataCompound) { return Exchange(server, player, request, answer, true); }
OPERATION(StigmataSplit) { return Exchange(server, player, request, answer, false); }

} // namespace server
