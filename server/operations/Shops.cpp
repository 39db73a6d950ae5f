// Shops. What is sold for money is credited in Purchases.cpp.
#include "game/config/rows/ShopRows.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/GameServer.h"
#include "server/Goods.h"
#include "server/Purchases.h"

namespace server {
using namespace Tolvan::W5::Common;

static Ptr<ProtoShop> ShopOf(Player& player, int id) {
    auto& shop = player.state.Shops[id];
    if (!shop) shop = engine::New<ProtoShop>({.Id = id});
    return shop;
}

static void TellShops(GameServer& server, Player& player, OpInfo& answer) {
    if (auto shops = server.world.tables.TryGetAll<ShopData>())
        for (auto& [id, row] : *shops) {
            auto shop = ShopOf(player, id);
            if (auto articles = server.world.tables.TryGetAll<ShopcommodityData>())
                for (auto& [article, sold] : *articles)
                    if (sold->group == (row->group ? row->group : id % 100)) shop->Records.try_emplace(article, 0);
            answer.Shops[id] = shop;
        }
}

OPERATION(GetShops) {
    TellShops(server, player, answer);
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

OPERATION(Shopping) {
    constexpr int mostAtOnce = 99;
    const int count = request.Int32_2;
    auto* shop = Find(player.state.Shops, request.Int32_0);
    auto articles = server.world.tables.TryGetAll<ShopcommodityData>();
    if (!shop || !articles) return ErrorCode::NotExist;
    for (auto& [id, row] : *articles) {
        auto* bought = row->seqencing == request.Int32_1 ? Find((*shop)->Records, id) : nullptr;
        if (!bought) continue;
        if (count < 1 || count > mostAtOnce) return ErrorCode::OpFault;
        if (row->upperLimit && *bought + count > row->upperLimit) return ErrorCode::PurchaseTimes;
        if (row->limitNum && Owned(player, row->itemId) >= row->limitNum) return ErrorCode::HoldCap;
        Deal deal{server, player, answer};
        if (int refusal = deal.Pay({{row->costId, int64_t(row->costNum) * count}})) return refusal;
        *bought += count;
        Amounts goods = Amounts::Of(row->item1Id, count);
        goods.Add({{row->itemId, int64_t(row->itemNum) * count}});
        deal.Give(goods, OriginType::Shop);
        answer.Shops[request.Int32_0] = *shop;
        return ErrorCode::OK;
    }
    return ErrorCode::NotExist;
}

} // namespace server
