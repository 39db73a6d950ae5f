// The bridge to the edition's channel: it owns the one `SDKHandler` and forwards everything to it. Nothing else talks
// to a channel. It also starts the other outside services, and knows whether the player is waiting for one.
#pragma once
#include "game/framework/core/SingletonBehaviour.h"
#include "game/platform/channels/SDKHandler.h"
#include "game/platform/login/LoginUserInfo.h"

class SDKManager : public SingletonBehaviour<SDKManager> {
public:
    using OnPaySuccessDel = Action<std::string, Value>; // the product, and the channel's record of the purchase
    using OnPayFailedDel = Action<int, std::string>;    // the code and the reason
    using OnPayCancelDel = Action<std::string, Value>;

    // ---- what the handler says
    bool IsBillingSupported() const;
    std::string Uid() const;
    std::string DefaultNickName() const;
    std::string CurrencyName() const;
    bool isHasSDKExitUI() const;
    bool isShowTips() const;
    bool isWaitServer() const;
    bool isShowAgree() const;
    int Retail() const;
    static int Internal_Retail(); // the build's own number, even if the handler has another

    // ---- what the handler does
    void Login();
    void LogOut(bool changeAccount);
    void Charge(const std::string& productID, const Value& extra);
    void ShowCharge(bool show);
    void ShowAgree();
    void UpgradeGuest();
    void OnEnterGame();
    void OnUpdateRoleInfo();
    void ShowUserCenter();
    void ShowNotice();
    void ShowExitDialog();
    void OnLoginSuccess(bool isRegister);
    void OnPurchaseComplete(Ptr<ValidatingProduct> product);
    void ReConnect(); // reconnects to the game server first

    // ---- outside accounts linked to this player
    bool isLink(::SDKLoginType type) const;
    void Link(::SDKLoginType type);
    void UnLink(::SDKLoginType type);                                 // for scripts to replace
    static ::SDKLoginType GetSDKLoginType(const std::string& method); // from a web API reply

    bool isLoading() const; // an outside call is running, and the wait panel is shown
    void SetLoading(bool _isLoading);
    std::string advertisingIdentifier() const;
    void AdvertisingIdentifierAsyncCallback(const std::string& advertisingId, bool trackingEnabled,
                                            const std::string& error);

    void InitSDK();
    void OnCreate() override;
    void OnDestroy() override;

    std::shared_ptr<SDKHandler> m_Handler;
    ::SDKLoginType SDKLoginType{}; // what the player has picked
    Signal<std::string, Value> OnPaySuccessCallback, OnPayCancelCallback;
    Signal<int, std::string> OnPayFailedCallback;
    std::string m_advertisingIdentifier;

private:
    bool loading_ = false;
};
