// Shops. What is sold for money is credited in Purchases.cpp.
#include "game/config/Settings.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/ShopRows.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/Draws.h"
#include "server/GameServer.h"
#include "server/Purchases.h"
#include "server/web/OwnAccounts.h"

namespace server {
using namespace Tolvan::W5::Common;
using engine::DateTime;

static constexpr size_t ChangingArticles = 4; // on offer at a time, of those with a weight
// Whoever owns this many pieces of equipment draws no more. No warehouse has that much room: this only saves memory.
static constexpr size_t MostPieces = 1000;

// The teacher promises every new player a student in their first parcel.
struct ParcelPost {
    bool hasBroughtAStudent = false;
    using Wire = MEMBERS(ParcelPost, hasBroughtAStudent);
};

static std::vector<const ShopcommodityData*> Articles(const DataManager& tables, const ShopData& shop) {
    std::vector<const ShopcommodityData*> articles;
    if (auto rows = tables.TryGetAll<ShopcommodityData>();
        rows && shop.showType != ShopData::Recharges && shop.showType != ShopData::Packs)
        for (auto& [id, row] : *rows)
            if (row->group == (shop.group ? shop.group : shop.id % 100)) articles.push_back(row.get());
    return articles;
}

static void Restock(World& world, const ShopData& row, ProtoShop& shop) {
    shop.Records.clear();
    std::vector<const ShopcommodityData*> changing;
    int weight = 0;
    for (auto* article : Articles(world.tables, row))
        if (article->weight > 0) {
            changing.push_back(article);
            weight += article->weight;
        } else
            shop.Records[article->id] = 0;
    for (size_t i = 0; i < ChangingArticles && !changing.empty(); ++i) {
        auto chosen = changing.begin();
        for (int luck = world.random.Int(0, weight); luck >= (*chosen)->weight; ++chosen) luck -= (*chosen)->weight;
        shop.Records[(*chosen)->id] = 0;
        weight -= (*chosen)->weight;
        changing.erase(chosen);
    }
}

// The shop as it is now. Periods of `refreshCycle` days follow each other from a Monday on, each with fresh goods.
static Ptr<ProtoShop> ShopOf(World& world, Player& player, const ShopData& row) {
    DateTime opens, closes;
    if (const int days = row.refreshCycle; days > 0) {
        opens.ticks = world.clock.Today() / days * days * DateTime::TicksPerDay;
        closes.ticks = opens.ticks + days * DateTime::TicksPerDay;
    }
    auto& shop = player.state.Shops[row.id];
    if (!shop || shop->OpeningDate != opens || shop->ClosingDate != closes) {
        shop = engine::New<ProtoShop>(
            {.Id = row.id, .IsTimeLimited = row.refreshCycle > 0, .OpeningDate = opens, .ClosingDate = closes});
        Restock(world, row, *shop);
    }
    for (auto* article : Articles(world.tables, row)) // new tables may have brought more
        if (article->weight <= 0) shop->Records.try_emplace(article->id, 0);
    return shop;
}

// In an edition that takes no money, what is sold for it is left out: no offer lists it.
static bool IsOpenTo(const World& world, const Player& player, const ShopData& shop) {
    if (shop.showType != ShopData::Recharges && shop.showType != ShopData::Packs) return true;
    return FirstRow<RechargeData>(
        world.tables, [&](auto& offer) { return offer.group == shop.group && InEditionOf(player, offer.versionOpen); });
}

static void TellShops(GameServer& server, Player& player, OpInfo& answer) {
    if (auto shops = server.world.tables.TryGetAll<ShopData>())
        for (auto& [id, row] : *shops)
            answer.Shops[id] = IsOpenTo(server.world, player, *row)
                                   ? ShopOf(server.world, player, *row)
                                   : engine::New<ProtoShop>({.Id = id, .Status = ObjectStatus::Deleted});
}

OPERATION(GetShops) {
    TellShops(server, player, answer);
    TellCharges(server, player, answer);
    return ErrorCode::OK;
}

OPERATION(GetShop4Box) {
    TellShops(server, player, answer);
    return ErrorCode::OK;
}

OPERATION(GetCharges) {
    TellCharges(server, player, answer);
    return ErrorCode::OK;
}

OPERATION(CreateOrder) { return ErrorCode::PurchaseError; }

// How many the player has, wherever they are: in the bag, worn, or in a hero's hand.
static int64_t Held(const Player& player, int id) {
    auto& state = player.state;
    int64_t held =
        Owned(player, id) + state.Weapons.contains(id) + state.Heros.contains(id) + state.Fashions.contains(id);
    for (auto& [piece, record] : state.Equiments) held += record->EquipmentId == id;
    for (auto& [hero, record] : state.Heros)
        for (int mark : {record->Hole1StigmataId, record->Hole2StigmataId, record->Hole3StigmataId,
                         record->Hole4StigmataId, record->Hole5StigmataId, record->Hole6StigmataId})
            held += mark == id;
    return held;
}

OPERATION(Shopping) {
    auto& world = server.world;
    const int mostAtOnce = std::max(1, engine::ToInt(Setting(world.tables, settings::MostAtOnce)));
    const int count = request.Int32_2;
    auto& row = world.tables.TryGet<ShopData>(request.Int32_0);
    if (!row) return ErrorCode::NotExist;
    const auto shop = ShopOf(world, player, *row);
    auto* article = FirstRow<ShopcommodityData>(
        world.tables, [&](auto& one) { return one.seqencing == request.Int32_1 && shop->Records.contains(one.id); });
    if (!article) return ErrorCode::NotExist;
    int& bought = shop->Records[article->id];
    if (count < 1 || count > mostAtOnce) return ErrorCode::OpFault;
    if (article->upperLimit && bought + count > article->upperLimit) return ErrorCode::PurchaseTimes;
    // Buying several at once allows no more than buying one after the other.
    const int64_t beforeLast = Held(player, article->itemId) + int64_t(article->itemNum) * (count - 1);
    if (article->limitNum > 0 && beforeLast >= article->limitNum) return ErrorCode::HoldCap;

    const int64_t pieces = int64_t(article->itemNum) * count;
    auto& box = world.tables.TryGet<ItemData>(article->itemId);
    if (box && ItemType(box->type) == ItemType::KeyBox) return ErrorCode::OpFault; // it is drawn by CostAKey
    const bool draws = row->bookmark == 1;
    if (draws && player.state.Equiments.size() >= MostPieces) return ErrorCode::WarehouseFull;
    const bool isNewcomer = !player.Kept<ParcelPost>().hasBroughtAStudent;
    const Draw draw = draws ? Draw::From(world, article->itemId, pieces, isNewcomer ? &player : nullptr) : Draw();
    if (draws && draw.things.empty()) return ErrorCode::NotExist;

    Deal deal{server, player, answer};
    if (int refusal = deal.Pay({{article->costId, int64_t(article->costNum) * count}})) return refusal;
    bought += count;
    if (draws) {
        if (world.tables.TryGet<WeaponData>(draw.things[0].id)) player.Kept<ParcelPost>().hasBroughtAStudent = true;
        draw.Give(deal, OriginType::LuckyDraw, article->itemId);
    } else
        deal.Give({{article->itemId, pieces}}, OriginType::Shop);
    deal.Give(Amounts::Of(article->item1Id, count), OriginType::Shop);
    answer.Shops[row->id] = shop;
    return ErrorCode::OK;
}

OPERATION(ShopRefresh) {
    auto& world = server.world;
    auto& row = world.tables.TryGet<ShopData>(request.Int32_0);
    const auto kind = ShopType(row ? row->shopType : 0);
    if (kind != ShopType::Honor && kind != ShopType::EquipExchange) return ErrorCode::NotExist;
    const auto shop = ShopOf(world, player, *row);
    auto* step = FirstRow<CostData>(world.tables, [&](auto& one) { return one.times == shop->Times; });
    const Amounts price = Amounts::Of(!step ? "" : kind == ShopType::Honor ? step->honorCost : step->exchangeCost);
    if (price.empty()) return ErrorCode::PurchaseTimes;
    if (int refusal = Deal{server, player, answer}.Pay(price)) return refusal;
    ++shop->Times;
    const auto before = shop->Records;
    const auto isNew = [&](auto& article) { return !before.contains(article.first); };
    DealAnew([&] { Restock(world, *row, *shop); }, [&] { return std::ranges::any_of(shop->Records, isNew); });
    answer.Shops[row->id] = shop;
    return ErrorCode::OK;
}

} // namespace server
