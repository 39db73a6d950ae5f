// All answers that the publishing platform can give, and their records.
#pragma once
#include "engine/service/Channel.h"

namespace NCommon {
ENUMERATION(LoginType, int, NONE, GOOGLE, FACEBOOK, NAVER, APPLE, GUEST);
}

struct NError {
    int code = 0;
    std::string message;
};
struct NPushInfo {
    bool enable = false, night = false;
};
using NAppStatus = std::string; // JSON
using NUserInfo = engine::ChannelMember;
using NPurchaseInfo = engine::ChannelPurchase;
using NAgreeResultInfo = engine::TermsAnswer;

class IGamePot {
public:
    virtual ~IGamePot() = default;

    // ---- news from the platform
    virtual void onAppClose() = 0;
    virtual void onNeedUpdate(const NAppStatus& status) = 0;
    virtual void onMainternance(const NAppStatus& status) = 0;

    // ---- the account
    virtual void onLoginCancel() = 0;
    virtual void onLoginSuccess(const NUserInfo& userInfo) = 0;
    virtual void onLoginFailure(const NError& error) = 0;
    virtual void onDeleteMemberSuccess() = 0;
    virtual void onDeleteMemberFailure(const NError& error) = 0;
    virtual void onLogoutSuccess() = 0;
    virtual void onLogoutFailure(const NError& error) = 0;

    // ---- the shop
    virtual void onCouponSuccess() = 0;
    virtual void onCouponFailure(const NError& error) = 0;
    virtual void onPurchaseSuccess(const NPurchaseInfo& purchaseInfo) = 0;
    virtual void onPurchaseFailure(const NError& error) = 0;
    virtual void onPurchaseCancel() = 0;

    // ---- links to other accounts
    virtual void onCreateLinkingSuccess(const NUserInfo& userInfo) = 0;
    virtual void onCreateLinkingFailure(const NError& error) = 0;
    virtual void onCreateLinkingCancel() = 0;
    virtual void onDeleteLinkingSuccess() = 0;
    virtual void onDeleteLinkingFailure(const NError& error) = 0;

    // ---- push messages
    virtual void onPushSuccess() = 0;
    virtual void onPushFailure(const NError& error) = 0;
    virtual void onPushNightSuccess() = 0;
    virtual void onPushNightFailure(const NError& error) = 0;
    virtual void onPushAdSuccess() = 0;
    virtual void onPushAdFailure(const NError& error) = 0;
    virtual void onPushStatusSuccess() = 0;
    virtual void onPushStatusFailure(const NError& error) = 0;

    // ---- the terms, links that lead into the game, achievements
    virtual void onAgreeDialogSuccess(const NAgreeResultInfo& info) = 0;
    virtual void onAgreeDialogFailure(const NError& error) = 0;
    virtual void onReceiveScheme(const std::string& scheme) = 0;
    virtual void onLoadAchievementSuccess(const std::vector<std::string>& list) = 0;
    virtual void onLoadAchievementFailure(const NError& error) = 0;
    virtual void onLoadAchievementCancel() = 0;
};
