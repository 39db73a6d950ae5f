// How the game reacts to the platform's answers. The texts here are Korean, and are translated for the player.
#include "game/platform/channels/GamePotSDK.h"

#include "engine/io/Preferences.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/facade/NotifyConst.h"
#include "game/facade/Tol.h"
#include "game/framework/utils/Utils.h"
#include "game/net/web/ProtocolGame_HttpRequest.h"
#include "game/platform/channels/SDKManager.h"
#include "game/platform/login/LoginManager.h"
#include "game/ui/kit/TipsTextPanelMono.h"
#include "game/ui/stack/GUIScreenManager.h"

static constexpr int ChoiceSaved = 80310209; // a word's id
static constexpr const char *Ok = "확인", *Withdrawal = "회원탈퇴", *LoggingOut = "로그아웃", *Coupon = "쿠폰",
                            *Payment = "결제", *Linking = "연동";

static void Tell(const char* title, const std::string& message, Action<> done = {}) {
    GamePotSDK::ShowCommonPopup(GamePotSDK::Translated(title), message, GamePotSDK::Translated(Ok), std::move(done));
}

// ---- news from the platform

void GamePotSDK::onAppClose() {
    HOOK(this);
    TolvanEngine::Utils::ApplicationUtils::ApplicationQuit();
}

void GamePotSDK::onNeedUpdate(const NAppStatus& status) {
    HOOK(this, status);
    engine::Channel::Inst().ShowStatus(status);
}

void GamePotSDK::onMainternance(const NAppStatus& status) {
    HOOK(this, status);
    engine::Channel::Inst().ShowStatus(status);
}

// ---- the account

void GamePotSDK::onLoginCancel() {
    HOOK(this);
    LoginManager::Instance()->HandleLoginFailed(Translated("로그인이 취소 되었습니다."), 0, true);
    SetLoading(false);
    Tol::inst().Notify(NotifyConst::Login_Refresh);
}

void GamePotSDK::onLoginSuccess(const NUserInfo& userInfo) {
    HOOK(this, userInfo);
    SetLoading(false);
    Tol::inst().Notify(NotifyConst::Login_Refresh);
    ProtocolGame_HttpRequest::V4_POST_Login(userInfo.id, userInfo.token, "");
}

void GamePotSDK::onLoginFailure(const NError& error) {
    HOOK(this, error);
    SetLoading(false);
    Tol::inst().Notify(NotifyConst::Login_Refresh);
    engine::LogInfo("GamePot onLoginFailure: {0} message: {1}", error.code, error.message);
    LoginManager::Instance()->HandleLoginFailed(error.message, 0, true);
}

void GamePotSDK::onDeleteMemberSuccess() {
    HOOK(this);
    SetLoading(false);
    Tell(Withdrawal, Translated("회원탈퇴 되었습니다.\n로그인 화면으로 이동 합니다."), [] { Tol::GameLogout(true); });
    TipsTextPanelMono::Insist();
}

void GamePotSDK::onDeleteMemberFailure(const NError& error) {
    HOOK(this, error);
    SetLoading(false);
    Tell(Withdrawal, error.message);
}

void GamePotSDK::onLogoutSuccess() {
    HOOK(this);
    SetLoading(false);
    Tell(LoggingOut, Translated("로그아웃 되었습니다.\n로그인 화면으로 이동 합니다."), [] { Tol::GameLogout(true); });
    TipsTextPanelMono::Insist();
}

void GamePotSDK::onLogoutFailure(const NError& error) {
    HOOK(this, error);
    SetLoading(false);
    Tell(LoggingOut, error.message);
}

// ---- the shop

void GamePotSDK::onCouponSuccess() {
    HOOK(this);
    SetLoading(false);
    Tell(Coupon, Translated("쿠폰 아이템이 지급되었습니다."), [] {
        if (auto screen = GUIScreenManager::GetScreenFromName("GiftCardPanel"))
            GUIScreenManager::CloseScreen(screen.get());
    });
}

void GamePotSDK::onCouponFailure(const NError& error) {
    HOOK(this, error);
    SetLoading(false);
    Tell(Coupon, error.message);
}

void GamePotSDK::onPurchaseSuccess(const NPurchaseInfo& purchaseInfo) {
    HOOK(this, purchaseInfo);
    SetLoading(false);
    const Value record = engine::New(purchaseInfo);
    SDKManager::Instance()->OnPaySuccessCallback(purchaseInfo.productId, record);
    Tol::inst().Notify(NotifyConst::TRACK_EVENT_RECHARE, {record});
}

