// The interface to the channel through which an edition's players log in and pay. Only `SDKManager` calls it. A login
// ends in `LoginManager`, a payment in one of the manager's three pay callbacks.
#pragma once
#include "game/Common.h"

struct ValidatingProduct;

class SDKHandler : public engine::Object {
public:
    virtual std::string Uid() const = 0; // the channel's id for the player
    virtual std::string DefaultNickName() const = 0;
    virtual std::string CurrencyName() const = 0;
    virtual bool isHasSDKExitUI() const = 0; // the channel itself asks before the game exits
    virtual bool IsBillingSupported() const = 0;
    virtual bool isShowTips() const = 0;   // a failed purchase is explained to the player
    virtual bool isWaitServer() const = 0; // a purchase isn't over until the game server has confirmed it
    virtual bool isShowAgree() const = 0;  // the terms come before the login
    virtual int Retail() const = 0;        // the web API's number for this channel

    virtual void Init() = 0;
    virtual void Destroy() = 0;
    virtual void Login() = 0;
    virtual void LogOut(bool changeAccount) = 0;
    virtual void ShowUserCenter() = 0;
    virtual void OnGameLoginSuccess(bool isRegister) = 0;
    virtual void OnCreateRole() = 0;
    virtual void OnEnterGame() = 0;
    virtual void OnUpdateRoleInfo() = 0;
    virtual void Charge(const std::string& productID, const Value& extra) = 0; // `extra` is the recharge row, or null
    virtual void ShowCharge(bool show) = 0;
    virtual void ReConnect() = 0;
    virtual void OnUpgradeGuest() = 0;
    virtual void ShowNotice() = 0;
    virtual void ShowExitDialog() = 0;
    virtual void ShowAgree() = 0;
    virtual void OnPurchaseComplete(Ptr<ValidatingProduct> product) = 0;
};
