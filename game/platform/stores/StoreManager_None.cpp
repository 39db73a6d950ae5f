#include "game/platform/stores/StoreManager_None.h"

using engine::hook::Out;

CLASS(StoreManager_None, Base<IStoreManager>);

bool StoreManager_None::IsBillingSupported() const {
    HOOK_RETURN(this);
    return false;
}

bool StoreManager_None::IsLocalizedPrice() const {
    HOOK_RETURN(this);
    return false;
}

bool StoreManager_None::IsRestoreTransactionsSupported() const {
    HOOK_RETURN(this);
    return false;
}

bool StoreManager_None::GetProductFormattedCost(const std::string& productId, std::string& cost,
                                                std::string& currency) {
    HOOK_RETURN(this, productId, Out(cost), Out(currency));
    return false;
}

bool StoreManager_None::GetProductLocalizedPrice(const std::string& productId, std::string& LocalizedPrice) {
    HOOK_RETURN(this, productId, Out(LocalizedPrice));
    LocalizedPrice.clear();
    return false;
}

bool StoreManager_None::CanPurchaseProduct(const std::string& productId) {
    HOOK_RETURN(this, productId);
    return false;
}

void StoreManager_None::LoadProductList(const std::vector<std::string>& productIds) {
    HOOK(this, productIds);
    HandleProductListLoaded();
}

void StoreManager_None::PurchaseProduct(const std::string& productID, const Value& extra) {
    HOOK(this, productID, extra);
    HandlePurchaseProductFailed(-1, "IAP is not supported on this device");
}
