// The store that pays through the edition's channel. Its prices are those of the tables.
#pragma once
#include "game/platform/stores/IStoreManager.h"

class StoreManager_SDK : public IStoreManager {
public:
    bool IsBillingSupported() const override;
    bool IsLocalizedPrice() const override;
    bool IsRestoreTransactionsSupported() const override;
    bool GetProductFormattedCost(const std::string& productId, std::string& cost, std::string& currency) override;
    bool GetProductLocalizedPrice(const std::string& productId, std::string& LocalizedPrice) override;
    bool CanPurchaseProduct(const std::string& productId) override;
    void LoadProductList(const std::vector<std::string>& productIds) override;
    void PurchaseProduct(const std::string& productID, const Value& extra) override;
    void LoadStore() override;

    // ---- what the channel answers
    void OnPaySuccess(const std::string& productID, const Value& extra);
    void OnPayFailed(int Errorcode, const std::string& reason);
    void OnPayCancel(const std::string& productID, const Value& extra);

    void OnCreate() override;
    void OnDestroy() override;
};
