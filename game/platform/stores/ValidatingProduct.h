// One purchase, as the stores report it.
#pragma once
#include "game/Common.h"

struct ValidatingProduct {
    float Price = 0;
    std::string CurrencyCode, DisplayName, Description;
    std::string ProductType = "Consumable";
    std::string productId;
    std::string transactionId, receipt; // enough to claim it again, so they are never logged
    std::string PackageName;
    Value Extra; // the channel's own record
    bool isRestore = false;

    std::string ToString() const; // for logs
    struct Members;
};
struct ValidatingProduct::Members : MEMBERS(ValidatingProduct, Price, CurrencyCode, DisplayName, Description,
                                            ProductType, productId, transactionId, receipt, PackageName, isRestore) {};
