// The base of the stores, which sell for real money. A success only says that the player has paid: the game server
// credits the purchase, and tells the client itself.
#pragma once
#include "game/platform/stores/ValidatingProduct.h"

class IStoreManager : public Component {
public:
    using Product = Ptr<ValidatingProduct>;

    // ---- what a store can do
    virtual bool IsBillingSupported() const = 0;
    virtual bool IsLocalizedPrice() const = 0;
    virtual bool IsRestoreTransactionsSupported() const = 0;
    virtual bool CanOpenStore() const;
    void OnCreate() override;
    void OnDestroy() override;
    virtual void OpenStore();
    virtual void LoadStore();
    virtual bool GetProductFormattedCost(const std::string& productId, std::string& cost, std::string& currency) = 0;
    virtual bool GetProductLocalizedPrice(const std::string& productId, std::string& LocalizedPrice) = 0;
    virtual bool CanPurchaseProduct(const std::string& productId) = 0;
    virtual void LoadProductList(const std::vector<std::string>& productIds) = 0;
    virtual void PurchaseProduct(const std::string& productID, const Value& extra) = 0;
    virtual void RestoreTransactions();
    bool HasLoadedProductList() const;

    // ---- purchases whose receipt is being checked. While there is one, no other is started.
    virtual bool HasValidatingItem() const;
    virtual void ValidatingTransactions(Product product); // null means all
    virtual void ValidatingComplete(Product product);
    bool GetValidatingProduct(const std::string& transactionId, Product& product) const;
    OrderedMap<std::string, Product> ValidatingItems; // by transaction

    Signal<std::string> OnPurchaseProductAwaitingConfirmation; // the product's id
    Signal<Product> OnPurchaseProductSucceeded, OnValidatingComplete;
    Signal<int, std::string> OnPurchaseProductFailed; // the code and the reason
    Signal<> OnRestoreTransactionsSucceeded;
    Signal<std::string> OnRestoreTransactionsFailed;

protected:
    // ---- how a store reports
    virtual void HandlePurchaseValidating(Product product);
    void HandleProductListLoaded();
    void HandlePurchaseAwaitingConfirmation(const std::string& productId);
    void HandlePurchaseProductSucceeded(Product product);
    void HandlePurchaseProductFailed(int code, const std::string& reason);
    void HandleRestoreTransactionsSucceeded();
    void HandleRestoreTransactionsFailed(const std::string& reason);

private:
    bool productListLoaded_ = false;
};
