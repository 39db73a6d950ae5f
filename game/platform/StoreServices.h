// What the store reports of purchases, whichever store this edition has.
#pragma once
#include "game/framework/core/Service.h"

struct ValidatingProduct {
    std::string productId, transactionId, receipt; // the last two are secrets: they never reach a log
};

class StoreServices : public Service<StoreServices> {
public:
    Signal<const ValidatingProduct&> OnPurchaseProductSucceeded, OnValidatingComplete;
    Signal<int, std::string> OnPurchaseProductFailed; // the code and the reason
};
