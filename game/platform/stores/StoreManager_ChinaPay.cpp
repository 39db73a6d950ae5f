// Holds a store for each of the two wallets, and passes every call to the one that the player has chosen.
#include "game/data/GamePlayerInfomation.h"
#include "game/platform/stores/OrderStores.h"
#include "game/platform/stores/StoreManager.h"

class StoreManager_ChinaPay : public TablePriceStore<StoreManager_ChinaPay> {
public:
    static ChinaPayType PayType() {
        HOOK_RETURN();
        return GamePlayerInfomation::ChinaPayType();
    }

    void OnCreate() override {
        HOOK(this);
        AliPayManager = StoreManager::Instance()->MakeIStore<StoreManager_AliPay>();
        WePayManager = StoreManager::Instance()->MakeIStore<StoreManager_WePay>();
        for (auto& child : {AliPayManager, WePayManager}) {
            child->OnPurchaseProductFailed.Add(
                Action<int, std::string>::Of<&StoreManager_ChinaPay::_OnPurchaseProductFailed>(this));
            child->OnPurchaseProductSucceeded.Add(
                Action<Product>::Of<&StoreManager_ChinaPay::_OnPurchaseProductSucceeded>(this));
        }
        IStoreManager::OnCreate();
    }

    void OnDestroy() override {
        HOOK(this);
        for (auto& child : {AliPayManager, WePayManager}) {
            if (!child) continue;
            child->OnPurchaseProductFailed.RemoveOwner(this);
            child->OnPurchaseProductSucceeded.RemoveOwner(this);
            Destroy(&child->Owner());
        }
        IStoreManager::OnDestroy();
    }

    bool IsBillingSupported() const override {
        HOOK_RETURN(this);
        return Chosen() && Chosen()->IsBillingSupported();
    }

    void LoadStore() override {
        HOOK(this);
        AliPayManager->LoadStore();
        WePayManager->LoadStore();
    }

    void LoadProductList(const std::vector<std::string>& productIds) override {
        HOOK(this, productIds);
        if (Chosen()) Chosen()->LoadProductList(productIds);
    }

    void PurchaseProduct(const std::string& productID, const Value& extra) override {
        HOOK(this, productID, extra);
        if (Chosen()) Chosen()->PurchaseProduct(productID, extra);
    }

    void _OnPurchaseProductFailed(int code, const std::string& reason) {
        HOOK(this, code, reason);
        OnPurchaseProductFailed(code, reason);
    }

    void _OnPurchaseProductSucceeded(Product product) {
        HOOK(this, product);
        OnPurchaseProductSucceeded(product);
    }

    Ref<IStoreManager> AliPayManager, WePayManager;

private:
    Ref<IStoreManager> Chosen() const {
        return PayType() == ChinaPayType::AliPay  ? AliPayManager
               : PayType() == ChinaPayType::WePay ? WePayManager
                                                  : nullptr;
    }
};
CLASS(StoreManager_ChinaPay, Base<IStoreManager>);
