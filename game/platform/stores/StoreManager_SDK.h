// The store that pays through the edition's channel. Its prices are those of the tables.
#pragma once
#include "game/platform/stores/TablePriceStore.h"

class StoreManager_SDK : public TablePriceStore<StoreManager_SDK> {
public:
    bool IsBillingSupported() const override;
    void PurchaseProduct(const std::string& productID, const Value& extra) override;
    void LoadStore() override;

    // ---- what the channel answers
    void OnPaySuccess(const std::string& productID, const Value& extra);
    void OnPayFailed(int Errorcode, const std::string& reason);
    void OnPayCancel(const std::string& productID, const Value& extra);

    void OnCreate() override;
    void OnDestroy() override;
};
