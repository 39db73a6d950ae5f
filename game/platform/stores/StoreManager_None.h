// The store of an edition without payment.
#pragma once
#include "game/platform/stores/TablePriceStore.h"

class StoreManager_None : public TablePriceStore<StoreManager_None> {
public:
    bool IsBillingSupported() const override;
    bool CanPurchaseProduct(const std::string& productId) override;
    void PurchaseProduct(const std::string& productID, const Value& extra) override;
};
