// Purchases for real money: the question before one, prices, and how much a player may spend at their age.
#include "engine/base/Strings.h"
#include "engine/io/Device.h"
#include "engine/service/PaidOrders.h"
#include "game/config/rows/ShopRows.h"
#include "game/data/DataCenter.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/data/UserInfo.h"
#include "game/facade/CommonWords.h"
#include "game/facade/Crystals.h"
#include "game/facade/NotifyConst.h"
#include "game/facade/Tol.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/net/wire/ErrorCode.h"
#include "game/platform/GameSetting.h"
#include "game/platform/channels/SDKManager.h"
#include "game/platform/stores/StoreManager.h"

#include <algorithm>

using Tolvan::W5::Common::ErrorCode;

static constexpr int BuyFor = 80260016, NoWePay = 80150076,
                     GetMoreCrystals = 80320028; // words
static constexpr int UsualButton = 0, NoButton = -1;

static Ref<IStoreManager> Store() { return StoreManager::hasInstance() ? StoreManager::Instance()->Store() : nullptr; }

void Tol::StoreLoadProductList() {
    HOOK();
    DataCenter::Instance()->RefreshRechargeList();
    OrderedSet<std::string> products;
    if (auto rows = inst().GetExcelDic<RechargeData>())
        for (auto& [id, row] : *rows)
            if (VersionOpen(row->versionOpen)) products.insert(TolvanExtensions::ProductIdentifier(*row));
    const std::vector<std::string> productIds(products.begin(), products.end());
    engine::LogInfo("productIds :{0}", engine::Join(productIds, ","));
    if (auto store = Store()) store->LoadProductList(productIds);
}

// ---- buying

void Tol::Charge(Ptr<RechargeData> recharge) {
    HOOK(this, recharge);
    if (!Store()->IsBillingSupported()) return ChargeError();
    // The server doesn't know of a paid order yet, so the shop may still offer what the player has just bought.
    if (engine::PaidOrders::AnyLeft()) return TipsText(words::PurchaseOnItsWay);
    if (Store()->HasValidatingItem()) {
        auto validate = [] {
            inst().Notify(NotifyConst::SHOW_CHARGE_START);
            if (Store()->HasValidatingItem()) Store()->ValidatingTransactions(nullptr);
        };
        return TipsText(words::PurchaseOnItsWay, UsualButton, validate, NoButton);
    }
    auto buy = [recharge] {
        inst().Notify(NotifyConst::SHOW_CHARGE_START);
        Store()->PurchaseProduct(TolvanExtensions::ProductIdentifier(*recharge), recharge);
    };
    TipsText(BuyFor, UsualButton, buy, UsualButton, 0, {GetRechargeLocalizedPrice(recharge->id), ""});
}

void Tol::PurchaseProduct(const std::string& productID, const Value& extra) {
    HOOK(this, productID, extra);
    Notify(NotifyConst::SHOW_CHARGE_START);
    engine::LogInfo("Charge productID : {0}", productID);
    if (Store()->HasValidatingItem())
        Store()->ValidatingTransactions(nullptr);
    else
        Store()->PurchaseProduct(productID, extra);
}

void Tol::ChargeError() {
    HOOK(this);
    const std::string_view store = Store()->Class().name;
    const bool byWePay = store == "StoreManager_WePay" || (store == "StoreManager_ChinaPay" &&
                                                           GamePlayerInfomation::ChinaPayType() == ChinaPayType::WePay);
    TipsText(byWePay ? NoWePay : words::NoPayment);
}

bool SellsCrystals() {
    const auto offers = Tol::inst().dataManager.TryGetAll<RechargeData>();
    return !offers ||
           std::ranges::any_of(*offers, [](auto& offer) { return Tol::VersionOpen(offer.second->versionOpen); });
}

void AskForCrystals(Action<> toShop) {
    Tol& tol = Tol::inst();
    if (SellsCrystals())
        tol.TipsText(GetMoreCrystals, UsualButton, toShop, UsualButton);
    else
        tol.TipsText(ErrorCode::LackCrystals);
}

// ---- prices

float Tol::GetRechargePrice(int rechargeID) {
    HOOK_RETURN(rechargeID);
    auto& row = inst().GetExcelData<RechargeData>(rechargeID);
    return row ? row->rice : 0;
}

std::string Tol::GetRechargeLocalizedPrice(int rechargeID) {
    HOOK_RETURN(rechargeID);
    const RechargeData& row = *inst().GetExcelData<RechargeData>(rechargeID);
    return GetLocalizedPrice(rechargeID, TolvanExtensions::ProductIdentifier(row),
                             row.describe1Id ? row.Describe1ByWord() : "");
}

std::string Tol::GetLocalizedPrice(int rechargeID, const std::string& productID, const std::string& fallback) {
    HOOK_RETURN(rechargeID, productID, fallback);
    std::string price;
    if (auto store = Store(); store && store->IsLocalizedPrice() && store->GetProductLocalizedPrice(productID, price))
        return price;
    return GetRMBLocalizedPrice(rechargeID, price) ? price : fallback;
}

bool Tol::GetRMBLocalizedPrice(int rechargeID, std::string& price) {
    HOOK_RETURN(rechargeID, engine::hook::Out(price));
    auto& row = inst().GetExcelData<RechargeData>(rechargeID);
    price = row ? Format("{0}{1}", BuildRetailConfirm(BuildRetail::Korea) ? "₩" : "￥", row->rice) : "";
    return bool(row);
}

Ptr<ValidatingProduct> Tol::GetProductFormRechargeData(int rechargeID) {
    HOOK_RETURN(rechargeID);
    auto& row = inst().GetExcelData<RechargeData>(rechargeID);
    return engine::New<ValidatingProduct>({.Price = GetRechargePrice(rechargeID),
                                           .CurrencyCode = "RMB",
                                           .DisplayName = row ? row->NameByWord() : "",
                                           .Description = row ? row->DescribeByWord() : "",
                                           .productId = std::to_string(rechargeID)});
}

// ---- limits

bool Tol::GetRechargeLimit() {
    HOOK_RETURN(this);
    const int age = DataCenter::Instance()->User->Age;
    engine::LogInfo("GetRechargeLimit UserInfo Age: {0}", age);
    RechargeLimit = nullptr;
    AllRechargeLimits.clear();
    if (auto rows = GetExcelDic<RechargelimitData>())
        for (auto& [id, row] : *rows)
            if (VersionOpen(row->channel)) AllRechargeLimits.push_back(row);
    std::ranges::stable_sort(AllRechargeLimits, {}, [](auto& row) { return row->age1; });

    auto fits = [age](auto& row) { return row->age1 <= age && age <= row->age2; };
    const auto candidates = std::ranges::count_if(AllRechargeLimits, fits);
    if (candidates == 1) RechargeLimit = *std::ranges::find_if(AllRechargeLimits, fits);
    if (candidates > 1)
        engine::LogError("重置购买限制 年龄 配置错误 超过1个配置项 Retail: {0} 年龄: {1}",
                         SDKManager::Internal_Retail(), age);
    return candidates == 1;
}

std::string Tol::GetPlatform() {
    HOOK_RETURN();
    return "google";
}

std::string Tol::GetCountryName() {
    HOOK_RETURN();
    return engine::ThisDevice().region;
}
