// Purchases that begin with an order: the client asks for one, and a pay service or the desktop's launcher finishes it.
// No money has been paid: the stand-ins only report that the player has pressed their button.
#include "engine/base/Format.h"
#include "engine/base/Strings.h"
#include "engine/io/Codec.h"
#include "game/config/rows/ShopRows.h"
#include "game/net/web/Responses.h"
#include "game/net/web/SteamOrder.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/GameServer.h"
#include "server/Goods.h"
#include "server/Purchases.h"
#include "server/web/OwnAccounts.h"
#include "server/web/WebServer.h"

namespace server {

static constexpr size_t KeptOrders = 16;

struct Orders {                             // a player's newest, paid or not
    OrderedMap<std::string, int> recharges; // by the order's id: the player's id, a dash and its number
    using Wire = MEMBERS(Orders, recharges);
};

struct Order {
    int refusal = 0;
    int64_t player = 0, number = 0;
    const RechargeData* row = nullptr;

    std::string Id() const { return engine::Format("{0}-{1}", player, number); }
    std::string Terms() const {
        return engine::Format("out_trade_no={0}&subject={1}&total_amount={2}", Id(), row->id, row->rice);
    }
};

// Makes an order's number. Its lowest 24 bits prove whose order it is, and for what.
static int64_t NumberOf(const Player& player, int recharge, int64_t chance) {
    const std::string proof = engine::Sha1Hex(engine::Format("{0} {1} {2}", player.key, recharge, chance));
    return (chance << 24) + std::stoll(proof.substr(0, 6), nullptr, 16);
}

// The id of the recharge row that was ordered; 0 if the player has made no such order. The player's record may lack an
// order: newer ones have taken its place, or an older copy of the players' file was put back.
static int WhatIsOrdered(const World& world, const Player& player, const std::string& id) {
    const auto& kept = player.Kept<Orders>().recharges;
    if (auto found = kept.find(id); found != kept.end()) return found->second;
    const int64_t number = engine::ToInt64(id.substr(id.find('-') + 1));
    const auto* row = FirstRow<RechargeData>(
        world.tables, [&](auto& one) { return NumberOf(player, one.id, number >> 24) == number; });
    return row && Order{0, player.state.User->Id, number}.Id() == id ? row->id : 0;
}

static Order MakeOrder(GameServer& server, const WebCall& call) {
    Player* player = PlayerOfToken(server.world, call.Field("t"));
    if (!player) return {ErrorCode::NoUser};
    const auto& row = server.world.tables.TryGet<RechargeData>(engine::ToInt(call.Field("r")));
    if (!row) return {ErrorCode::PurchaseError};
    if (!IsOnOffer(*player, *row, server.world.clock.Now())) return {ErrorCode::PurchaseTimes};

    const int64_t chance = 1 + std::stoll(engine::Hex(engine::SecureRandom(4)), nullptr, 16);
    const Order order{0, player->state.User->Id, NumberOf(*player, row->id, chance), &*row};
    auto& open = player->Kept<Orders>().recharges;
    if (open.size() >= KeptOrders) open.erase(std::string(open.begin()->first));
    open[order.Id()] = row->id;
    return order;
}

static std::string Finish(GameServer& server, Player* player, const std::string& id, bool late = false) {
    if (!player) return Refusal(ErrorCode::PurchaseError);
    const auto& row = server.world.tables.TryGet<RechargeData>(WhatIsOrdered(server.world, *player, id));
    return Refusal(row ? Credit(server, *player, *row, id, late) : ErrorCode::PurchaseError);
}

static std::string PortalOrder(const Order& order, const WebCall& call, const std::string& sign) {
    if (order.refusal) return engine::ToJson(Response_CreateBiliPayOrder{.status = order.refusal});
    return engine::ToJson(Response_CreateBiliPayOrder{.uid = int(order.player),
                                                      .server_id = "1",
                                                      .total_fee = int(order.row->rice * 100),
                                                      .game_money = order.row->quantity,
                                                      .out_trade_no = order.Id(),
                                                      .subject = std::to_string(order.row->id),
                                                      .notify_url = call.base + "/api/API_OrderPaid",
                                                      .order_sign = sign});
}

WEB_CALL(API_Pay) {
    const std::string type = call.Field("m");
    if (type != "alipay" && type != "weixinpay" && type != "quicksdkpay" && type != "bilibilipay")
        return Refusal(ErrorCode::UnSupported);
    const Order order = MakeOrder(server, call);
    const std::string sign = engine::Md5Hex(order.Id() + web.secrets.signKey);
    if (type == "bilibilipay") return PortalOrder(order, call, sign);
    if (order.refusal) return Refusal(order.refusal);

    Response_CreatePayOrder reply{.m = type, .ShowTips = true, .WaitServer = true};
    const std::string product = std::to_string(order.row->id);
    if (type == "alipay") reply.AliData = order.Terms() + "&sign=" + sign;
    if (type == "weixinpay") reply.WeiXinData = {.prepayId = order.Id(), .sign = sign, .package = order.Terms()};
    if (type == "quicksdkpay")
        reply.QuickSDKData = {.goodsID = product,
                              .goodsName = product,
                              .cpOrderID = order.Id(),
                              .price = order.row->rice,
                              .amount = order.row->rice,
                              .count = 1};
    return engine::ToJson(reply);
}

WEB_CALL(API_OrderPaid) {
    const std::string id = call.Field("order");
    return Finish(server, server.world.Change(engine::ToInt64(id.substr(0, id.find('-')))), id,
                  call.Field("late") == "1");
}

// ---- the desktop edition

WEB_CALL(API_Steam_Pay) {
    const Order order = MakeOrder(server, call);
    if (order.refusal) return Refusal(order.refusal);
    std::string reply =
        engine::ToJson(Response_CreatePayOrder{.m = call.Field("m"), .ShowTips = true, .WaitServer = true});
    reply.back() = ','; // the two records are one object
    return reply + engine::ToJson(
                       SteamOrder{order.number, std::to_string(order.row->id), engine::Format("{0}", order.row->rice)})
                       .substr(1);
}

WEB_CALL(API_SteamVerify) {
    Player* player = PlayerOfToken(server.world, call.Field("t"));
    if (!player || call.Field("a") != "1") return Refusal(ErrorCode::PurchaseError);
    return Finish(server, player, Order{0, player->state.User->Id, engine::ToInt64(call.Field("o"))}.Id());
}

} // namespace server
