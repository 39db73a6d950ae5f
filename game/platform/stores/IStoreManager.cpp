#include "game/platform/stores/IStoreManager.h"

using engine::LogInfo;

using Self = IStoreManager;

namespace {
struct ForScripts { // scripts can't fill an out argument with a record: they get the record itself, or null
    static Self::Product GetValidatingProduct(Ref<Self> store, const std::string& transactionId) {
        Self::Product product;
        store->GetValidatingProduct(transactionId, product);
        return product;
    }
};
} // namespace

CLASS(IStoreManager, Base<Component>,
      KEEPS(IStoreManager, OnPurchaseProductAwaitingConfirmation, OnPurchaseProductFailed,
            OnRestoreTransactionsSucceeded, OnRestoreTransactionsFailed),
      Call<&Self::IsBillingSupported>, Call<&Self::IsLocalizedPrice>, Call<&Self::IsRestoreTransactionsSupported>,
      Call<&Self::CanOpenStore>, Call<&Self::OpenStore>, Call<&Self::LoadStore>, Call<&Self::GetProductFormattedCost>,
      Call<&Self::GetProductLocalizedPrice>, Call<&Self::CanPurchaseProduct>, Call<&Self::LoadProductList>,
      Call<&Self::PurchaseProduct>, Call<&Self::RestoreTransactions>, Call<&Self::HasLoadedProductList>,
      Call<&Self::HasValidatingItem>, Call<&Self::ValidatingTransactions>, Call<&Self::ValidatingComplete>,
      Call<&ForScripts::GetValidatingProduct>);

bool IStoreManager::CanOpenStore() const {
    HOOK_RETURN(this);
    return false;
}

void IStoreManager::OnCreate() { HOOK(this); }
void IStoreManager::OnDestroy() { HOOK(this); }
void IStoreManager::OpenStore() { HOOK(this); }
void IStoreManager::LoadStore() { HOOK(this); }

void IStoreManager::RestoreTransactions() {
    HOOK(this);
    HandleRestoreTransactionsFailed("Not implemented");
}

bool IStoreManager::HasLoadedProductList() const {
    HOOK_RETURN(this);
    return productListLoaded_;
}

// ---- validation

bool IStoreManager::HasValidatingItem() const {
    HOOK_RETURN(this);
    return !ValidatingItems.empty();
}

void IStoreManager::ValidatingTransactions(Product product) { HOOK(this, product); }

void IStoreManager::HandlePurchaseValidating(Product product) {
    HOOK(this, product);
    ValidatingItems.insert_or_assign(product->transactionId, product);
}

void IStoreManager::ValidatingComplete(Product product) {
    HOOK(this, product);
    if (ValidatingItems.erase(product->transactionId)) OnValidatingComplete(product);
}

bool IStoreManager::GetValidatingProduct(const std::string& transactionId, Product& product) const {
    HOOK_RETURN(this, transactionId, engine::hook::Out(product));
    auto found = ValidatingItems.find(transactionId);
    product = found == ValidatingItems.end() ? nullptr : found->second;
    return bool(product);
}

// ---- reports

void IStoreManager::HandleProductListLoaded() {
    HOOK(this);
    LogInfo("[Store] HandleProductListLoaded");
    productListLoaded_ = true;
}

void IStoreManager::HandlePurchaseAwaitingConfirmation(const std::string& productId) {
    HOOK(this, productId);
    LogInfo("[Store] HandlePurchaseAwaitingConfirmation: {0}", productId);
    OnPurchaseProductAwaitingConfirmation(productId);
}

void IStoreManager::HandlePurchaseProductSucceeded(Product product) {
    HOOK(this, product);
    LogInfo("[Store] HandlePurchaseProductSucceeded: {0}", product->ToString());
    OnPurchaseProductSucceeded(product);
}

void IStoreManager::HandlePurchaseProductFailed(int code, const std::string& reason) {
    HOOK(this, code, reason);
    LogInfo("[Store] HandlePurchaseProductFailed: {0}", reason);
    OnPurchaseProductFailed(code, reason);
}

void IStoreManager::HandleRestoreTransactionsSucceeded() {
    HOOK(this);
    LogInfo("[Store] HandleRestoreTransactionsSucceeded");
    OnRestoreTransactionsSucceeded();
}

void IStoreManager::HandleRestoreTransactionsFailed(const std::string& reason) {
    HOOK(this, reason);
    LogInfo("[Store] HandleRestoreTransactionsFailed: {0}", reason);
    OnRestoreTransactionsFailed(reason);
}
