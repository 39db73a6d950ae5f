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

struct CreditedOrder { // by the order's id
    int64_t player = 0;
    int recharge = 0;
    engine::DateTime time;
    using Wire = MEMBERS(CreditedOrder, player, recharge, time);
};

struct Spending {
    int month = 0; // counted from the calendar's first
    double amount = 0;
    using Wire = MEMBERS(Spending, month, amount);
};

// By card.
struct CardDays {
    OrderedMap<int, int> paidOn, paid;      // the last day that was paid, and how many were
    OrderedMap<int, engine::DateTime> ends; // as bought, whatever the clock said later
    using Wire = MEMBERS(CardDays, paidOn, paid, ends);
};

static bool SaleIsOver(const RechargeData& row, const ProtoCharge& charge, engine::DateTime now) {
    return row.type != RechargeData::MonthCard && charge.Timeout != engine::DateTime() && now > charge.Timeout;
}

static Ptr<ProtoCharge>& ChargeOf(Player& player, int id) {
    auto& charge = player.state.Charges[id];
    if (!charge) charge = engine::New<ProtoCharge>({.Id = id});
    return charge;
}

static void Spend(Player& player, engine::DateTime now, double price, OpInfo& answer) {
    auto& spending = player.Kept<Spending>();
    const int month = now.Year() * 12 + now.Month();
    if (std::exchange(spending.month, month) != month) spending.amount = 0;
    spending.amount += price;
    answer.DictI32[VaryType::ChargeTotalPerMonth] = player.state.DictI32[VaryType::ChargeTotalPerMonth] =
        int(std::lround(spending.amount));
}

bool IsOnOffer(const Player& player, const RechargeData& row, engine::DateTime now) {
    const auto charge = player.state.Charges.find(row.id);
    if (charge == player.state.Charges.end()) return row.frequency > 0;
    return charge->second->Times < row.frequency && !SaleIsOver(row, *charge->second, now);
}

int Credit(GameServer& server, Player& player, const RechargeData& row, const std::string& order) {
    if (auto* before = server.world.store.Look<CreditedOrder>(order))
        return before->player == player.state.User->Id && before->recharge == row.id ? ErrorCode::OK
                                                                                     : ErrorCode::PurchaseError;
    const auto charge = ChargeOf(player, row.id);
    if (charge->Times >= row.frequency) return ErrorCode::PurchaseTimes;

    const engine::DateTime now = server.world.clock.Now();
    constexpr double timeToPay = 3600; // for one who was at the store's counter when the sale ended
    if (SaleIsOver(row, *charge, now.AddSeconds(-timeToPay))) return ErrorCode::PurchaseTimes;
    server.world.store.Change<CreditedOrder>(order) = {player.state.User->Id, row.id, now};
    Amounts goods = Amounts::Of(row.item);
    if (const int crystals = row.quantity + (charge->Times == 0 ? row.firstCharge : row.extraDiamonds); crystals > 0)
        goods.Add({{CrystalID, crystals}});
    if (row.type == RechargeData::MonthCard) {
        auto& cards = player.Kept<CardDays>();
        auto& end = cards.ends[row.id];
        charge->Timeout = end = std::max({now, charge->Timeout, end}).AddSeconds(DaysOfACard * 86400.0);
        const int today = server.world.clock.Today();
        cards.paid[row.id] += std::exchange(cards.paidOn[row.id], today) != today;
    }
    ++charge->Times;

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

void PayMonthCards(GameServer& server, Player& player, OpInfo& answer) {
    const Clock& clock = server.world.clock;
    const int today = clock.Today();
    auto& cards = player.Kept<CardDays>();
    for (auto& [id, paidOn] : cards.paidOn) {
        auto& row = server.world.tables.TryGet<RechargeData>(id);
        const auto charge = ChargeOf(player, id);
        const engine::DateTime end = cards.ends.try_emplace(id, charge->Timeout).first->second;
        paidOn = clock.Believed(paidOn);
        // One that was bought while the clock was ahead has no more days than any other.
        const int left = charge->Times * DaysOfACard - cards.paid[id] + (paidOn >= today); // with today
        charge->Timeout = std::min(end, clock.Now().AddSeconds(left * 86400.0));
        if (!row || paidOn >= today || charge->Timeout.Date() <= clock.Now()) continue;
        paidOn = today;
        ++cards.paid[id];
        for (auto& [item, count] : Amounts::Of(row->item)) Change(player, item, count, &answer);
    }
}

} // namespace server
