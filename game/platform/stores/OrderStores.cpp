#include "game/platform/stores/OrderStores.h"

#include "engine/base/Strings.h"
#include "engine/io/Json.h"
#include "game/framework/core/MadeSingleton.h"
#include "game/net/web/HttpRequest.h"
#include "game/net/web/ProtocolGame_HttpRequest.h"
#include "game/net/web/Responses.h"
#include "game/net/web/ServerConst.h"
#include "game/platform/channels/BiliSDKManager.h"
#include "game/platform/stores/PayFailure.h"

CLASS(OrderStore, Base<IStoreManager>, Member<&OrderStore::m_ProductID>);
CLASS(StoreManager_AliPay, Base<OrderStore>);
CLASS(StoreManager_WePay, Base<OrderStore>);
CLASS(StoreManager_BiliBili, Base<OrderStore>);

// ---- orders

void OrderStore::Order(const std::string& productID) {
    m_ProductID = engine::ToInt(productID);
    ProtocolGame_HttpRequest::V3_POST_Order_Create(m_ProductID, PayType());
}

void OrderStore::ListenForOrders(Tol::OnHttpRequestFinish callback) {
    onOrder_ = std::move(callback);
    Tol::inst().RegisterHttpCallBack(ServerConst::API_Pay, onOrder_);
}

void OrderStore::OnDestroy() {
    HOOK(this);
    IStoreManager::OnDestroy();
    Tol::inst().UnRegisterHttpCallBack(ServerConst::API_Pay, onOrder_);
}

template <class Reply> bool OrderStore::Read(const WebRequest& request, Reply& reply) {
    if (request->isError()) {
        HandlePurchaseProductFailed(PayFailure::NotStarted, request->error());
        return false;
    }
    if (engine::FromJson(request->text(), reply)) return true;
    HandlePurchaseProductFailed(PayFailure::Unreadable, PayFailure::NoJson);
    return false;
}

bool OrderStore::IsMine(const Response_CreatePayOrder& reply, const char* refused, const char* noType) {
    if (reply.Status != 0)
        HandlePurchaseProductFailed(reply.Status, refused + std::to_string(reply.Status));
    else if (reply.m.empty())
        HandlePurchaseProductFailed(PayFailure::Unreadable, noType);
    return reply.Status == 0 && reply.m == PayType();
}

// The rest of an order is signed, and stays out of the log.
static void LogOrder(int status, int product) { engine::LogInfo("Order Status: {0} product: {1}", status, product); }

template <class Bridge, auto Success, auto Failure, class Store> static void Connect(Store& store) {
    Bridge& bridge = MadeSingleton<Bridge>();
    bridge.GetTransform().SetParent(&store.GetTransform(), false);
    bridge.ActionOnPurchaseSuccess.Add(
        {&store, [&store](auto status, const std::string& text) { (store.*Success)(status, text); }});
    bridge.ActionOnPurchaseFailed.Add(
        {&store, [&store](auto status, const std::string& text) { (store.*Failure)(status, text); }});
}

template <class Bridge> static void Disconnect(OrderStore& store) {
    if (!Bridge::hasInstance()) return;
    Bridge::Instance()->ActionOnPurchaseSuccess.RemoveOwner(&store);
    Bridge::Instance()->ActionOnPurchaseFailed.RemoveOwner(&store);
}

// ---- with an order as one text

void StoreManager_AliPay::OnCreate() {
    HOOK(this);
    using Me = StoreManager_AliPay;
    IStoreManager::OnCreate();
    ListenForOrders(Tol::OnHttpRequestFinish::Of<&Me::OnResponseCreateAliPayOrder>(this));
    Connect<AliPayManager, &Me::OnAliPayPurchaseSuccess, &Me::OnAliPayPurchaseFailed>(*this);
}

void StoreManager_AliPay::OnDestroy() {
    HOOK(this);
    OrderStore::OnDestroy();
    Disconnect<AliPayManager>(*this);
}

void StoreManager_AliPay::LoadStore() {
    HOOK(this);
    MadeSingleton<AliPayManager>();
}

void StoreManager_AliPay::PurchaseProduct(const std::string& productID, const Value& extra) {
    HOOK(this, productID, extra);
    Order(productID);
}

void StoreManager_AliPay::OnResponseCreateAliPayOrder(WebRequest request) {
    HOOK(this, request);
    Response_CreatePayOrder reply;
    if (!Read(request, reply)) return;
    LogOrder(reply.Status, m_ProductID);
    if (!IsMine(reply, "Ali Errocode : ", "storemanger alipay response m is null")) return;
    if (reply.AliData.empty())
        return HandlePurchaseProductFailed(PayFailure::Unreadable, "storemanger alipay response AliData is null");
    m_AliPayOrderInfo = reply.AliData;
    MadeSingleton<AliPayManager>().Purchase(m_AliPayOrderInfo);
}

