// The defaults of every store: it sells everything, at the prices in the tables, and restores nothing. It is a template
// so that scripts can replace these methods for one store, under the name of `Self`.
#pragma once
#include "game/platform/stores/IStoreManager.h"

template <class Self, class Store = IStoreManager> class TablePriceStore : public Store {
public:
    bool IsBillingSupported() const override {
        HOOK_RETURN(this);
        return true;
    }

    bool IsLocalizedPrice() const override {
        HOOK_RETURN(this);
        return false;
    }

    bool IsRestoreTransactionsSupported() const override {
        HOOK_RETURN(this);
        return false;
    }

    bool GetProductFormattedCost(const std::string& productId, std::string& cost, std::string& currency) override {
        HOOK_RETURN(this, productId, engine::hook::Out(cost), engine::hook::Out(currency));
        return false;
    }

    bool GetProductLocalizedPrice(const std::string& productId, std::string& LocalizedPrice) override {
        HOOK_RETURN(this, productId, engine::hook::Out(LocalizedPrice));
        LocalizedPrice.clear();
        return false;
    }

    bool CanPurchaseProduct(const std::string& productId) override {
        HOOK_RETURN(this, productId);
        return true;
    }

    void LoadProductList(const std::vector<std::string>& productIds) override {
        HOOK(this, productIds);
        this->HandleProductListLoaded();
    }
};
