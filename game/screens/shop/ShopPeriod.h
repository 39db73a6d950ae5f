// The period in which a shop sells, as its label shows it.
#pragma once
#include "game/facade/CommonWords.h"
#include "game/facade/Tol.h"
#include "game/net/wire/CampaignRecords.h"

inline std::string PeriodOf(const Tolvan::W5::Common::ProtoShop& shop) {
    const auto &from = shop.OpeningDate, &to = shop.ClosingDate;
    return Tol::inst().Word(words::FromTo, from.Year(), from.Month(), from.Day(), to.Year(), to.Month(), to.Day());
}
