#include "server/Purchases.h"

#include "game/config/rows/ShopRows.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/GameServer.h"
#include "server/Goods.h"

#include <cmath>

namespace server {
using namespace Tolvan::W5::Common;

static constexpr int DaysOfACard = 30;
static constexpr int MostOrders = 1000; // per player and month: each is remembered for good

struct CreditedOrder { // by the order's id
    int64_t player = 0;
    int recharge = 0;
    engine::DateTime time;
    using Wire = MEMBERS(CreditedOrder, player, recharge, time);
};

struct Spending {
    int month = 0; // counted from the calendar's first
    double amount = 0;
    int orders = 0;
    using Wire = MEMBERS(Spending, month, amount, orders);
};

// A month card counts the days on which the player comes, so no wrong clock can take one away or add one.
struct CardDays {
    OrderedMap<int, int> paidOn, owed; // by card: the last day that was paid, and how many days are left
    using Wire = MEMBERS(CardDays, paidOn, owed);
};

static bool SaleIsOver(const RechargeData& row, const ProtoCharge& charge, engine::DateTime now) {
    return row.type != RechargeData::MonthCard && charge.Timeout != engine::DateTime() && now > charge.Timeout;
}

static Ptr<ProtoCharge>& ChargeOf(Player& player, int id) {
    auto& charge = player.state.Charges[id];
    if (!charge) charge = engine::New<ProtoCharge>({.Id = id});
    return charge;
}

static int MonthOf(engine::DateTime now) { return now.Year() * 12 + now.Month(); }

static Spending& SpendingIn(Player& player, engine::DateTime now) {
    auto& spending = player.Kept<Spending>();
    if (spending.month != MonthOf(now)) spending = {MonthOf(now)};
    return spending;
}

static void Spend(Player& player, engine::DateTime now, double price, OpInfo& answer) {
    auto& spending = SpendingIn(player, now);
    spending.amount += price;
    const int total = int(std::lround(spending.amount));
    answer.DictI32[VaryType::ChargeTotalPerMonth] = player.state.DictI32[VaryType::ChargeTotalPerMonth] = total;
}

static int& DaysOwed(CardDays& cards, const ProtoCharge& card) {
    const auto [owed, isNew] = cards.owed.try_emplace(card.Id, 0);
    if (isNew) { // earlier versions kept only when the card ends
        const int left = int(card.Timeout.ticks / engine::DateTime::TicksPerDay) - cards.paidOn[card.Id] - 1;
        owed->second = std::clamp(left, 0, card.Times * DaysOfACard);
    }
    return owed->second;
}

// Whether the card brings its goods today, which then counts as paid.
static bool TakeToday(const Clock& clock, CardDays& cards, ProtoCharge& card) {
    int& owed = DaysOwed(cards, card);
    int& paidOn = cards.paidOn[card.Id];
    paidOn = clock.Believed(paidOn);
    const bool due = owed > 0 && paidOn < clock.Today();
    if (due) {
        --owed;
        paidOn = clock.Today();
    }
    card.Timeout = {(paidOn + 1 + owed) * engine::DateTime::TicksPerDay};
    return due;
}

bool IsOnOffer(const Player& player, const RechargeData& row, engine::DateTime now) {
    const auto& spending = player.Kept<Spending>();
    if (spending.month == MonthOf(now) && spending.orders >= MostOrders) return false;
    const auto charge = player.state.Charges.find(row.id);
    if (charge == player.state.Charges.end()) return row.frequency > 0;
    return charge->second->Times < row.frequency && !SaleIsOver(row, *charge->second, now);
}

int Credit(GameServer& server, Player& player, const RechargeData& row, const std::string& order, bool late) {
    if (auto* before = server.world.store.Look<CreditedOrder>(order))
        return before->player == player.state.User->Id && before->recharge == row.id ? ErrorCode::OK
                                                                                     : ErrorCode::PurchaseError;
    const auto charge = ChargeOf(player, row.id);
    const engine::DateTime now = server.world.clock.Now();
    constexpr double timeToPay = 3600; // seconds, for players who were just paying when the sale ended
    const bool soldOut = charge->Times >= row.frequency;
    if (!late && (soldOut || SaleIsOver(row, *charge, now.AddSeconds(-timeToPay)))) return ErrorCode::PurchaseTimes;
    int& orders = SpendingIn(player, now).orders;
    if (orders >= MostOrders) return ErrorCode::PurchaseTimes;
    ++orders;
    server.world.store.Change<CreditedOrder>(order) = {player.state.User->Id, row.id, now};
    Amounts goods = Amounts::Of(row.item);
    if (const int crystals = row.quantity + (charge->Times == 0 ? row.firstCharge : row.extraDiamonds); crystals > 0)
        goods.Add({{CrystalID, crystals}});
    if (row.type == RechargeData::MonthCard) {
        auto& cards = player.Kept<CardDays>();
        DaysOwed(cards, *charge) += DaysOfACard;
        TakeToday(server.world.clock, cards, *charge); // `goods` already has today's
    }
    if (!soldOut) ++charge->Times; // the shop says how many are left

    OpInfo news;
    Deal{server, player, news}.Give(goods, OriginType::Charge);
    news.Charges[row.id] = charge;
    news.DictI32[row.id] = charge->Times;
    Spend(player, now, row.rice, news);
    server.Push(player, std::move(news));
    return ErrorCode::OK;
}

void TellCharges(GameServer& server, Player& player, OpInfo& answer) {
    if (auto rows = server.world.tables.TryGetAll<RechargeData>())
        for (auto& [id, row] : *rows) {
            const engine::DateTime now = server.world.clock.Now();
            const auto charge = ChargeOf(player, id);
            // A sale runs from the moment when the player is first told of it.
            if (const int days = engine::ToInt(row->time);
                days > 0 && row->type != RechargeData::MonthCard && charge->Timeout == engine::DateTime())
                charge->Timeout = now.AddSeconds(days * 86400.0);
            charge->Status = SaleIsOver(*row, *charge, now) ? ObjectStatus::Deleted : ObjectStatus::Default;
            answer.Charges[id] = charge;
        }
    if (auto& spending = player.Kept<Spending>(); spending.month != 0)
        Spend(player, server.world.clock.Now(), 0, answer);
}

void PauseSales(const World& world, Player& player, int lastVisit) {
    const int today = world.clock.Today();
    if (lastVisit == 0 || lastVisit == today) return;
    for (auto& [id, charge] : player.state.Charges)
        if (auto& row = world.tables.TryGet<RechargeData>(id);
            row && row->type != RechargeData::MonthCard && charge->Timeout != engine::DateTime())
            charge->Timeout.ticks += (today - lastVisit - 1) * engine::DateTime::TicksPerDay;
}

void PayMonthCards(GameServer& server, Player& player, OpInfo& answer) {
    auto& cards = player.Kept<CardDays>();
    for (auto& [id, paidOn] : cards.paidOn)
        if (auto& row = server.world.tables.TryGet<RechargeData>(id);
            row && TakeToday(server.world.clock, cards, *ChargeOf(player, id)))
            for (auto& [item, count] : Amounts::Of(row->item)) Change(player, item, count, &answer);
}

} // namespace server