void StoreManager_AliPay::OnAliPayPurchaseSuccess(AliPayManager::ResultStatus status, const std::string& message) {
    HOOK(this, status, message);
    const Product product = Tol::GetProductFormRechargeData(m_ProductID);
    product->receipt = m_AliPayOrderInfo;
    HandlePurchaseProductSucceeded(product);
}

void StoreManager_AliPay::OnAliPayPurchaseFailed(AliPayManager::ResultStatus status, const std::string& message) {
    HOOK(this, status, message);
    HandlePurchaseProductFailed(int(status), message);
}

// ---- with a prepaid order

void StoreManager_WePay::OnCreate() {
    HOOK(this);
    using Me = StoreManager_WePay;
    IStoreManager::OnCreate();
    ListenForOrders(Tol::OnHttpRequestFinish::Of<&Me::OnResponseCreateWePayOrder>(this));
    Connect<WePayManager, &Me::OnWePayPurchaseSuccess, &Me::OnWePayPurchaseFailed>(*this);
}

void StoreManager_WePay::OnDestroy() {
    HOOK(this);
    OrderStore::OnDestroy();
    Disconnect<WePayManager>(*this);
}

bool StoreManager_WePay::IsBillingSupported() const {
    HOOK_RETURN(this);
    return MadeSingleton<WePayManager>().isPaySupported();
}

void StoreManager_WePay::LoadStore() {
    HOOK(this);
    MadeSingleton<WePayManager>();
}

void StoreManager_WePay::PurchaseProduct(const std::string& productID, const Value& extra) {
    HOOK(this, productID, extra);
    Order(productID);
}

void StoreManager_WePay::OnResponseCreateWePayOrder(WebRequest request) {
    HOOK(this, request);
    Response_CreatePayOrder reply;
    if (!Read(request, reply) || !IsMine(reply, "WePay Errocode : ", "response m is null")) return;
    const WeInfo& order = reply.WeiXinData;
    if (order.prepayId.empty())
        return HandlePurchaseProductFailed(PayFailure::Unreadable, "response WeiXinData is null");
    MadeSingleton<WePayManager>().Purchase(order.appId, order.partnerId, order.prepayId, order.package, order.nonceStr,
                                           order.timeStamp, order.sign);
}

void StoreManager_WePay::OnWePayPurchaseSuccess(WePayManager::ErrCode status, const std::string& message) {
    HOOK(this, status, message);
    HandlePurchaseProductSucceeded(Tol::GetProductFormRechargeData(m_ProductID));
}

void StoreManager_WePay::OnWePayPurchaseFailed(WePayManager::ErrCode status, const std::string& message) {
    HOOK(this, status, message);
    HandlePurchaseProductFailed(int(status), message);
}

// ---- through the games portal

void StoreManager_BiliBili::OnCreate() {
    HOOK(this);
    using Me = StoreManager_BiliBili;
    IStoreManager::OnCreate();
    ListenForOrders(Tol::OnHttpRequestFinish::Of<&Me::OnResponseCreateBiliPayOrder>(this));
    Connect<BiliSDKManager, &Me::OnBliPayPurchaseSuccess, &Me::OnBliPayPurchaseFailed>(*this);
}

void StoreManager_BiliBili::OnDestroy() {
    HOOK(this);
    OrderStore::OnDestroy();
    Disconnect<BiliSDKManager>(*this);
}

void StoreManager_BiliBili::PurchaseProduct(const std::string& productID, const Value& extra) {
    HOOK(this, productID, extra);
    Order(productID);
}

void StoreManager_BiliBili::OnResponseCreateBiliPayOrder(WebRequest request) {
    HOOK(this, request);
    Response_CreateBiliPayOrder order;
    if (!Read(request, order)) return;
    LogOrder(order.status, m_ProductID);
    if (order.status != 0)
        return HandlePurchaseProductFailed(order.status, "Ali Errocode : " + std::to_string(order.status));
    if (order.out_trade_no.empty())
        return HandlePurchaseProductFailed(PayFailure::Unreadable, "response out_trade_no is null");
    MadeSingleton<BiliSDKManager>().Purchase(order.uid, order.server_id, order.total_fee, order.game_money,
                                             order.out_trade_no, order.subject, order.body, order.extension_info,
                                             order.notify_url, order.order_sign);
}

void StoreManager_BiliBili::OnBliPayPurchaseSuccess(int code, const std::string& message) {
    HOOK(this, code, message);
    HandlePurchaseProductSucceeded(Tol::GetProductFormRechargeData(m_ProductID));
}

// The portal's own failures are records in JSON, whose message is the reason.
void StoreManager_BiliBili::OnBliPayPurchaseFailed(int code, const std::string& message) {
    HOOK(this, code, message);
    std::string reason = message;
    engine::ParseJson(message, [&](const engine::JsonValue& record) {
        if (auto* text = engine::JsonMember(record, "message")) engine::ReadJson(*text, reason);
    });
    HandlePurchaseProductFailed(code, reason);
}
