#include "game/platform/stores/StoreManager_None.h"

CLASS(StoreManager_None, Base<IStoreManager>);

bool StoreManager_None::IsBillingSupported() const {
    HOOK_RETURN(this);
    return false;
}

bool StoreManager_None::CanPurchaseProduct(const std::string& productId) {
    HOOK_RETURN(this, productId);
    return false;
}

void StoreManager_None::PurchaseProduct(const std::string& productID, const Value& extra) {
    HOOK(this, productID, extra);
    HandlePurchaseProductFailed(-1, "IAP is not supported on this device");
}
