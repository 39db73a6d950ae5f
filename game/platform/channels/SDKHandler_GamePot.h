// The channel of the Korean and Japanese editions. The platform vouches for the player; the web API takes its member id
// and token and answers with the token that the game server accepts.
#pragma once
#include "engine/io/Json.h"
#include "game/platform/channels/PlainChannel.h"

class SDKHandler_GamePot : public PlainChannel<SDKHandler_GamePot> {
public:
    struct PurchaseUniqueId { // travels with a purchase, and comes back with its record
        int rechargeID = 0;
        std::string platform, version, country;
        using Wire = MEMBERS(PurchaseUniqueId, rechargeID, platform, version, country);
    };

    std::string Uid() const override;
    std::string DefaultNickName() const override;
    bool isShowAgree() const override;

    void Init() override;
    void Login() override;
    static void GamePotLogin(); // as last time, or else with the provider that the player has picked
    void OnResponseGamePotSDKLogin(WebRequest request);
    void OnEnterGame() override;
    void LogOut(bool changeAccount) override;

    void Charge(const std::string& productID, const Value& extra) override;
    void ShowUserCenter() override;
    void ShowNotice() override;
    void ShowAgree() override;
};
