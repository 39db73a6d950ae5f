// The channel of the Korean and Japanese editions. The platform confirms who the player is; the web API exchanges its
// member id and token for the token that the game server accepts.
#pragma once
#include "engine/io/Json.h"
#include "game/platform/channels/PlainChannel.h"

class SDKHandler_GamePot : public PlainChannel<SDKHandler_GamePot> {
public:
    struct PurchaseUniqueId { // sent with a purchase, and returned in its record
        int rechargeID = 0;
        std::string platform, version, country;
        using Wire = MEMBERS(PurchaseUniqueId, rechargeID, platform, version, country);
    };

    std::string Uid() const override;
    std::string DefaultNickName() const override;
    bool isShowAgree() const override;

    void Init() override;
    void Login() override;
    static void GamePotLogin(); // the same way as last time, or with the provider that the player has picked
    void OnResponseGamePotSDKLogin(WebRequest request);
    void OnEnterGame() override;
    void LogOut(bool changeAccount) override;

    void Charge(const std::string& productID, const Value& extra) override;
    void ShowUserCenter() override;
    void ShowNotice() override;
    void ShowAgree() override;
};
