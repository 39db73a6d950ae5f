// Prices, limits, stores, and what is reported about a purchase.
#include "engine/service/StandIns.h"
#include "game/config/rows/ShopRows.h"
#include "game/platform/GameSetting.h"
#include "game/platform/channels/GamePotSDK.h"
#include "game/platform/channels/SDKManager.h"
#include "game/platform/stores/StoreManager.h"
#include "game/platform/stores/StoreManager_None.h"
#include "game/platform/stores/StoreManager_SDK.h"
#include "tests/game/ui/GameScreens.h"

namespace {

struct CheckingStore : StoreManager_SDK {
    using IStoreManager::HandlePurchaseValidating;
    void ValidatingTransactions(Product) override { ++asked; }
    int asked = 0;
};
CLASS(CheckingStore, Base<StoreManager_SDK>);

struct Stores : GameScreens {
    engine::LogCapture log;
    Stores() {
        Rows<RechargeData>(
            R"([{"id": 52000001, "GoogleProductId": "a", "rice": 6, "sdkEventId": 75000054, "versionOpen": "2002"},
            {"id": 52000002, "GoogleProductId": "a", "rice": 0.99, "versionOpen": "2002"},
            {"id": 52000003, "GoogleProductId": "b", "versionOpen": "7"}])");
    }
    template <class T> T& Use() {
        auto manager = StoreManager::Instance();
        return static_cast<T&>(*(manager->m_store = manager->MakeIStore<T>()));
    }
    std::string AsksToBuy() {
        tol.Charge(tol.GetExcelData<RechargeData>(52000002));
        game.Run(0.1f);
        return player.Text("lbl_content");
    }
};

TEST_F(Stores, PricesAndProductsComeFromTheTable) {
    EXPECT_EQ(AsksToBuy(), tol.Word(80260016, "￥0.99", ""));
    GameSetting::Instance()->retail_build = BuildRetail::Korea;
    EXPECT_EQ(Tol::GetRechargeLocalizedPrice(52000001), "₩6");
    EXPECT_EQ(Tol::GetLocalizedPrice(0, "a", "free"), "free");
    Tol::StoreLoadProductList();
    EXPECT_TRUE(log.Contains("productIds :a"));
    EXPECT_FALSE(log.Contains("productIds :a,"));
}

TEST_F(Stores, AScriptReplacesWhatTheyShareStoreByStore) {
    for (const char* store : {"SDK", "None", "AliPay", "WePay", "BiliBili", "ChinaPay"})
        for (const char* method : {"IsBillingSupported", "IsLocalizedPrice", "LoadProductList", "PurchaseProduct"})
            EXPECT_TRUE(engine::hook::Exists(Format("StoreManager_{0}::{1}", store, method))) << store << method;
    engine::hook::Replace("StoreManager_SDK::IsLocalizedPrice", [](auto&) { return Value(true); });
    EXPECT_TRUE(Use<StoreManager_SDK>().IsLocalizedPrice());
    EXPECT_FALSE(Use<StoreManager_None>().IsLocalizedPrice());
    engine::hook::RestoreAll();
}

TEST_F(Stores, AScriptReplacesWhatTheChannelsShareHandlerByHandler) {
    for (const char* handler : {"None", "Steam", "QuickSDK", "ZelShare", "GamePot"})
        for (const char* method : {"CurrencyName", "Destroy", "ShowNotice", "ShowCommunity", "OnPurchaseComplete"})
            EXPECT_TRUE(engine::hook::Exists(Format("SDKHandler_{0}::{1}", handler, method))) << handler << method;
}

TEST_F(Stores, NothingIsBoughtWithoutPaymentOrWhileAReceiptIsChecked) {
    Use<StoreManager_None>();
    EXPECT_EQ(AsksToBuy(), tol.Word(80150077));

    auto& store = Use<CheckingStore>();
    int completed = 0;
    store.OnValidatingComplete.Add([&](auto) { ++completed; });
    const auto product =
        engine::New<ValidatingProduct>({.transactionId = "secret", .receipt = "secret", .Extra = "secret"});
    EXPECT_EQ(product->ToString().find("secret"), std::string::npos);
    store.HandlePurchaseValidating(product);
    EXPECT_EQ(AsksToBuy(), tol.Word(80320015));
    player.Tap("btn_ok");
    tol.PurchaseProduct("a", {});
    EXPECT_EQ(store.asked, 2);
    EXPECT_FALSE(SDKManager::Instance()->isLoading());
    store.ValidatingComplete(product);
    store.ValidatingComplete(product);
    EXPECT_EQ(completed, 1);
    EXPECT_FALSE(store.HasValidatingItem());
}

TEST_F(Stores, ATransactionIsCheckedOnceAndAScriptCanLookItUp) {
    auto& store = Use<CheckingStore>();
    for (const char* id : {"first", "later"})
        store.HandlePurchaseValidating(engine::New<ValidatingProduct>({.productId = id, .transactionId = "7"}));
    EXPECT_EQ(store.ValidatingItems.size(), 1u);
    IStoreManager::Product found;
    ASSERT_TRUE(store.GetValidatingProduct("7", found));
    EXPECT_EQ(found->productId, "later");
    EXPECT_FALSE(store.GetValidatingProduct("8", found));
    EXPECT_FALSE(found);

    const auto& methods = engine::ClassOf<IStoreManager>().methods;
    const auto lookUp = std::ranges::find_if(methods, [](auto& one) { return one.name == "GetValidatingProduct"; });
    ASSERT_NE(lookUp, methods.end());
    const Value transaction[] = {&store, "7"}, unknown[] = {&store, "8"};
    EXPECT_TRUE(lookUp->callStatic(transaction));
    EXPECT_FALSE(lookUp->callStatic(unknown));
}

TEST_F(Stores, TheLimitIsThatOfThePlayersOneBand) {
    Rows<RechargelimitData>(R"([{"id": 53000001, "age1": 16, "age2": 20, "channel": "2002"},
        {"id": 53000002, "age2": 15, "channel": "2002"}, {"id": 53000003, "age1": 20, "age2": 30, "channel": "2002"},
        {"id": 53000004, "age2": 99, "channel": "7"}])");
    for (auto [age, chosen, row] :
         {std::tuple{15, true, 53000002}, {20, false, 0}, {16, true, 53000001}, {31, false, 0}}) {
        DataCenter::Instance()->User->Age = age;
        EXPECT_EQ(tol.GetRechargeLimit(), chosen) << age;
        EXPECT_EQ(tol.RechargeLimit ? tol.RechargeLimit->id : 0, row) << age;
    }
    EXPECT_EQ(tol.AllRechargeLimits.front()->id, 53000002);
}

TEST_F(Stores, OnlyWhatHasATokenIsReported) {
    auto bought = [](const char* price, const char* uniqueId) {
        GamePotSDK::Instance()->onPurchaseSuccess({.price = price, .currency = "JPY", .uniqueId = uniqueId});
    };
    for (int id : {75000002, 52000001, 52000002, 43000001, 5}) tol.Notify(NotifyConst::TRACK_EVENT, {id});
    tol.Notify(NotifyConst::TRACK_EVENT);
    bought("1.5", R"({"rechargeID":52000001})");
    bought("much", R"({"rechargeID":52000001})");
    bought("1.5", R"({"rechargeID":0})");
    game.Run(0.1f);
    std::string reported;
    for (auto& event : engine::StandInAttribution::Inst().events)
        reported += Format("{0} {1}{2};", event.token, event.revenue, event.currency);
    EXPECT_EQ(reported, "tolvan02 0;tolvan54 6KRW;tolvan54 1.5JPY;");
}

} // namespace
