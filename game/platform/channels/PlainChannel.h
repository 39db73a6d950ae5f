// The defaults of the handlers for the other editions, whose channels have no use for most of these calls. It is a
// template so that scripts can replace these methods for one handler, under the name of `Self`.
#pragma once
#include "game/platform/channels/SDKHandler_Web.h"
#include "game/platform/channels/SDKManager.h"
#include "game/platform/login/LoginManager.h"
#include "game/platform/login/WebViewUIShow.h"
#include "game/platform/stores/ValidatingProduct.h"

template <class Self> class PlainChannel : public SDKHandler_Web {
public:
    // ---- about itself

    std::string Uid() const override {
        HOOK_RETURN(this);
        return LoginManager::Instance()->UserInfo->Uid;
    }

    std::string DefaultNickName() const override {
        HOOK_RETURN(this);
        return LoginManager::Instance()->UserInfo->UserName;
    }

    std::string CurrencyName() const override {
        HOOK_RETURN(this);
        return "RMB";
    }

    bool isHasSDKExitUI() const override {
        HOOK_RETURN(this);
        return false;
    }

    bool IsBillingSupported() const override {
        HOOK_RETURN(this);
        return true;
    }

    bool isShowTips() const override {
        HOOK_RETURN(this);
        return m_isShowTips;
    }

    bool isWaitServer() const override {
        HOOK_RETURN(this);
        return m_isWaitServer;
    }

    bool isShowAgree() const override {
        HOOK_RETURN(this);
        return false;
    }

    int Retail() const override {
        HOOK_RETURN(this);
        return SDKManager::Internal_Retail();
    }

    // ---- what it does

    void Destroy() override {
        HOOK(this);
        StopListening();
    }

    void OnGameLoginSuccess(bool isRegister) override {
        HOOK(this, isRegister);
        if (isRegister) OnCreateRole();
    }

    void ShowNotice() override {
        HOOK(this);
        WebViewUIShow::ShowNoticeWeb(true);
    }

    // ---- nothing, unless a handler overrides it

    void ShowUserCenter() override { HOOK(this); }
    void OnCreateRole() override { HOOK(this); }
    void OnEnterGame() override { HOOK(this); }
    void OnUpdateRoleInfo() override { HOOK(this); }
    void ShowCharge(bool show) override { HOOK(this, show); }
    void ReConnect() override { HOOK(this); }
    void OnUpgradeGuest() override { HOOK(this); }
    void ShowExitDialog() override { HOOK(this); }
    void ShowAgree() override { HOOK(this); }
    virtual void ShowCommunity() { HOOK(this); }
    void OnPurchaseComplete(Ptr<ValidatingProduct> product) override { HOOK(this, product); }
};
