// What the reply to "API_Steam_Pay" has besides the members of `Response_CreatePayOrder`: the order for the launcher.
#pragma once
#include "engine/io/Json.h"

struct SteamOrder {
    int64_t OrderId = 0;
    std::string Goods, Price;
    using Wire = MEMBERS(SteamOrder, OrderId, Goods, Price);
};
