// The channel of the Korean and Japanese editions. The platform vouches for the player; the web API takes its member id
// and token and answers with the token that the game server accepts.
#pragma once
#include "engine/io/Json.h"
#include "game/platform/channels/SDKHandler.h"

namespace TolvanEngine::Net {
class HttpRequest;
}

class SDKHandler_GamePot : public SDKHandler {
public:
    struct PurchaseUniqueId { // travels with a purchase, and comes back with its record
        int rechargeID = 0;
        std::string platform, version, country;
        using Wire = engine::Named<&PurchaseUniqueId::rechargeID, &PurchaseUniqueId::platform,
                                   &PurchaseUniqueId::version, &PurchaseUniqueId::country>;
    };

    std::string Uid() const override;
    std::string DefaultNickName() const override;
    std::string CurrencyName() const override;
    bool isHasSDKExitUI() const override;
    bool IsBillingSupported() const override;
    bool isShowTips() const override;
    bool isWaitServer() const override;
    bool isShowAgree() const override;
    int Retail() const override;

    void Init() override;
    void Destroy() override;

    void Login() override;
    static void GamePotLogin(); // as last time, or else with the provider that the player has picked
    void OnResponseGamePotSDKLogin(Ptr<TolvanEngine::Net::HttpRequest> request);
    void OnGameLoginSuccess(bool isRegister) override;
    void OnEnterGame() override;
    void LogOut(bool changeAccount) override;

    void Charge(const std::string& productID, const Value& extra) override;
    void ShowUserCenter() override;
    void ShowNotice() override;
    void ShowAgree() override;

    void OnCreateRole() override;
    void OnUpdateRoleInfo() override;
    void ReConnect() override;
    void ShowCharge(bool show) override;
    void OnUpgradeGuest() override;
    void ShowExitDialog() override;
    void ShowCommunity();
    void OnPurchaseComplete(Ptr<ValidatingProduct> product) override;

    bool m_isShowTips = true, m_isWaitServer = true;
};