void GamePotSDK::onPurchaseFailure(const NError& error) {
    HOOK(this, error);
    SetLoading(false);
    SDKManager::Instance()->OnPayFailedCallback(1, error.message);
    Tell(Payment, error.message);
}

void GamePotSDK::onPurchaseCancel() {
    HOOK(this);
    SetLoading(false);
    Tell(Payment, Translated("결제를 취소 하였습니다."));
    SDKManager::Instance()->OnPayCancelCallback("", {});
}

// ---- links to other accounts

void GamePotSDK::onCreateLinkingSuccess(const NUserInfo& userInfo) {
    HOOK(this, userInfo);
    SetLoading(false);
    linkingStatusUpdate();
}

void GamePotSDK::onCreateLinkingFailure(const NError& error) {
    HOOK(this, error);
    SetLoading(false);
    Tell(Linking, error.message);
    linkingStatusUpdate();
}

void GamePotSDK::onCreateLinkingCancel() {
    HOOK(this);
    SetLoading(false);
    Tell(Linking, Translated("연동이 취소 되었습니다."));
    linkingStatusUpdate();
}

void GamePotSDK::onDeleteLinkingSuccess() {
    HOOK(this);
    SetLoading(false);
    linkingStatusUpdate();
}

void GamePotSDK::onDeleteLinkingFailure(const NError& error) {
    HOOK(this, error);
    SetLoading(false);
    Tell(Linking, error.message);
}

// ---- push messages

void GamePotSDK::onPushSuccess() {
    HOOK(this);
    SetLoading(false);
    pushStatusUpdate();
}

void GamePotSDK::onPushFailure(const NError& error) {
    HOOK(this, error);
    SetLoading(false);
    Tell("Push", error.message);
    pushStatusUpdate();
}

void GamePotSDK::onPushNightSuccess() {
    HOOK(this);
    SetLoading(false);
    pushStatusUpdate();
}

void GamePotSDK::onPushNightFailure(const NError& error) {
    HOOK(this, error);
    SetLoading(false);
    pushStatusUpdate();
}

void GamePotSDK::onPushAdSuccess() {
    HOOK(this);
    SetLoading(false);
    pushStatusUpdate();
}

void GamePotSDK::onPushAdFailure(const NError& error) {
    HOOK(this, error);
    SetLoading(false);
    pushStatusUpdate();
}

void GamePotSDK::onPushStatusSuccess() {
    HOOK(this);
    SetLoading(false);
    pushStatusUpdate();
}

void GamePotSDK::onPushStatusFailure(const NError& error) {
    HOOK(this, error);
    SetLoading(false);
    pushStatusUpdate();
}

// ---- the terms, links that lead into the game, achievements

void GamePotSDK::onAgreeDialogSuccess(const NAgreeResultInfo& info) {
    HOOK(this, info);
    SetLoading(false);
    engine::LogInfo("onAgreeDialogSuccess - {0} {1}", info.agreed, info.nightPush);
    setPushNightStatus(info.nightPush);
    GamePlayerInfomation::SetIsGameAgreed(info.agreed);
    if (engine::Preferences::Save()) // if the disk is full, the gate says so
        Tol::inst().Notify(NotifyConst::TIPS_UI_FEED_BACK, {ChoiceSaved});
    Tol::inst().Notify(NotifyConst::Agree_Refresh);
}

void GamePotSDK::onAgreeDialogFailure(const NError& error) {
    HOOK(this, error);
    SetLoading(false);
    engine::LogInfo("onAgreeDialogFailure - {0} {1}", error.code, error.message);
    // The refresh opens the terms again, so it waits until the player has read this.
    Tell("Agree", error.message, [] { Tol::inst().Notify(NotifyConst::Agree_Refresh); });
}

void GamePotSDK::onReceiveScheme(const std::string& scheme) {
    HOOK(this, scheme);
    Tell("Scheme", scheme);
}

void GamePotSDK::onLoadAchievementSuccess(const std::vector<std::string>& list) { HOOK(this, list); }
void GamePotSDK::onLoadAchievementFailure(const NError& error) { HOOK(this, error); }
void GamePotSDK::onLoadAchievementCancel() { HOOK(this); }
