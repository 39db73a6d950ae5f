// The stores that work without a channel. Each gets an order from the web API, passes it to a plug-in, and reports the
// plug-in's answer. A product's identifier is the id of its recharge row.
#pragma once
#include "game/facade/Tol.h"
#include "game/net/web/ServerConst.h"
#include "game/platform/stores/PayBridges.h"
#include "game/platform/stores/TablePriceStore.h"

struct Response_CreatePayOrder;

class OrderStore : public IStoreManager {
public:
    using WebRequest = Ptr<TolvanEngine::Net::HttpRequest>;

    void OnDestroy() override;

    int m_ProductID = 0; // of the last purchase

protected:
    virtual const char* PayType() const = 0;
    void Order(const std::string& productID);
    void ListenForOrders(Tol::OnHttpRequestFinish callback);
    template <class Reply> bool Read(const WebRequest& request, Reply& reply); // false if it can't, after reporting why
    // True if the reply is an order of this store. A failure is reported here.
    bool IsMine(const Response_CreatePayOrder& reply, const char* refused, const char* noType);

private:
    Tol::OnHttpRequestFinish onOrder_;
};

class StoreManager_AliPay : public TablePriceStore<StoreManager_AliPay, OrderStore> {
public:
    void LoadStore() override;
    void PurchaseProduct(const std::string& productID, const Value& extra) override;
    void OnResponseCreateAliPayOrder(WebRequest request);
    void OnAliPayPurchaseSuccess(AliPayManager::ResultStatus status, const std::string& message);
    void OnAliPayPurchaseFailed(AliPayManager::ResultStatus status, const std::string& message);
    void OnCreate() override;
    void OnDestroy() override;

    std::string m_AliPayOrderInfo;

private:
    const char* PayType() const override { return ServerConst::API_MARK_AliPay; }
};

class StoreManager_WePay : public TablePriceStore<StoreManager_WePay, OrderStore> {
public:
    bool IsBillingSupported() const override;
    void LoadStore() override;
    void PurchaseProduct(const std::string& productID, const Value& extra) override;
    void OnResponseCreateWePayOrder(WebRequest request);
    void OnWePayPurchaseSuccess(WePayManager::ErrCode status, const std::string& message);
    void OnWePayPurchaseFailed(WePayManager::ErrCode status, const std::string& message);
    void OnCreate() override;
    void OnDestroy() override;

private:
    const char* PayType() const override { return ServerConst::API_MARK_WePay; }
};

class StoreManager_BiliBili : public TablePriceStore<StoreManager_BiliBili, OrderStore> {
public:
    void PurchaseProduct(const std::string& productID, const Value& extra) override;
    void OnResponseCreateBiliPayOrder(WebRequest request);
    void OnBliPayPurchaseSuccess(int code, const std::string& message);
    void OnBliPayPurchaseFailed(int code, const std::string& message);
    void OnCreate() override;
    void OnDestroy() override;

private:
    const char* PayType() const override { return ServerConst::API_MARK_BliPay; }
};
