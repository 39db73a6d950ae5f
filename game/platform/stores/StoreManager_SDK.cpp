#include "game/platform/stores/StoreManager_SDK.h"

#include "game/framework/core/MadeSingleton.h"
#include "game/platform/channels/SDKManager.h"

CLASS(StoreManager_SDK, Base<IStoreManager>);

static constexpr int Cancelled = -99;

void StoreManager_SDK::OnCreate() {
    HOOK(this);
    IStoreManager::OnCreate();
    auto& channel = MadeSingleton<SDKManager>();
    channel.OnPaySuccessCallback.Add(SDKManager::OnPaySuccessDel::Of<&StoreManager_SDK::OnPaySuccess>(this));
    channel.OnPayFailedCallback.Add(SDKManager::OnPayFailedDel::Of<&StoreManager_SDK::OnPayFailed>(this));
    channel.OnPayCancelCallback.Add(SDKManager::OnPayCancelDel::Of<&StoreManager_SDK::OnPayCancel>(this));
}

void StoreManager_SDK::OnDestroy() {
    HOOK(this);
    IStoreManager::OnDestroy();
    if (!SDKManager::hasInstance()) return;
    auto channel = SDKManager::Instance();
    channel->OnPaySuccessCallback.RemoveOwner(this);
    channel->OnPayFailedCallback.RemoveOwner(this);
    channel->OnPayCancelCallback.RemoveOwner(this);
}

void StoreManager_SDK::LoadStore() { HOOK(this); }

bool StoreManager_SDK::IsBillingSupported() const {
    HOOK_RETURN(this);
    return SDKManager::Instance()->IsBillingSupported();
}

void StoreManager_SDK::PurchaseProduct(const std::string& productID, const Value& extra) {
    HOOK(this, productID, extra);
    SDKManager::Instance()->Charge(productID, extra);
}

void StoreManager_SDK::OnPaySuccess(const std::string& productID, const Value& extra) {
    HOOK(this, productID, extra);
    HandlePurchaseProductSucceeded(
        engine::New<ValidatingProduct>({.CurrencyCode = "RMB", .productId = productID, .Extra = extra}));
}

void StoreManager_SDK::OnPayFailed(int Errorcode, const std::string& reason) {
    HOOK(this, Errorcode, reason);
    HandlePurchaseProductFailed(Errorcode, reason);
}

void StoreManager_SDK::OnPayCancel(const std::string& productID, const Value& extra) {
    HOOK(this, productID, extra);
    HandlePurchaseProductFailed(Cancelled, "Canel");
}
