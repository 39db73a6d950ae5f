// The store of an edition without payment.
#pragma once
#include "game/platform/stores/IStoreManager.h"

class StoreManager_None : public IStoreManager {
public:
    bool IsBillingSupported() const override;
    bool IsLocalizedPrice() const override;
    bool IsRestoreTransactionsSupported() const override;
    bool GetProductFormattedCost(const std::string& productId, std::string& cost, std::string& currency) override;
    bool GetProductLocalizedPrice(const std::string& productId, std::string& LocalizedPrice) override;
    bool CanPurchaseProduct(const std::string& productId) override;
    void LoadProductList(const std::vector<std::string>& productIds) override;
    void PurchaseProduct(const std::string& productID, const Value& extra) override;
};
