// From when to when a shop sells, as its label says it.
#pragma once
#include "game/facade/Tol.h"
#include "game/net/wire/CampaignRecords.h"

inline std::string PeriodOf(const Tolvan::W5::Common::ProtoShop& shop) {
    constexpr int fromTo = 80003030;
    const auto &from = shop.OpeningDate, &to = shop.ClosingDate;
    return Tol::inst().Word(fromTo, from.Year(), from.Month(), from.Day(), to.Year(), to.Month(), to.Day());
}
